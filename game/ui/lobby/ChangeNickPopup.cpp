#include "engine/draw/Utf8.h"
#include "engine/ui/InputField.h"
#include "game/core/ui/LoadingUIChecker.h"
#include "game/core/ui/UIBase.h"
#include "game/core/util/Const.h"
#include "game/core/util/UtilHelper.h"
#include "game/net/ProfileCalls.h"
#include "game/tables/ConstTables.h"
#include "game/ui/widgets/PriceButton.h"
#include "game/ui/widgets/Refuse.h"
#include "game/userdata/client/UserDataManager.h"

// Lets the player choose a new name; the first change is free. The name is cleaned and checked before it is sent.
class ChangeNickPopup : public UIBase {
    COMPONENT(ChangeNickPopup, input_nick, btn_change)
    ACTIONS(ChangeNickPopup, SendChangeNick)

public:
    void SendChangeNick();

private:
    void OnShow() override;
    // Why the name in the field can't be used; null if it can.
    const char* Objection() const;

    Ref<InputField> input_nick;
    Ref<PriceButton> btn_change;
};

// These invisible characters turn the direction of the text that follows them.
static bool IsDirectionMark(char32_t character) {
    return character == 0x200E || character == 0x200F || (character >= 0x202A && character <= 0x202E);
}

void ChangeNickPopup::OnShow() {
    UIBase::OnShow();
    input_nick->SetText("");
    bool isFree = User().nick_change_count < 1;
    btn_change->SetCost(eSubTypeResource::diamond, isFree ? 0 : tc_const::Value("change_nick_cost"));
}

const char* ChangeNickPopup::Objection() const {
    constexpr const char* unfit = "부적절한 이름입니다.";
    const std::string& name = input_nick->text;
    auto characters = FromUtf8(name);
    if (std::ranges::any_of(characters, IsDirectionMark)) return unfit;
    // Servers count UTF-16 code units.
    auto length = std::ssize(characters) + std::ranges::count_if(characters, [](char32_t c) { return c > 0xFFFF; });
    if (length < 2 || length > Const::MAX_NICK_NAME_LENGTH) return "이름은 두글자 이상, 여덟자 이하여야 합니다.";
    bool isFit = UtilHelper::IsValidateStr(*input_nick->label) && UtilHelper::BadWordFilter(name).start < 0 &&
                 !UtilHelper::InvalidNickFilter(name);
    return isFit ? nullptr : unfit;
}

void ChangeNickPopup::SendChangeNick() {
    auto characters = FromUtf8(input_nick->text);
    std::erase_if(characters, [](char32_t character) { return character == U' ' || character == 0x200B; });
    input_nick->SetText(ToUtf8(characters));
    if (const char* objection = Objection()) return Refuse(objection);

    auto uncover = [] { LoadingUIChecker::ActiveLoadingGlobalUIEvent(false); };
    auto finish = [uncover] {
        uncover();
        AppManager::I().OpenGlobalFlowUI("닉네임이 변경 되었습니다.", 0.5f);
        AppManager::I().CloseAllUI();
    };
    LoadingUIChecker::ActiveLoadingGlobalUIEvent(true);
    Network::SendChangeNick(input_nick->text).Then({this, finish}).Else({this, uncover});
}

/*
 * Takes a name from the input field, strips it, checks it and sends it. The price follows the user
 * state while the popup is shown. A failed request leaves the popup open with the name still in
 * it, while success closes all open UI.
 */
#include "engine/draw/Utf8.h"
#include "engine/ui/InputField.h"
#include "game/core/ui/UIBase.h"
#include "game/core/ui/UtilHelper.h"
#include "game/net/ProfileCalls.h"
#include "game/tables/ConstTables.h"
#include "game/ui/widgets/LoadingCover.h"
#include "game/ui/widgets/PriceButton.h"
#include "game/ui/widgets/Refuse.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"

// Lets the player choose a new name; the first change is free. The name is cleaned and checked before it is sent.
class ChangeNickPopup : public UIBase {
    COMPONENT(ChangeNickPopup, input_nick, btn_change)
    ACTIONS(ChangeNickPopup, SendChangeNick)

public:
    void SendChangeNick();

private:
    void OnShow() override;
    void ShowPrice();
    static Task<> Send(std::string nick);

    Ref<InputField> input_nick;
    Ref<PriceButton> btn_change;
};

void ChangeNickPopup::OnShow() {
    UIBase::OnShow();
    input_nick->SetText("");
    UserState::Changed.Add(shown, [this] { ShowPrice(); });
    ShowPrice();
}

void ChangeNickPopup::ShowPrice() {
    bool isFree = User().nick_change_count < 1;
    btn_change->SetCost(eSubTypeResource::diamond, isFree ? 0 : tc_const::Value("change_nick_cost"));
}

void ChangeNickPopup::SendChangeNick() {
    // Works on whole code points, as erasing single bytes could break a UTF-8 character. U+200B is
    // a space of zero width, which the player couldn't see.
    auto characters = FromUtf8(input_nick->text);
    std::erase_if(characters, [](char32_t character) { return character == U' ' || character == 0x200B; });
    // Written back before the check, because NameFault reads the field and the player should see
    // what is sent.
    input_nick->SetText(ToUtf8(characters));
    const char* fault = UtilHelper::NameFault(*input_nick, "이름은 두글자 이상, 여덟자 이하여야 합니다.");
    if (fault) return Refuse(fault);

    shown.Run(Send(input_nick->text));
}

// Takes the name by value, so the coroutine owns it while it waits.
Task<> ChangeNickPopup::Send(std::string nick) {
    LoadingCover cover(LoadingUIChecker::ActiveLoadingGlobalUIEvent);
    if (!co_await Network::SendChangeNick(nick)) co_return;
    cover.Remove();
    AppManager::I().OpenGlobalFlowUI("닉네임이 변경 되었습니다.", 0.5f);
    AppManager::I().CloseAllUI();
}

#include "engine/draw/Utf8.h"
#include "engine/ui/InputField.h"
#include "game/core/tables/TableMgr.h"
#include "game/core/util/UtilHelper.h"
#include "game/net/ClanCalls.h"
#include "game/net/NetLinks.h"
#include "game/tables/ConstTables.h"
#include "game/ui/social/clan/ClanForm.h"
#include "game/ui/widgets/PriceButton.h"
#include "game/ui/widgets/Refuse.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

// The form for founding a clan: name, introduction, join policy and emblem. It starts empty each time it is shown.
class ClanCreatePopup : public Component {
    COMPONENT(ClanCreatePopup, input_clan_name, input_clan_notice, markPicker, btn_create)
    ACTIONS(ClanCreatePopup, OnChangeState, OnClickCreateClan)

public:
    void OnChangeState(eClanState state) { clanState = state; }
    void OnClickCreateClan();

private:
    void OnShow() override;
    void Pick(const tc_clan_icon& part);
    // Why the typed name can't be used; null if it can.
    const char* NameFault() const;
    static int Cost() { return tc_const::Value("clan_create_cost"); }

    Ref<InputField> input_clan_name, input_clan_notice;
    Ref<ClanMarkPicker> markPicker;
    Ref<PriceButton> btn_create;

    eClanState clanState = eClanState::open;
    int clan_icon = 0, clan_frame = 0;
};

void ClanCreatePopup::OnShow() {
    input_clan_name->SetText("");
    input_clan_notice->SetText("");
    btn_create->SetCost(eSubTypeResource::diamond, Cost());
    markPicker->picked.Add(shown, [this](const tc_clan_icon& part) { Pick(part); });
    auto parts = TableMgr::GetAllList<tc_clan_icon>();
    for (bool isFrame : {false, true}) {
        auto first = std::ranges::find(parts, isFrame, &tc_clan_icon::IsFrame);
        if (first != parts.end()) Pick(**first);
    }
}

void ClanCreatePopup::Pick(const tc_clan_icon& part) {
    (part.IsFrame() ? clan_frame : clan_icon) = part.TID;
    markPicker->Show(clan_icon, clan_frame);
}

const char* ClanCreatePopup::NameFault() const {
    constexpr std::u32string_view directionMarks = U"\u200E\u200F\u202A\u202B\u202C\u202D\u202E";
    constexpr const char* unsuitable = "부적절한 이름입니다.";
    const std::string& name = input_clan_name->text;
    std::u32string characters = FromUtf8(name);
    if (characters.find_first_of(directionMarks) != characters.npos) return unsuitable;
    if (characters.size() < 2 || characters.size() > 8) return "길드명은 두글자 이상, 여덟자 이하여야 합니다.";
    bool isFit = UtilHelper::IsValidateStr(*input_clan_name->label) && UtilHelper::BadWordFilter(name).start < 0 &&
                 !UtilHelper::InvalidNickFilter(name);
    return isFit ? nullptr : unsuitable;
}

void ClanCreatePopup::OnClickCreateClan() {
    if (ResourceInfoExtension::IsNotEnoughResource(eSubTypeResource::diamond, Cost())) return;
    std::string name = input_clan_name->text;
    std::erase(name, ' ');
    input_clan_name->SetText(name);
    if (const char* fault = NameFault()) return Refuse(fault);
    if (!CheckClanNotice(input_clan_notice->text)) return;
    Network::SendClanCreate(name, input_clan_notice->text, clanState, clan_icon, clan_frame).Then([] {
        NetLinks::CloseClanSearch();
        Network::OpenOwnClan();
    });
}

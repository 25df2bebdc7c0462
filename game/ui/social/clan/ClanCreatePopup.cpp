/*
 * Empties the two texts on each show, collects the emblem through the picker, and checks cost,
 * name and introduction in that order before it sends the request. The picker only reports a tap,
 * so Pick stores the part and passes the whole emblem back to be drawn. The first check that fails
 * ends the attempt, and nothing is sent.
 */
#include "engine/ui/InputField.h"
#include "game/core/ui/UtilHelper.h"
#include "game/net/ClanCalls.h"
#include "game/tables/ConstTables.h"
#include "game/tables/TableMgr.h"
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
    // Picks the first icon and then the first frame in table order, so the form has an emblem
    // before any tap. If the table has no part of one kind, that number keeps its earlier value.
    for (bool isFrame : {false, true}) {
        auto first = std::ranges::find(parts, isFrame, &tc_clan_icon::IsFrame);
        if (first != parts.end()) Pick(**first);
    }
}

void ClanCreatePopup::Pick(const tc_clan_icon& part) {
    (part.IsFrame() ? clan_frame : clan_icon) = part.TID;
    markPicker->Show(clan_icon, clan_frame);
}

void ClanCreatePopup::OnClickCreateClan() {
    if (ResourceInfoExtension::IsNotEnoughResource(eSubTypeResource::diamond, Cost())) return;
    std::string name = input_clan_name->text;
    // Removes every space, also inside the name: "Red Fox" becomes "RedFox". The result goes back
    // into the field because NameFault reads the field, while the request sends the local string.
    std::erase(name, ' ');
    input_clan_name->SetText(name);
    const char* fault = UtilHelper::NameFault(*input_clan_name, "길드명은 두글자 이상, 여덟자 이하여야 합니다.");
    if (fault) return Refuse(fault);
    if (!CheckClanNotice(input_clan_notice->text)) return;
    Network::SendClanCreate(name, input_clan_notice->text, clanState, clan_icon, clan_frame);
}

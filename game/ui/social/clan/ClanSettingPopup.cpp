/*
 * Draws the clan's settings from the player's own clan and member records, and redraws them on
 * each UserState change. The join policy differs: while its request runs, mAskedState takes the
 * place of the recorded value and holds back further requests. The notice editor is a separate
 * mode that Refresh leaves alone, so a redraw doesn't discard a draft.
 */
#include "engine/ui/InputField.h"
#include "engine/ui/Toggle.h"
#include "game/core/ui/UIBase.h"
#include "game/net/ClanCalls.h"
#include "game/ui/social/clan/ClanForm.h"
#include "game/ui/widgets/Refuse.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"

// The settings for the master and the vice masters: the join policy, the emblem and the introduction. Each change is
// sent at once, and the screen shows the state that the server has confirmed.
class ClanSettingPopup : public UIBase {
    COMPONENT(ClanSettingPopup, clanStateToggles, markPicker, txt_clan_notice, obj_notice, obj_notice_modify,
              inputField_notice, btn_clan_leave, btn_clan_dissolution)
    ACTIONS(ClanSettingPopup, OnChangeClanState, OnClickModifyClanNotice, OnClickCancelClanNotice,
            OnClickChangeClanNotice, OnClickClanLeave, OnClickClanDissolution)

public:
    void OnChangeClanState(eClanState state);
    void OnClickModifyClanNotice();
    void OnClickCancelClanNotice() { ShowNoticeEditor(false); }
    void OnClickChangeClanNotice();
    void OnClickClanLeave() { AskToLeaveClan(); }
    void OnClickClanDissolution() {
        AskFirst("길드를 정말 해체 하시겠습니까?", [] { Network::SendClanDissolution(); });
    }

private:
    void OnShow() override;
    void Refresh();
    Task<> ChangeState(eClanState state);
    void ShowNoticeEditor(bool isShown) {
        obj_notice->SetActive(!isShown);
        obj_notice_modify->SetActive(isShown);
    }

    // In the order of eClanState.
    std::vector<Ref<Toggle>> clanStateToggles;
    Ref<ClanMarkPicker> markPicker;
    Ref<Text> txt_clan_notice;
    Ref<InputField> inputField_notice;
    Ref<Object> obj_notice, obj_notice_modify, btn_clan_leave, btn_clan_dissolution;

    // The join policy that has been sent but not confirmed yet.
    std::optional<eClanState> mAskedState;
};

void ClanSettingPopup::OnShow() {
    UIBase::OnShow();
    // A mark left over from an earlier showing would make OnChangeClanState turn down each new
    // choice.
    mAskedState.reset();
    ShowNoticeEditor(false);
    markPicker->picked.Add(shown, [](const tc_clan_icon& part) { Network::SendClanMarkChange(part.TYPE, part.TID); });
    UserState::Changed.Add(shown, [this] { Refresh(); });
    Refresh();
}

void ClanSettingPopup::Refresh() {
    auto& data = UserDataManager::I();
    // Both records are dereferenced below, so the screen closes as soon as either is gone.
    if (!data.myClanInfo || !data.myClanMemberInfo) return CloseUI();
    const ClanInfo& clan = *data.myClanInfo;
    int state = int(mAskedState.value_or(clan.clan_state));
    // Toggles are matched by position: the first stands for eClanState::open, the next for the
    // value one higher, so the enum's values must be consecutive.
    for (int each = int(eClanState::open); auto& toggle : clanStateToggles) toggle->SetOn(each++ == state, true);
    markPicker->Show(clan.clan_icon, clan.clan_frame);
    txt_clan_notice->text = clan.clan_notice;
    bool isMaster = data.myClanMemberInfo->member_grade == eClanMemberGrade::master;
    btn_clan_leave->SetActive(!isMaster);
    btn_clan_dissolution->SetActive(isMaster);
}

void ClanSettingPopup::OnChangeClanState(eClanState state) {
    auto& clan = UserDataManager::I().myClanInfo;
    // Neither the recorded policy nor a second one during a request is sent. The Refresh below
    // then puts the toggles back to the state that holds.
    if (clan && !mAskedState && state != clan->clan_state) shown.Run(ChangeState(state));
    Refresh();
}

Task<> ClanSettingPopup::ChangeState(eClanState state) {
    mAskedState = state;
    // The result isn't examined: once the mark is cleared, Refresh shows the recorded policy,
    // which undoes the choice if the request failed.
    co_await Network::SendClanStateChange(state);
    mAskedState.reset();
    Refresh();
}

void ClanSettingPopup::OnClickModifyClanNotice() {
    ShowNoticeEditor(true);
    // Editing starts from the displayed notice, so a cancelled draft doesn't come back.
    inputField_notice->SetText(txt_clan_notice->text);
    inputField_notice->Focus();
}

void ClanSettingPopup::OnClickChangeClanNotice() {
    if (!CheckClanNotice(inputField_notice->text)) return;
    // The editor closes only on success, so the text stays for another try after a failure.
    Network::SendChangeClanNotice(inputField_notice->text).Then({shown, [this] { ShowNoticeEditor(false); }});
}

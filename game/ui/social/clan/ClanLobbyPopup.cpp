#include <set>

#include "engine/ui/Toggle.h"
#include "game/core/app/GlobalEvent.h"
#include "game/net/ClanCalls.h"
#include "game/net/NetLinks.h"
#include "game/ui/social/clan/ClanForm.h"
#include "game/ui/social/clan/ClanHeader.h"
#include "game/ui/social/clan/ClanMemberSlot.h"
#include "game/ui/social/clan/MyClanPopup.h"
#include "game/ui/widgets/Badge.h"
#include "game/ui/widgets/LoadingCover.h"
#include "game/ui/widgets/Refuse.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"

// The master and the vice masters can answer requests and change the settings.
static bool IsOfficer() {
    auto& own = UserDataManager::I().myClanMemberInfo;
    return own && (own->member_grade == eClanMemberGrade::master || own->member_grade == eClanMemberGrade::sub_master);
}

static void OpenOnTop(const std::string& screen) {
    AppManager::I().OpenUITop("01_Contents/UI/Clan/RES/Bundle/" + screen);
}

// The first tab of the player's clan, with its members and, for officers, the requests to join. Other players change
// all this, so it is loaded each time the tab is shown.
class ClanLobbyPopup : public Component {
    COMPONENT(ClanLobbyPopup, obj_content, header, tab_members, tab_requests, joinCount, scrollView, scrollViewJoin,
              obj_no_request, obj_menu)
    ACTIONS(ClanLobbyPopup, OnChangeMember, OnClickSetting, OnClickCloseMenu, OnClickClanLeave, OnClickRewardInfo,
            OnClickReward)

public:
    void OnChangeMember(int index);
    void OnClickSetting() { IsOfficer() ? OpenOnTop("ClanSettingPopup") : obj_menu->SetActive(true); }
    void OnClickCloseMenu() { obj_menu->SetActive(false); }
    void OnClickClanLeave() {
        OnClickCloseMenu();
        AskToLeaveClan();
    }
    void OnClickRewardInfo() { OpenOnTop("ClanRankRewardPopup"); }
    void OnClickReward();

private:
    void OnCreate() override;
    void OnShow() override;
    void OnHide() override;
    void Refresh();

    void RefreshClanMembers();
    void RefreshJoinRequestMembers();
    Task<> LoadClan();
    Task<> LoadRequests();
    void Answer(int64_t applicant, bool accept);

    Ref<Object> obj_content, obj_no_request, obj_menu;
    Ref<ClanHeader> header;
    Ref<Toggle> tab_members, tab_requests;
    Ref<Badge> joinCount;
    Ref<ClanMemberListAdapter> scrollView, scrollViewJoin;

    // No value until the first reply.
    std::optional<GetClanInfoRes> mClan;
    // Applicants who have been answered but are still in the list. A second tap on them is ignored.
    std::set<int64_t> mAnswered;
    // The task that loads each list. Loading again ends the task before, so that a late reply isn't shown.
    Scope mLoadingClan, mLoadingRequests;
};

void ClanLobbyPopup::OnCreate() {
    scrollViewJoin->onFill = [this](ClanMemberSlot& row, const Shared<ClanMemberInfo>& applicant, int) {
        row.ShowAsRequest([this, uid = applicant->user_uid](bool accept) { Answer(uid, accept); });
    };
}

void ClanLobbyPopup::OnShow() {
    mClan.reset();
    mAnswered.clear();
    tab_members->SetOn(true, true);
    obj_menu->SetActive(false);
    Refresh();
    UserState::Changed.Add(shown, [this] { Refresh(); });
    GlobalEvent::RefreshClanMembers.Add(shown, [this] { RefreshClanMembers(); });
    GlobalEvent::RefreshJoinRequestMembers.Add(shown, [this] { RefreshJoinRequestMembers(); });
    RefreshClanMembers();
}

void ClanLobbyPopup::OnHide() {
    mLoadingClan.End();
    mLoadingRequests.End();
}

void ClanLobbyPopup::Refresh() {
    obj_content->SetActive(mClan.has_value());
    if (!mClan) return;
    // The settings only update the player's own copy of the clan's record.
    if (auto& own = UserDataManager::I().myClanInfo) mClan->clan_info = own;
    header->SetInfo(*mClan);
    tab_requests->SetActive(IsOfficer());
    if (!IsOfficer()) tab_members->SetOn(true, true);
    scrollView->SetActive(tab_members->on);
    scrollViewJoin->SetActive(!tab_members->on);
    joinCount->SetCount(mClan->joinRequestMemberCount);
    obj_no_request->SetActive(!tab_members->on && mClan->joinRequestMemberCount == 0);
}

// ---- Members ----

void ClanLobbyPopup::RefreshClanMembers() {
    mLoadingClan.End();
    mLoadingClan.Run(LoadClan());
}

Task<> ClanLobbyPopup::LoadClan() {
    // If a shortcut leads to another tab, this one is shown first and hidden in the same frame. Then nothing needs to
    // be loaded.
    co_await NextFrame();
    Life here = AppManager::I().here.GetLife();
    std::optional<LoadingCover> cover;
    if (!mClan) cover.emplace(LoadingUIChecker::ActiveLoadingBlurUIEvent);
    auto res = co_await Network::SendGetClanInfo(UserDataManager::I().MyClanUid);
    cover.reset();
    bool isExpelled = UserDataManager::I().MyClanUid <= 0;
    if (isExpelled && here.Goes()) NetLinks::OpenClanSearch();
    if (isExpelled || (!res && !mClan)) {
        AppManager::I().CloseUI(MyClanPopup::path);
    } else if (res) {
        mClan = *res;
        scrollView->SetItems(res->clanMemberInfos);
        Refresh();
    }
}

// ---- Applicants ----

void ClanLobbyPopup::OnChangeMember(int index) {
    if (index == 1) {
        scrollViewJoin->SetItems({});
        RefreshJoinRequestMembers();
    }
    Refresh();
}

void ClanLobbyPopup::RefreshJoinRequestMembers() {
    mLoadingRequests.End();
    mLoadingRequests.Run(LoadRequests());
}

Task<> ClanLobbyPopup::LoadRequests() {
    auto res = co_await Network::SendGetClanJoinRequestMembers();
    // The player may have been demoted or expelled.
    if (res.Result() == eResult::lack_of_authority || res.Result() == eResult::not_clan_member) RefreshClanMembers();
    if (!res || !mClan) co_return;
    auto& applicants = res->clanMemberInfos;
    std::erase_if(mAnswered, [&](int64_t uid) {
        return std::ranges::none_of(applicants, [&](auto& each) { return each && each->user_uid == uid; });
    });
    mClan->joinRequestMemberCount = int(applicants.size());
    scrollViewJoin->SetItems(applicants);
    Refresh();
}

void ClanLobbyPopup::Answer(int64_t applicant, bool accept) {
    if (!mAnswered.insert(applicant).second) return;
    auto listAgain = [this, applicant] {
        mAnswered.erase(applicant);
        RefreshJoinRequestMembers();
    };
    Network::SendClanRequestJoinResponse(applicant, accept).Else({shown, listAgain});
}

// ---- The weekly reward ----

void ClanLobbyPopup::OnClickReward() {
    auto& data = UserDataManager::I();
    if (data.userInfo->userStageInfo.weekly_clan_exp_reward_flag) return Refuse("이미 주간 랭킹 보상을 받았습니다.");
    Network::SendRewardClanRank(eClanRankType::week_clan_exp, data.MyClanUid, data.userInfo->uid);
}

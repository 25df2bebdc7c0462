/*
 * Sends the clan requests and turns their replies into changes of the client's state. A sender
 * fills in a request, gives the Call its callbacks and returns the Sent that its caller can
 * follow; the ranking and list queries have no callback and leave the reply to the caller.
 * Joining, leaving and the queries about the player's own clan update what UserDataManager keeps
 * of it and raise the chat events that belong to the change. Lists on the screen are not edited
 * here but told through GlobalEvent to refresh. ReportClanRaid is a coroutine, because it may have
 * to send its report several times.
 */
#include "game/net/ClanCalls.h"

#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/net/SendForReward.h"
#include "game/net/Session.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"

namespace Network {

static UserDataManager& Data() {
    return UserDataManager::I();
}

// The text goes through GetText before it is shown, so callers pass the Korean string itself and
// don't translate it first.
static void Toast(const char* text) {
    AppManager::I().OpenGlobalFlowUI(LocalizeHelper::GetText(text), 0.5f);
}

// Taken when a request is sent and kept in its callback, so that the reply can check whether the
// place that asked still goes on. Called inside the callback, it would give the place at the time
// of the reply instead.
static Life Here() {
    return AppManager::I().here.GetLife();
}

// 0 stands for no clan, as it does in MyClanUid, so a null clan from a reply can be compared with
// the kept uid.
static int64_t UidOf(const Shared<ClanInfo>& clan) {
    return clan ? clan->clan_uid : 0;
}

// ---- Looking at clans ----

Sent<GetMyClanInfoRes> SendGetMyClanInfo(int64_t target_uid) {
    Call<GetMyClanInfoReq, GetMyClanInfoRes> call({.target_user_uid = target_uid}, {.retry = 600ms});
    // Not only a query: looking at clans can complete a quest.
    call.unguarded = call.changesPlayer = true;
    // Quest progress is merged whoever the target is, but the clan is stored only when the request
    // was sent with 0. A look at another player's clan must not replace the player's own.
    call.success = [=](auto& res) {
        Merge(res.questUpdateInfo);
        if (target_uid != 0) return;
        // Since the last query, a clan may have accepted or expelled the player.
        int64_t before = std::exchange(Data().MyClanUid, UidOf(res.clan_info));
        Data().myClanInfo = res.clan_info;
        Data().myClanMemberInfo = res.myClanMemberInfo;
        // Clan and member record are renewed even if the uid is the same; the chat reacts only to
        // a change. From clan 7 to 9 it is disconnected and connected again, from 7 to none only
        // disconnected, from none to 9 only connected. The events come last, so that their
        // listeners find the new clan already stored.
        if (before == Data().MyClanUid) return;
        if (before != 0) GlobalEvent::DisconnectClanChatEvent();
        if (res.clan_info) GlobalEvent::ConnectClanChatEvent();
    };
    return call.Send();
}

Sent<GetMyClanInfoRes> OpenOwnClan(int shortcut) {
    auto sent = SendGetMyClanInfo();
    // The choice rests on myClanInfo as the query has left it, not on the membership known when
    // the player asked.
    sent.Then({AppManager::I().here,
               [=] { Data().myClanInfo ? NetLinks::OpenMyClan(shortcut) : NetLinks::OpenClanSearch(); }});
    return sent;
}

static void LoseClan() {
    Data().ResetClanInfo();
    GlobalEvent::DisconnectClanChatEvent();
}

// Since the last query, officers may have changed the clan or the player's grade, or expelled the player.
static void UpdateOwnClan(const GetClanInfoRes& res) {
    // The member list decides whether the player still belongs to the clan. Without his uid in it,
    // nothing of the reply is kept. Otherwise clan and member record are replaced together, so
    // that the grade matches the clan it was fetched with.
    auto own = Find(res.clanMemberInfos, [](auto& member) { return member->user_uid == Data().userInfo->uid; });
    if (!own) return LoseClan();
    Data().myClanInfo = res.clan_info;
    Data().myClanMemberInfo = own;
}

Sent<GetClanInfoRes> SendGetClanInfo(int64_t target_clan_uid) {
    Call<GetClanInfoReq, GetClanInfoRes> call({.target_clan_uid = target_clan_uid}, {.unguarded = true});
    // Both uses of the reply need the clan itself: UpdateOwnClan stores it, and ShowClan hands the
    // reply to the popup. A reply without it doesn't count as whole.
    call.isWhole = [](auto& res) { return res.clan_info != nullptr; };
    call.success = [=](auto& res) {
        // MyClanUid is read when the reply arrives, not when the request is sent, so a change of
        // clan in between is respected.
        if (target_clan_uid == Data().MyClanUid) UpdateOwnClan(res);
    };
    return call.Send();
}

Sent<GetClanInfoRes> ShowClan(int64_t target_clan_uid) {
    auto sent = SendGetClanInfo(target_clan_uid);
    sent.Then({AppManager::I().here, [sent] { NetLinks::ShowClanInfo(*sent); }});
    return sent;
}

Sent<ClanListRes> SendClanList(const std::string& clanName) {
    return Call<ClanListReq, ClanListRes>({.clan_name = clanName}, {.unguarded = true}).Send();
}

// ---- Joining and leaving ----

static constexpr const char* joinedText = "길드에 가입하였습니다.";

// Opens the clan that the player has just joined or founded, even if the reply doesn't describe it. `here` is where he
// has asked for that.
static void EnterClan(const Shared<ClanInfo>& clan, const char* toast, const Life& here) {
    // Storing the uid first keeps OpenOwnClan from connecting the chat again: its query returns
    // the same uid, and SendGetMyClanInfo then raises no event. If the reply has no clan, the uid
    // is 0 until that query fills it in.
    Data().MyClanUid = UidOf(clan);
    GlobalEvent::ConnectClanChatEvent();
    Toast(toast);
    NetLinks::CloseClanSearch();
    // The membership counts wherever the player is now, but the clan's screen opens only if he is
    // still where he asked for it.
    if (here.Goes()) OpenOwnClan();
}

// Leaving and dissolving both end here. The clan is forgotten in either case, but the open screens
// are closed only while the place that asked goes on, so that a later one keeps its own.
static void ForgetClan(const char* toast, const Life& here) {
    LoseClan();
    if (here.Goes()) AppManager::I().CloseAllUI();
    Toast(toast);
}

Sent<ClanCreateRes> SendClanCreate(const std::string& clanName, const std::string& clanNotice, eClanState state,
                                   int clanIcon, int clanFrame) {
    Call<ClanCreateReq, ClanCreateRes> call({.clan_name = clanName,
                                             .clan_notice = clanNotice,
                                             .clan_icon = clanIcon,
                                             .clan_frame = clanFrame,
                                             .state = state});
    call.success = [here = Here()](auto& res) {
        Merge(res.resourceInfos, res.questUpdateInfo);
        EnterClan(res.clan_info, "길드 생성에 성공하였습니다.", here);
    };
    return call.Send();
}

Sent<ClanRequestJoinRes> SendClanRequestJoin(int64_t target_clan_uid) {
    Call<ClanRequestJoinReq, ClanRequestJoinRes> call({.target_clan_uid = target_clan_uid});
    call.success = [here = Here()](auto& res) {
        // The reply's state tells what became of the request. With `accept` the clan still has to
        // decide, so nothing kept of the player's clan changes; with `open` he is a member at
        // once. The list is refreshed in both cases, and also after a refusal.
        if (res.clanState == eClanState::accept) Toast("길드에 가입 요청을 하였습니다.");
        if (res.clanState == eClanState::open) EnterClan(res.joinedClanInfo, joinedText, here);
        GlobalEvent::RefreshJoinClanList();
    };
    call.refused = [](auto&) { GlobalEvent::RefreshJoinClanList(); };
    return call.Send();
}

Sent<RecommendClanJoinRes> SendRecommendClanJoin() {
    Call<RecommendClanJoinReq, RecommendClanJoinRes> call;
    call.success = [here = Here()](auto& res) {
        // There is no state to check as in SendClanRequestJoin: a success means that the player is
        // already a member.
        EnterClan(res.joinedClanInfo, joinedText, here);
        GlobalEvent::RefreshJoinClanList();
    };
    call.refused = [](auto&) { GlobalEvent::RefreshJoinClanList(); };
    return call.Send();
}

Sent<GetClanRequestJoinListRes> SendGetClanRequestJoinList() {
    return Call<GetClanRequestJoinListReq, GetClanRequestJoinListRes>({}, {.unguarded = true}).Send();
}

Sent<ClanRequestJoinCancelRes> SendClanRequestJoinCancel(int64_t target_clan_uid) {
    Call<ClanRequestJoinCancelReq, ClanRequestJoinCancelRes> call({.target_clan_uid = target_clan_uid});
    // The clan has answered meanwhile, as the list then shows.
    call.expects = [](eResult result) { return result == eResult::not_join_request_member; };
    call.success = [](auto&) {
        Toast("가입 취소가 완료되었습니다.");
        GlobalEvent::RefreshJoinClanList();
    };
    call.refused = [](auto&) { GlobalEvent::RefreshJoinClanList(); };
    return call.Send();
}

Sent<ClanLeaveRes> SendClanLeave() {
    Call<ClanLeaveReq, ClanLeaveRes> call;
    call.success = [here = Here()](auto&) { ForgetClan("길드 탈퇴에 성공하였습니다.", here); };
    return call.Send();
}

// ---- Leading ----

Sent<GetClanJoinRequestMembersRes> SendGetClanJoinRequestMembers() {
    return Call<GetClanJoinRequestMembersReq, GetClanJoinRequestMembersRes>({}, {.unguarded = true}).Send();
}

Sent<ClanRequestJoinResponseRes> SendClanRequestJoinResponse(int64_t target_user_uid, bool accept) {
    Call<ClanRequestJoinResponseReq, ClanRequestJoinResponseRes> call(
        {.accept = accept, .target_uid = target_user_uid});
    call.success = [=](auto&) {
        Toast(accept ? "가입이 수락되었습니다." : "가입이 거절되었습니다.");
        // Only an accepted request adds a member, but either answer settles the request, so the
        // list of requests is refreshed in both cases.
        if (accept) GlobalEvent::RefreshClanMembers();
        GlobalEvent::RefreshJoinRequestMembers();
    };
    return call.Send();
}

Sent<KickMemberRes> SendKickMember(int64_t target_user_uid) {
    Call<KickMemberReq, KickMemberRes> call({.target_user_uid = target_user_uid});
    call.success = [](auto&) {
        Toast("길드원이 강퇴 되었습니다.");
        GlobalEvent::RefreshClanMembers();
    };
    return call.Send();
}

Sent<ChangeMemberGradeRes> SendChangeMemberGrade(int64_t target_user_uid, eClanMemberGrade grade) {
    Call<ChangeMemberGradeReq, ChangeMemberGradeRes> call({.target_user_uid = target_user_uid, .grade = grade});
    call.success = [=](auto&) {
        using enum eClanMemberGrade;
        auto& own = Data().myClanMemberInfo;
        // Handing out `master` costs the player that grade himself. The reply isn't read for this;
        // the kept record is changed here, before the member list refreshes. A master who gives
        // someone a different grade keeps his own.
        if (own && own->member_grade == master && grade == master) own->member_grade = member;
        GlobalEvent::RefreshClanMembers();
        AppManager::I().OpenGlobalUI_BtnMsg1("직책 변경에 성공 하였습니다.", "확인");
    };
    return call.Send();
}

Sent<ClanStateChangeRes> SendClanStateChange(eClanState state) {
    Call<ClanStateChangeReq, ClanStateChangeRes> call({.clanState = state});
    call.success = [=](auto&) {
        // Success confirms the value that was sent, so that value is stored. The clan may be gone
        // by now, for example if SendGetMyClanInfo has meanwhile stored a reply without one.
        if (auto& clan = Data().myClanInfo) clan->clan_state = state;
        Toast("가입방식 변경에 성공 하였습니다.");
    };
    return call.Send();
}

Sent<ClanMarkChangeRes> SendClanMarkChange(int mark_type, int mark_idx) {
    Call<ClanMarkChangeReq, ClanMarkChangeRes> call({.mark_idx = mark_idx, .mark_type = mark_type});
    call.success = [=](auto&) {
        // The conditional yields the field itself, so the assignment changes the clan. With
        // mark_type 0 and mark_idx 5, clan_icon becomes 5; with mark_type 1, clan_frame becomes 5
        // and the icon stays.
        if (auto& clan = Data().myClanInfo) (mark_type == 0 ? clan->clan_icon : clan->clan_frame) = mark_idx;
        Toast("길드마크 변경에 성공 하였습니다.");
    };
    return call.Send();
}

Sent<ChangeClanNoticeRes> SendChangeClanNotice(const std::string& notice) {
    Call<ChangeClanNoticeReq, ChangeClanNoticeRes> call({.notice = notice});
    call.success = [](auto& res) {
        // Takes the text from the reply and not the one sent, so the client shows the notice as
        // the server returned it.
        if (auto& clan = Data().myClanInfo) clan->clan_notice = res.change_clan_notice;
        Toast("공지사항이 변경 되었습니다.");
    };
    return call.Send();
}

Sent<ChangeClanNameRes> SendChangeClanName(const std::string& changeClanName) {
    Call<ChangeClanNameReq, ChangeClanNameRes> call({.change_clan_name = changeClanName});
    call.success = [](auto& res) { Merge(res.resourceInfos, res.questUpdateInfo); };
    return call.Send();
}

Sent<ClanDissolutionRes> SendClanDissolution() {
    Call<ClanDissolutionReq, ClanDissolutionRes> call;
    call.success = [here = Here()](auto&) { ForgetClan("길드 해체에 성공 하였습니다.", here); };
    return call.Send();
}

// ---- Rankings ----

Sent<ClanRankListRes> SendClanRankList(eClanRankType type, int offset, int num, bool prev) {
    // The ranking queries store nothing in UserDataManager; whoever sends them reads the ranks
    // from the Sent.
    ClanRankListReq request{.type = type, .offset = offset, .num = num, .prev = prev};
    return Call<ClanRankListReq, ClanRankListRes>(request, {.unguarded = true}).Send();
}

Sent<MyClanRankListRes> SendMyClanRankList(int64_t clan_uid, eClanRankType type, int offset, int num, bool prev) {
    MyClanRankListReq request{.type = type, .clan_uid = clan_uid, .offset = offset, .num = num, .prev = prev};
    return Call<MyClanRankListReq, MyClanRankListRes>(request, {.unguarded = true}).Send();
}

Sent<ClanMemberRankListRes> SendClanMemberRankList(eRankDateType type) {
    return Call<ClanMemberRankListReq, ClanMemberRankListRes>({.type = type}, {.unguarded = true}).Send();
}

Sent<RewardClanRankRes> SendRewardClanRank(eClanRankType type, int64_t clan_uid, int64_t user_uid) {
    // The flag is copied from the reply and not simply set, so the client holds the server's view
    // of whether the weekly reward was claimed.
    return SendForReward<RewardClanRankRes>(
        RewardClanRankReq{.rank_type = type, .clan_uid = clan_uid, .user_uid = user_uid},
        [](auto& res) { Data().userInfo->userStageInfo.weekly_clan_exp_reward_flag = res.reward_flag; });
}

// ---- Dungeon and raid ----

Sent<ClearClanDungeonRes> SendClearClanDungeon(int level) {
    Call<ClearClanDungeonReq, ClearClanDungeonRes> call({.level = level}, {.retry = 600ms});
    call.success = [=](auto& res) {
        // This must run before Merge, because it compares the new level with the old one.
        if (res.contentInfo) AppManager::I().SendAppsFlyerContentEvent(*res.contentInfo);
        Merge(res.contentInfo, res.questUpdateInfo);
        // The call reports a cleared level, so the popup gets the same number twice: after level
        // 12, both curLevel and bestLevel are 12.
        NetLinks::ShowContentResult(
            {.type = eContentType::ClanDungeonStage, .clear = true, .curLevel = level, .bestLevel = level});
    };
    return call.Send();
}

Sent<RewardClanDungeonRes> SendRewardClanDungeon() {
    return SendForReward<RewardClanDungeonRes>(
        RewardClanDungeonReq{},
        [](auto& res) { Data().userInfo->userStageInfo.daily_clandungeon_reward_flag = res.reward_flag; },
        {.retry = 600ms});
}

Sent<EnterClanRaidRes> SendEnterClanRaid() {
    Call<EnterClanRaidReq, EnterClanRaidRes> call({}, {.retry = 300ms});
    // Entering uses up one of the week's attempts, so the screen is covered until the reply arrives.
    call.blurs = true;
    call.success = [](auto& res) { Merge(res.userClanRaidInfo, res.questUpdateInfo); };
    return call.Send();
}

static void ShowRaidResult(const BigInteger& curScore, const BigInteger& bestScore) {
    NetLinks::ShowContentResult(
        {.type = eContentType::ClanRaidBigBossStage, .curScore = curScore, .bestScore = bestScore});
}

Sent<LeaveClanRaidRes> SendLeaveClanRaid(int64_t clan_uid, const BigInteger& curScore, const BigInteger& bestScore) {
    Call<LeaveClanRaidReq, LeaveClanRaidRes> call({.clan_uid = clan_uid, .score = curScore.ToString()},
                                                  {.retry = 300ms});
    // The capture copies both scores although the parameters are references, so they are still
    // valid when the reply arrives. The popup shows these copies, not values from the reply.
    call.success = [=](auto& res) {
        Merge(res.userClanRaidInfo);
        ShowRaidResult(curScore, bestScore);
    };
    return call.Send();
}

// The scores are taken by value, because the coroutine can be suspended for longer than the
// caller's variables live. An answer, be it success or refusal, ends the loop at once. After a
// lost reply the loop either finds the score counted and returns true, or pauses and sends again,
// with five attempts at most.
Task<bool> ReportClanRaid(int64_t clan_uid, BigInteger curScore, BigInteger bestScore) {
    constexpr int attempts = 5;
    // Gives the time of the newest raid score in the player's record, or a default DateTime if
    // there is none.
    auto latestScore = [] {
        DateTime latest;
        for (auto& score : User().userClanRaidInfo.scoreInfos) latest = std::max(latest, score->cur_time);
        return latest;
    };
    // Must be read before the first attempt, as it is the mark for judging lost replies. If the
    // newest score was from 10:00 and the record shows 10:05 after the catch-up, the server has
    // counted this one; if it still shows 10:00, the score is sent again.
    DateTime before = latestScore();
    for (int attempt = 0; attempt < attempts; ++attempt, co_await Delay(3000)) {
        auto report = co_await SendLeaveClanRaid(clan_uid, curScore, bestScore);
        if (report.GetOutcome() != Outcome::NoReply) co_return bool(report);
        // The server may have counted the score although its reply was lost. The client knows once it has caught up.
        co_await Until([] { return !Session::I().catchUp.IsBehind(); });
        if (latestScore() <= before) continue;
        // The success callback of SendLeaveClanRaid didn't run for the lost reply, so the popup
        // has to be opened here.
        ShowRaidResult(curScore, bestScore);
        co_return true;
    }
    co_return false;
}

Sent<ClanRaidPlayRewardRes> SendClanRaidPlayReward() {
    return SendForReward<ClanRaidPlayRewardRes>(ClanRaidPlayRewardReq{},
                                                [](auto& res) { Merge(res.userClanRaidInfo); });
}

}  // namespace Network

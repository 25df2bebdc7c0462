/*
 * Sends the requests for attendance, passes, expeditions, idle hours, the roulette and buffs.
 * Where a success handler here shows a reward itself, it merges the reply first, so that the
 * screens opened afterwards find the new amounts. Plain claims go through SendForReward with a
 * small handler for the part of the reply that is special to them. Expedition claims share
 * ShowYield, and the two calls that start many expeditions share TakeStarted.
 */
#include "game/net/RewardCalls.h"

#include "game/core/app/AppLinks.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/net/EventCalls.h"
#include "game/net/SendForReward.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/Reward.h"

namespace Network {

// ---- Attendance, passes and events ----

static void TakeRunning(const EventCheckTimerRes& res) {
    auto& data = UserDataManager::I();
    // These lists are replaced and not merged, so an attendance or pass that is missing from the
    // reply is no longer held.
    data.attendanceInfos = res.attendanceInfos;
    data.seasonPassInfos = res.seasonPassInfos;
    TakeRunningRateUps(res.rateupSummonEventInfos);
    TakeRunningEvents(res.fixedTimeEventInfos);
    data.seasonRankEndDate = res.seasonRankEndDate;
    NetLinks::NoticesArrived(res.ingameNoticeInfos);
}

Sent<EventCheckTimerRes> SendEventCheckTimer(eTimerType type) {
    Call<EventCheckTimerReq, EventCheckTimerRes> call({.timerType = type});
    call.background = true;
    call.success = [=](auto& res) {
        // Only the five-minute timer's reply is applied. For other types the held lists stay as
        // they are, even if the reply has them empty.
        if (type == eTimerType::minute_5) TakeRunning(res);
    };
    return call.Send();
}

Sent<GetAttendanceInfoRes> SendGetAttendanceInfo() {
    Call<GetAttendanceInfoReq, GetAttendanceInfoRes> call({}, {.unguarded = true});
    call.success = [](auto& res) {
        // The list of what is running is replaced, while the player's own progress in it is
        // merged.
        UserDataManager::I().attendanceInfos = res.attendanceInfos;
        Merge(res.userAttendanceInfos);
    };
    return call.Send();
}

Sent<AttendanceRewardRes> SendAttendanceReward(int attendance_tid, int reward_step, bool use_ads, bool use_ticket) {
    // The handler covers the resources and the advertisement as well as the progress, because this
    // claim can be made with an advertisement or a ticket.
    return SendForReward<AttendanceRewardRes>(
        AttendanceRewardReq{
            .attendance_tid = attendance_tid, .reward_step = reward_step, .use_ads = use_ads, .use_ticket = use_ticket},
        [](auto& res) { Merge(res.resourceInfos, res.adInfo, res.userAttendanceInfo); });
}

Sent<GetSeasonPassInfoRes> SendGetSeasonPassInfo() {
    // After a purchase, only this reply brings what has been bought.
    Call<GetSeasonPassInfoReq, GetSeasonPassInfoRes> call({}, {.unguarded = true, .changesPlayer = true});
    call.success = [](auto& res) {
        // As with attendance, the running passes are replaced. What the player has reached and
        // bought in them is merged.
        UserDataManager::I().seasonPassInfos = res.seasonPassInfos;
        Merge(res.userSeasonPassInfos, res.billingInfo);
    };
    return call.Send();
}

Sent<SeasonPassRewardRes> SendSeasonPassReward(int pass_tid, int target_reward_step, bool isFree) {
    return SendForReward<SeasonPassRewardRes>(
        SeasonPassRewardReq{.pass_tid = pass_tid, .target_reward_step = target_reward_step, .isFree = isFree},
        [](auto& res) { Merge(res.userSeasonPassInfo); });
}

Sent<SeasonPassRewardRes> SendSeasonPassRewardAll(int pass_tid) {
    // Another request than for a single step, but with the same reply type, so the pass is merged
    // in the same way.
    return SendForReward<SeasonPassRewardRes>(SeasonPassRewardAllReq{.pass_tid = pass_tid},
                                              [](auto& res) { Merge(res.userSeasonPassInfo); });
}

Sent<RewardHaveResourceEventRes> SendRewardHaveResourceEvent(int group_id, int step) {
    return SendForReward<RewardHaveResourceEventRes>(RewardHaveResourceEventReq{.group_id = group_id, .step = step},
                                                     [](auto& res) { Merge(res.info); });
}

// ---- Expeditions ----

Sent<StartExpeditionRes> SendStartExpedition(int tid, const std::vector<int>& ruzazInfos) {
    Call<StartExpeditionReq, StartExpeditionRes> call({.tid = tid, .ruzazInfos = ruzazInfos}, {.retry = 300ms});
    // Starting an expedition can also move a quest on, so both parts of the reply are merged.
    call.success = [](auto& res) { Merge(res.expeditionInfo, res.questUpdateInfo); };
    return call.Send();
}

// After a normal claim, the popup offers an advertisement that grants the same rewards again.
static void ShowYield(const Shared<RewardResult>& yield, bool use_ads, int tid) {
    // The reply may have no result at all, or one in which nothing was gained. Both give a short
    // notice instead of an empty popup.
    if (!yield || Reward::Gained(*yield).empty())
        return AppManager::I().OpenGlobalFlowUI("받을 수 있는 보상이 없습니다.", 0.5f);
    // Claiming expedition 3 normally opens the popup with `expedition_reward` and 3, which offers
    // the advertisement. The claim made with that advertisement passes `none`, so the offer isn't
    // repeated.
    NetLinks::ShowRewardResultPopup(yield, use_ads ? eAdRewardType::none : eAdRewardType::expedition_reward, tid);
}

Sent<RewardExpeditionRes> SendRewardExpedition(int tid, bool use_ads, bool use_ticket) {
    Call<RewardExpeditionReq, RewardExpeditionRes> call({.tid = tid, .use_ads = use_ads, .use_ticket = use_ticket},
                                                        {.retry = 300ms});
    call.success = [=](auto& res) {
        // Merged before ShowYield, so that the popup opens over the new state.
        Merge(res.adInfo, res.resourceInfos, res.rewardResult, res.expeditionInfo, res.questUpdateInfo);
        ShowYield(res.rewardResult, use_ads, tid);
    };
    return call.Send();
}

Sent<RewardExpeditionAllRes> SendRewardExpeditionAll(bool use_ads, bool use_ticket) {
    Call<RewardExpeditionAllReq, RewardExpeditionAllRes> call({.use_ads = use_ads, .use_ticket = use_ticket},
                                                              {.retry = 300ms});
    call.success = [=](auto& res) {
        Merge(res.adInfo, res.resourceInfos, res.rewardResult, res.expeditionInfos, res.questUpdateInfo);
        // The claim covers all expeditions, so 0 is passed in place of a single `tid`.
        ShowYield(res.rewardResult, use_ads, 0);
        if (use_ads) AppManager::I().SendAppsFlyerAdsEvent("af_showad_adv", {{"showad_adv", "1"}});
    };
    return call.Send();
}

// The reply contains only the expeditions that were started, so they are merged into the others.
static void TakeStarted(const std::optional<Records<ExpeditionInfo>>& started, const QuestUpdateInfo& quests) {
    // An absent list means that nothing could be started. The player gets a notice, and the quests
    // in the reply aren't merged either.
    if (!started) return AppManager::I().OpenGlobalFlowUI("탐험을 할 수 있는 지역이 없습니다.", 0.5f);
    Merge(*started, quests);
}

Sent<AutoStartExpeditionAllRes> SendAutoStartExpeditionAll() {
    Call<AutoStartExpeditionAllReq, AutoStartExpeditionAllRes> call({}, {.retry = 300ms});
    // Differs from SendReStartExpeditionAll only in the request; both replies are taken in the
    // same way.
    call.success = [](auto& res) { TakeStarted(res.expeditionInfos, res.questUpdateInfo); };
    return call.Send();
}

Sent<StartExpeditionAllRes> SendReStartExpeditionAll() {
    Call<StartExpeditionAllReq, StartExpeditionAllRes> call({}, {.retry = 300ms});
    call.success = [](auto& res) { TakeStarted(res.expeditionInfos, res.questUpdateInfo); };
    return call.Send();
}

// ---- Idle hours, roulette and buffs ----

Sent<IdleRewardRes> SendIdleReward(bool use_ticket) {
    Call<IdleRewardReq, IdleRewardRes> call({.use_ticket = use_ticket}, {.retry = 600ms});
    call.success = [](auto& res) {
        Merge(res.adInfo, res.resourceInfos, res.rewardResult, res.questUpdateInfo);
        NetLinks::ShowRewardResult(res.rewardResult);
        // The popup is closed only on success. After a refusal it stays open, and the player can
        // try again.
        AppManager::I().CloseUI("01_Contents/UI/IdleReward/RES/Bundle/IdleRewardPopup");
        AppManager::I().SendAppsFlyerAdsEvent("af_showad_off", {{"showad_off", "1"}});
    };
    return call.Send();
}

Sent<RouletteRes> SendRoulette(bool use_ticket) {
    Call<RouletteReq, RouletteRes> call({.use_ticket = use_ticket}, {.retry = 300ms});
    call.skip_error_popup = true;
    call.success = [](auto& res) {
        Merge(res.adInfo, res.resourceInfos, res.rewardResult, res.questUpdateInfo);
        auto& user = User();
        // The index and time of the spin aren't part of the merge above, so they are stored by
        // hand, before the wheel is told of the result.
        user.roulette_index = res.index;
        user.roulette_time = res.last_time;
        // The wheel shows the prize at the end of its spin. If it has been closed meanwhile, the prize is shown at once.
        GlobalEvent::PlayRoulette ? GlobalEvent::PlayRoulette(res) : NetLinks::ShowRewardResult(res.rewardResult);
        // Reports the advertisement count from the reply: a count of 3 is sent as "3", and a reply
        // without an `adInfo` as "0".
        auto spins = std::to_string(res.adInfo ? res.adInfo->count : 0);
        AppManager::I().SendAppsFlyerAdsEvent("af_showad_menu_4", {{"showad_menu_4", spins}});
    };
    return call.Send();
}

Sent<ActiveAdBuffRes> SendActiveAdBuff(int buff_tid, bool use_ticket) {
    Call<ActiveAdBuffReq, ActiveAdBuffRes> call({.buff_tid = buff_tid, .use_ticket = use_ticket}, {.retry = 600ms});
    call.success = [](auto& res) {
        Merge(res.adBuffInfo, res.resourceInfos, res.questUpdateInfo);
        // This reply is merged without an `adInfo`, so the watched advertisement is counted
        // separately.
        CountAdWatched(eAdRewardType::ad_buff);
    };
    return call.Send();
}

Sent<GetTodayHottimeBuffRes> SendGetTodayHottimeBuff() {
    Call<GetTodayHottimeBuffReq, GetTodayHottimeBuffRes> call;
    // Runs in the background and sets no handler, so the buff of the day reaches only the caller
    // who reads the reply.
    call.unguarded = call.background = true;
    return call.Send();
}

// Registers the answer while the program's static objects are set up, so that code which knows
// only AppLinks can start the check. The type arrives as a plain number, and the asker gets no
// reply to wait for.
[[maybe_unused]] static const bool joined =
    AppLinks::SendEventCheckTimer.Answer([](int type) { SendEventCheckTimer(eTimerType(type)); });

}  // namespace Network

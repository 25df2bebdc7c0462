/*
 * Sends the calls of the arena and merges what they bring into the player's data, where the rest
 * of the code reads it through User(). A fight begins with SendEnterPvp and ends with ReportPvp,
 * which alternates between SendLeavePvp and SendRefreshLeavePvp until there is a standing or no
 * hope of one. The tier and rank rewards go through SendForReward and record here what was
 * claimed.
 */
#include "game/net/ArenaCalls.h"

#include "game/core/app/AppManager.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/net/SendForReward.h"
#include "game/userdata/client/UserDataManager.h"

namespace Network {

Sent<GetPvpInfoRes> SendGetPvpInfo() {
    Call<GetPvpInfoReq, GetPvpInfoRes> call({}, {.unguarded = true});
    call.success = [](auto& res) { Merge(res.pvpInfo); };
    return call.Send();
}

Sent<RefreshPvpInfoRes> SendRefreshPvpInfo() {
    Call<RefreshPvpInfoReq, RefreshPvpInfoRes> call({}, {.unguarded = true, .changesPlayer = true});
    call.success = [](auto& res) { Merge(res.pvpInfo); };
    return call.Send();
}

Sent<GetPvpRankInfoRes> SendGetPvpRankInfo(bool isTop100) {
    return Call<GetPvpRankInfoReq, GetPvpRankInfoRes>({.isTop100 = isTop100}, {.unguarded = true}).Send();
}

Sent<OpenPvpRes> SendOpenPvp(int open_step) {
    Call<OpenPvpReq, OpenPvpRes> call({.open_step = open_step}, {.background = true});
    call.success = [](auto& res) { User().pvpInfo.open_step = res.open_step; };
    return call.Send();
}

// ---- A fight ----

static void TakeOutcome(const auto& res) {
    Merge(res.rewardResult, res.resourceInfos, res.questUpdateInfo, res.pvpInfo);
}

// The server has ended a fight that the player had left.
static void SettleLeftFight(const EnterPvpRes<UserInfoClient>& res) {
    // Read before TakeOutcome merges the new pvpInfo over it. If `lose` goes from 4 to 5, the
    // message appears; if it stays at 4, there is no defeat to tell of.
    int defeats = User().pvpInfo.lose;
    TakeOutcome(res);
    auto& arena = User().pvpInfo;
    if (arena.lose == defeats) return;
    AppManager::I().OpenMsgBox(
        LocalizeHelper::Format("끝내지 못한 결투가 패배로 처리되었습니다.<br>결투장 점수 : {0}", arena.last_score));
}

Sent<EnterPvpRes<UserInfoClient>> SendEnterPvp(bool use_dia, int preset) {
    Call<EnterPvpReq, EnterPvpRes<UserInfoClient>> call({.use_dia = use_dia, .preset = preset}, {.retry = 600ms});
    // A reply without an opponent doesn't count as whole, so `success` passes targetUserInfo on
    // without a test.
    call.isWhole = [](auto& res) { return res.targetUserInfo != nullptr; };
    call.success = [](auto& res) {
        Merge(res.resourceInfos, res.questUpdateInfo);
        NetLinks::OpponentFound(res.targetUserInfo);
    };
    // With already_pvp_playing, the refusal itself carries the outcome of the earlier fight.
    call.refused = [](auto& res) {
        if (res.result == eResult::already_pvp_playing) SettleLeftFight(res);
    };
    // The server may have opened the fight although no reply came, so the arena's state is fetched
    // anew.
    call.broken = [] {
        TellOfNoReply();
        SendRefreshPvpInfo();
    };
    return call.Send();
}

Sent<LeavePvpRes> SendLeavePvp(int64_t target_uid, bool win) {
    Call<LeavePvpReq, LeavePvpRes> call({.target_uid = target_uid, .win = win}, {.retry = 600ms});
    call.quiet = true;
    call.success = [](auto& res) { TakeOutcome(res); };
    return call.Send();
}

Sent<RefreshLeavePvpRes> SendRefreshLeavePvp() {
    Call<RefreshLeavePvpReq, RefreshLeavePvpRes> call({}, {.retry = 3000ms});
    call.retryUnanswered = 3000ms;
    call.success = [](auto& res) { Merge(res.pvpInfo); };
    return call.Send();
}

// Gives the standing after the fight, or nothing when the server refuses the report or the refresh
// brings no reply to use.
Task<std::optional<PvpStanding>> ReportPvp(int64_t target_uid, bool win) {
    // The delay is the loop's step, so the first report goes out at once and later rounds follow
    // after three seconds.
    for (;; co_await Delay(3000)) {
        auto report = co_await SendLeavePvp(target_uid, win);
        if (report) co_return PvpStanding{report->rank, report->score};
        // Only a refusal is final. After another failure the report may still have arrived, which
        // the refresh below finds out.
        if (report.GetOutcome() == Outcome::Refused) co_return std::nullopt;

        // Also merges the pvpInfo from which is_playing is read below. If the fight is still open,
        // the next round reports it again.
        auto last = co_await SendRefreshLeavePvp();
        if (!last) co_return std::nullopt;
        // While the server still considers the fight open, this reply describes the fight before it.
        if (!User().pvpInfo.is_playing) co_return PvpStanding{last->last_rank, last->last_score};
    }
}

// ---- Rewards ----

Sent<RewardPvpTierRes> SendRewardPvpTier(int tier) {
    return SendForReward<RewardPvpTierRes>(RewardPvpTierReq{.tier = tier},
                                           [](auto& res) { User().pvpInfo.reward_tier = res.tier; });
}

Sent<RewardPvpRankRes> SendRewardPvpRank() {
    return SendForReward<RewardPvpRankRes>(RewardPvpRankReq{},
                                           [](auto& res) { User().pvpInfo.reward_rank = res.reward; });
}

Sent<WarCryLevelUpRes> SendWarCryLevelUp() {
    Call<WarCryLevelUpReq, WarCryLevelUpRes> call;
    call.success = [](auto& res) {
        Merge(res.resourceInfos);
        // A level of 0 in the reply leaves the stored one as it is.
        if (res.war_cry_lv > 0) User().war_cry_lv = res.war_cry_lv;
    };
    return call.Send();
}

}  // namespace Network

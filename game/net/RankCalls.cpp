/*
 * Sends the ranking requests and keeps what the replies say about the player himself. Plain lists
 * are only returned to the caller, while the season's standing, its end dates and the claimed
 * rewards are stored in the held data. A season fight begins with SendEnterSeasonRankStage and
 * ends with SendLeaveSeasonRankStage, which also refreshes the standing in the background.
 * Advertisements used for the season are reported through ReportAd.
 */
#include "game/net/RankCalls.h"

#include "game/core/app/AppManager.h"
#include "game/net/SendForReward.h"
#include "game/userdata/client/UserDataManager.h"

namespace Network {

// ---- Stage, level and power ----

Sent<RankListRes> SendRankListInfo(eRankType type, int offset, int num) {
    // No handler is set, so the caller has to read the list from the reply it gets.
    return Call<RankListReq, RankListRes>({.type = type, .offset = offset, .num = num}, {.unguarded = true}).Send();
}

Sent<GetTargetUserRankInfoRes> SendGetTargetUserRankInfo(eRankType type, int64_t user_uid) {
    Call<GetTargetUserRankInfoReq, GetTargetUserRankInfoRes> call({.type = type, .user_uid = user_uid});
    call.unguarded = call.background = true;
    return call.Send();
}

Sent<UserRankInfoRes> SendUserRankRankInfo(int64_t uid) {
    Call<UserRankInfoReq, UserRankInfoRes> call({.user_uid = uid});
    call.unguarded = call.skip_error_popup = call.quiet = true;
    return call.Send();
}

// ---- The events ----

Sent<GetMyNewbieRankInfoRes> SendGetMyNewbieRankInfo() {
    return Call<GetMyNewbieRankInfoReq, GetMyNewbieRankInfoRes>({}, {.unguarded = true}).Send();
}

Sent<NewbieRankRewardRes> SendNewbieRankReward() {
    // The claim state is replaced as a whole by the one in the reply.
    return SendForReward<NewbieRankRewardRes>(NewbieRankRewardReq{},
                                              [](auto& res) { User().newbieRankReward = res.newbieRankReward; });
}

Sent<GetMySpecialRankInfoRes> SendGetMySpecialRankInfo() {
    return Call<GetMySpecialRankInfoReq, GetMySpecialRankInfoRes>({}, {.unguarded = true}).Send();
}

Sent<SpecialRankRewardRes> SendSpecialRankReward() {
    return SendForReward<SpecialRankRewardRes>(SpecialRankRewardReq{},
                                               [](auto& res) { User().specialRankReward = res.specialRankReward; });
}

// ---- The season ----

Sent<GetMySeasonRankInfoRes> SendGetMySeasonRankInfo(bool background) {
    // One flag turns three settings: with `background` true the call doesn't blur the screen, runs
    // in the background and counts as told before. By default it blurs.
    Call<GetMySeasonRankInfoReq, GetMySeasonRankInfoRes> call(
        {}, {.unguarded = true, .blurs = !background, .background = background, .toldBefore = background});
    call.success = [](auto& res) {
        // The end dates belong to the season and not to the player's record, so they are assigned
        // here, while his standing goes through Merge. The five-minute timer in RewardCalls.cpp
        // writes `seasonRankEndDate` too.
        UserDataManager::I().seasonRankEndDate = res.seasonEndDate;
        UserDataManager::I().seasonRankGroupEndDate = res.groupEndDate;
        Merge(res.userSeasonRankInfo);
    };
    return call.Send();
}

Sent<GetMySeasonRankScoreInGroupRes> SendGetMySeasonRankScoreInGroup() {
    return Call<GetMySeasonRankScoreInGroupReq, GetMySeasonRankScoreInGroupRes>({}, {.unguarded = true}).Send();
}

Sent<GetSeasonRankInfoByTierRes> SendGetSeasonRankInfoByTier(eSeasonRankTier tier) {
    return Call<GetSeasonRankInfoByTierReq, GetSeasonRankInfoByTierRes>({.tier = tier}, {.unguarded = true}).Send();
}

static void ReportAd(const Shared<AdInfo>& adInfo) {
    // A reply without an `adInfo` reports nothing.
    if (adInfo) AppManager::I().SendAppsFlyerSweepContentEvent(eContentType::SeasonRankBigBossStage, *adInfo);
}

Sent<AdSeasonRankStageRes> SendAdSeasonRankStage() {
    Call<AdSeasonRankStageReq, AdSeasonRankStageRes> call({}, {.retry = 300ms});
    call.skip_error_popup = true;
    call.success = [](auto& res) {
        Merge(res.adInfo, res.rewardResult, res.questUpdateInfo);
        NetLinks::ShowRewardResult(res.rewardResult);
        ReportAd(res.adInfo);
    };
    call.refused = [](auto& res) {
        // This refusal carries the current advertisement counts and resources. Merging them
        // corrects a client that still believed an advertisement was left for today.
        if (res.result == eResult::max_daily_ad_reward) Merge(res.adInfos, res.resourceInfos);
    };
    return call.Send();
}

Sent<EnterSeasonRankStageRes> SendEnterSeasonRankStage(bool use_ads, bool use_ticket) {
    Call<EnterSeasonRankStageReq, EnterSeasonRankStageRes> call({.use_ads = use_ads, .use_ticket = use_ticket},
                                                                {.retry = 300ms});
    call.success = [=](auto& res) {
        Merge(res.resourceInfos, res.adInfo, res.questUpdateInfo);
        // The `adInfo` is merged in any case, but reported only if this entry was paid for with an
        // advertisement.
        if (use_ads) ReportAd(res.adInfo);
    };
    return call.Send();
}

Sent<LeaveSeasonRankStageRes> SendLeaveSeasonRankStage(const BigInteger& curScore, const BigInteger& bestScore) {
    Call<LeaveSeasonRankStageReq, LeaveSeasonRankStageRes> call({.score = curScore.ToString()}, {.retry = 300ms});
    call.skip_error_popup = true;
    // IsSuccess counts this result as a failure without a message. Accepting it here leads a run
    // that was sent twice into the success handler.
    call.accepts = eResult::season_rank_already_result;
    // The scores come in as references. Capturing by value copies them, so they still exist when
    // the reply arrives.
    call.success = [=](auto& res) {
        // For a run the server already had, nothing is merged. The refresh and the result popup
        // below follow in both cases.
        if (res.result == eResult::success) {
            // This must run before Merge, because it compares the new level with the old one.
            if (res.contentInfo) AppManager::I().SendAppsFlyerContentEvent(*res.contentInfo);
            Merge(res.rewardResult, res.questUpdateInfo, res.contentInfo);
        }
        // The reply doesn't say how many fights now count for the play rewards.
        SendGetMySeasonRankInfo(true);
        // The popup shows the scores the caller passed in, not values from the reply.
        NetLinks::ShowContentResult(
            {.type = eContentType::SeasonRankBigBossStage, .curScore = curScore, .bestScore = bestScore});
    };
    return call.Send();
}

Sent<SeasonRankPlayRewardRes> SendSeasonRankPlayReward() {
    return SendForReward<SeasonRankPlayRewardRes>(SeasonRankPlayRewardReq{},
                                                  [](auto& res) { Merge(res.userSeasonRankInfo); });
}

}  // namespace Network

/*
 * Sends the calls that enter stages and content modes and report fights, and puts the replies into
 * the user data. Each function fills a Call with its retry rules and callbacks and then sends it;
 * the success callback merges the reply first and tells the screens afterwards. When the reply to
 * a content or promotion report is lost, a refresh call finds out what counted, and it can lead
 * back through ReturnToBasicStage.
 */
#include "game/net/StageCalls.h"

#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/ui/UILinks.h"
#include "game/net/NetLinks.h"
#include "game/net/QuestCalls.h"
#include "game/net/ServerCall.h"
#include "game/net/Session.h"
#include "game/tables/StageTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/Merge.h"
#include "game/userdata/client/UserDataManager.h"

namespace Network {

// ---- The basic stage ----

Sent<BasicStageEnterRes> SendEnterBasicStage(int stage, bool isChosen) {
    Call<BasicStageEnterReq, BasicStageEnterRes> call({.stage = stage});
    call.background = call.skip_error_popup = true;
    call.retry = call.retryRefused = call.retryUnanswered = 3000ms;
    // The prepare callback needs the handle of a call that hasn't been sent yet, so it shares this
    // one, which is filled in once Send has returned.
    auto soFar = std::make_shared<SentCall>();
    // Picks the stage anew for a try. If the current stage moves from 12 to 13 while the call for
    // 12 is unanswered, the next try asks for 13. A chosen stage 5 stays 5 until the server
    // refuses it.
    call.prepare = [soFar, isChosen, before = User().userStageInfo.cur_stage_id](auto& request) {
        int current = User().userStageInfo.cur_stage_id;
        // Here unknown_error stands for having no answer yet, so any other result counts as a
        // refusal.
        bool isRefused = soFar->Result() != eResult::unknown_error;
        if (isRefused || (!isChosen && current != before)) request.stage = current;
    };
    // A stage that doesn't exist would be asked for again and again.
    call.isWhole = [](auto& res) { return TableMgr::Get<tc_stage>(res.stage) != nullptr; };
    call.success = [](auto& res) {
        // Takes the stage from the reply and not from the request, since prepare may have replaced
        // the one that the caller asked for.
        User().userStageInfo.cur_stage_id = res.stage;
        User().userStageInfo.clear_stage_id = res.clear_stage;
    };
    auto sent = call.Send();
    *soFar = sent;
    return sent;
}

// Stores the clear before looking up the row, so a stage that the tables lack still counts and
// only the event is skipped. Chapter 2, stage 5 gives the event "af_complete_stage_2_5", with the
// tid as its value.
static void TakeFirstClear(int tid) {
    User().userStageInfo.clear_stage_id = tid;
    auto row = TableMgr::Get<tc_stage>(tid);
    if (!row) return;
    std::string name = fmt::format("complete_stage_{}_{}", row->CHAPTER_ID, row->STAGE_ID);
    AppManager::I().SendAppsFlyerEvent("af_" + name, {{name, std::to_string(tid)}});
}

// The first clear is handled before the check for a reward, so it counts even if the reply brings
// no reward. The refresh events come last, when the user data already holds the new amounts.
static void TakeStageReward(const BasicStageRewardRes& res) {
    Merge(res.rewardResult, res.questUpdateInfo, res.hiddenBMInfo);
    User().billingInfo.skip_adv = res.skip_adv;
    // The special rank reward is taken only together with the channel info; a reply without that
    // leaves both as they were.
    if (res.mySPRankChannelInfo) {
        UserDataManager::I().MySPRankChannelInfo = res.mySPRankChannelInfo;
        User().specialRankReward = res.specialRankReward;
    }
    if (res.clear_stage > 0) TakeFirstClear(res.clear_stage);
    if (!res.rewardResult) return;
    GlobalEvent::RefreshBasicStageTotalReward(*res.rewardResult);
    GlobalEvent::RefreshSleepModReward(*res.rewardResult);
    GlobalEvent::RefreshTotalReward();
}

// Looks through the session's calls by path, so it finds an enter call no matter who sent it,
// including one from ReturnToBasicStage.
static bool IsEnteringStage() {
    return std::ranges::any_of(Session::I().asked,
                               [](auto& call) { return call.path == BasicStageEnterReq::path && !call.sent.IsOver(); });
}

Sent<BasicStageRewardRes> SendRewardBasicStage(int tid, bool clear) {
    Call<BasicStageRewardReq, BasicStageRewardRes> call({.stage_tid = tid, .clear = clear});
    call.background = call.skip_error_popup = true;
    call.retry = 600ms;
    // The player may have chosen another stage just before he won. The reply to that may still be on its way.
    call.expects = [tid](eResult result) {
        // Both tests are needed. Until the enter call is answered, cur_stage_id can still equal
        // tid; once it is answered, the call is over but the stage differs. If neither holds, the
        // refusal is a real error.
        return result == eResult::cant_clear_stage && (IsEnteringStage() || User().userStageInfo.cur_stage_id != tid);
    };
    call.success = TakeStageReward;
    return call.Send();
}

Sent<BasicStageDailyRankRewardRes> SendBasicStageDailyRankReward(bool use_ads, bool use_ticket) {
    Call<BasicStageDailyRankRewardReq, BasicStageDailyRankRewardRes> call(
        {.use_ads = use_ads, .use_ticket = use_ticket});
    call.skip_error_popup = true;
    call.retry = 600ms;
    call.success = [](auto& res) {
        Merge(res.adInfo, res.resourceInfos, res.rewardResult, res.questUpdateInfo);
        // Set after every successful claim, whether it was free or for ads.
        User().userStageInfo.daily_stage_reward_flag = true;
        NetLinks::ShowRewardResult(res.rewardResult);
    };
    return call.Send();
}

void ReturnToBasicStage() {
    // The callback reads the current stage again instead of keeping the one sent, because the
    // reply may have named another.
    SendEnterBasicStage(User().userStageInfo.cur_stage_id).Then([] {
        GlobalEvent::ChangeContent(eContentType::BasicStage, User().userStageInfo.cur_stage_id, false, true);
    });
}

// ---- Content modes ----

Sent<EnterContentRes> SendEnterContent(eContentType type) {
    Call<EnterContentReq, EnterContentRes> call({.type = type});
    // retryRefused stays unset, so a refusal isn't repeated here as it is when entering a basic
    // stage.
    call.retry = call.retryUnanswered = 600ms;
    call.success = [](auto& res) { Merge(res.contentInfo); };
    return call.Send();
}

// Only the mode and the score go to the server, the score as text because it is a BigInteger. The
// levels and the best score are just for the result screen. The success callback copies them,
// since the caller's references may be gone when the reply comes.
Sent<RewardContentRes> SendRewardContent(eContentType type, bool clear, int curLevel, const BigInteger& curScore,
                                         int bestLevel, const BigInteger& bestScore) {
    Call<RewardContentReq, RewardContentRes> call({.type = type, .value = curScore.ToString()});
    call.retry = 600ms;
    call.success = [=](auto& res) {
        // This must run before Merge, because it compares the new level with the old one.
        if (res.contentInfo) AppManager::I().SendAppsFlyerContentEvent(*res.contentInfo);
        Merge(res.resourceInfos, res.rewardResult, res.contentInfo, res.questUpdateInfo);
        NetLinks::ShowContentResult({type, clear, res.rewardResult, curLevel, curScore, bestLevel, bestScore});
    };
    // The run may have counted although its reply was lost, so the records are fetched instead of
    // reporting the run again.
    call.broken = [] { SendRefreshContentInfos(); };
    return call.Send();
}

Sent<RefreshContentInfosRes> SendRefreshContentInfos() {
    Call<RefreshContentInfosReq, RefreshContentInfosRes> call;
    call.retry = call.retryRefused = call.retryUnanswered = 600ms;
    call.success = [](auto& res) {
        // The records must be merged before the return, so that the basic stage starts with them
        // up to date.
        Merge(res.contentInfos);
        ReturnToBasicStage();
    };
    return call.Send();
}

Sent<SweepContentRes> SendSweepContent(eContentType type, int count, bool use_ads, bool use_ticket) {
    Call<SweepContentReq, SweepContentRes> call(
        {.type = type, .count = count, .use_ads = use_ads, .use_ticket = use_ticket});
    call.success = [=](auto& res) {
        if (use_ads && res.adInfo) AppManager::I().SendAppsFlyerSweepContentEvent(type, *res.adInfo);
        Merge(res.resourceInfos, res.rewardResult, res.contentInfo, res.adInfo, res.questUpdateInfo);
        NetLinks::ShowRewardResult(res.rewardResult);
    };
    return call.Send();
}

Sent<WeeklyRewardGameCenterRes> SendWeeklyRewardGameCenter() {
    Call<WeeklyRewardGameCenterReq, WeeklyRewardGameCenterRes> call;
    call.skip_error_popup = true;
    call.success = [](auto& res) {
        Merge(res.rewardResult, res.questUpdateInfo);
        User().userStageInfo.weekly_gamecenter_reward_flag = res.reward_flag;
        NetLinks::ShowRewardResult(res.rewardResult);
    };
    return call.Send();
}

Sent<OpenContentRes> SendOpenContent(int id) {
    Call<OpenContentReq, OpenContentRes> call({.id = id}, {.background = true});
    call.success = [](auto& res) { Merge(res.openContentInfo); };
    return call.Send();
}

// ---- Promotion ----

static void TakePromotion(int tier, int foughtFor) {
    // `tier` is what the player holds now, `foughtFor` what the screen shows. It is stored first,
    // so that the screen and the alarm find the new tier.
    User().user_tier = tier;
    NetLinks::ShowPromotion(foughtFor);
    GlobalEvent::SendAlarm(eAlarmType::max_promotion, tier);
}

Sent<ClearPromotionRes> SendClearPromotion(int tier) {
    Call<ClearPromotionReq, ClearPromotionRes> call({.tier = tier});
    // A reply without a tier above 0 doesn't count as complete, so it can't reset the player's
    // tier to 0.
    call.isWhole = [](auto& res) { return res.tier > 0; };
    call.retry = 600ms;
    call.success = [=](auto& res) {
        Merge(res.titleInfo, res.questUpdateInfo, res.newBV);
        TakePromotion(res.tier, tier);
    };
    // The lost reply also carried quest progress, which the promotion refresh doesn't bring, so
    // the quests are fetched separately.
    call.broken = [] {
        SendGetQuestInfo();
        SendRefreshPromotionInfo();
    };
    return call.Send();
}

Sent<RefreshPromotionInfoRes> SendRefreshPromotionInfo() {
    Call<RefreshPromotionInfoReq, RefreshPromotionInfoRes> call;
    call.retry = call.retryRefused = 600ms;
    call.retryUnanswered = 3000ms;
    call.success = [](auto& res) {
        Merge(res.titleInfos);
        // Compares with the tier from before the fight. With 4 stored, a reply of 5 means that the
        // fight counted and is shown; a reply of 4 means that it didn't, and the player goes back.
        if (res.tier <= User().user_tier) return ReturnToBasicStage();
        TakePromotion(res.tier, res.tier);
    };
    return call.Send();
}

// Initializing this variable registers the handler through which the UI can ask for a sweep
// without including this code. Its value is never read.
[[maybe_unused]] static const bool joined =
    UILinks::SendSweepContent.Answer([](eContentType type, int count, bool use_ads, bool use_ticket) {
        SendSweepContent(type, count, use_ads, use_ticket);
    });

}  // namespace Network

// The basic stage, the modes of the content screen, and the promotion. The server trusts the result of a fight, but
// checks that the player had access to the stage.
#include "game/records/calls/StageCalls.h"

#include "game/tables/ConstTables.h"
#include "game/tables/ContentTables.h"
#include "game/tables/ModeTables.h"
#include "game/tables/StageTables.h"
#include "game/userdata/StageDay.h"
#include "server/Calls.h"
#include "server/Quests.h"
#include "server/RewardBonus.h"
#include "server/social/Ranking.h"

// ---- The basic stage ----

static BasicStageEnterRes BasicStageEnter(Caller& caller, const BasicStageEnterReq& request) {
    auto& progress = caller.user.userStageInfo;
    // A player may enter a stage up to one past the highest cleared one. With clear_stage_id at 7,
    // stage 8 passes if the table has it, and stage 9 is refused.
    Require(TableMgr::Get<tc_stage>(request.stage) && request.stage <= progress.clear_stage_id + 1,
            eResult::not_clear_stage);
    // std::exchange stores the new stage and returns the old one, so entering the current stage
    // again doesn't count towards the quest.
    if (std::exchange(progress.cur_stage_id, request.stage) != request.stage)
        caller.Count(eQuestActionType::필드이동하기);
    return {.stage = progress.cur_stage_id, .clear_stage = progress.clear_stage_id};
}

static void GrantClear(Caller& caller, const tc_stage& stage) {
    for (auto& reward : stage.Rewards()) {
        auto type = eSubTypeResource(reward.sub_type);
        // Gold and user_exp are raised by the player's own percentage stats. Other reward types go
        // through WithBonus with a bonus of 0.
        float bonus = type == eSubTypeResource::gold       ? RewardBonus(caller, eUserStatType::add_gold_percent_1)
                      : type == eSubTypeResource::user_exp ? RewardBonus(caller, eUserStatType::add_exp_percent_1)
                                                           : 0;
        caller.Grant(type, WithBonus(reward.GetValue(), bonus));
    }
    // The box is tested first, so a stage without one makes no roll.
    if (stage.REWARD_BOX > 0 && caller.realm.Roll(100) < stage.BOX_PROB) {
        caller.Grant(caller.DrawFromBox(stage.REWARD_BOX));
    }
}

static BasicStageRewardRes BasicStageReward(Caller& caller, const BasicStageRewardReq& request) {
    auto& progress = caller.user.userStageInfo;
    auto& stage = Row<tc_stage>(request.stage_tid);
    // Only the stage that BasicStageEnter stored can be rewarded. Access was checked there, which
    // is why clear_stage_id isn't compared here.
    Require(request.clear && stage.TID == progress.cur_stage_id, eResult::cant_clear_stage);
    Quests::TakeClientCounts(caller, request.clientSideUpdateInfo);
    GrantClear(caller, stage);
    progress.basic_stage_reward_last = caller.realm.Now();
    caller.Count(eQuestActionType::아무스테이지클리어하기);
    caller.Count(eQuestActionType::시즌패스모험클리어);

    BasicStageRewardRes reply{.skip_adv = caller.user.billingInfo.skip_adv};
    // Holds only for a first clear. With clear_stage_id at 7, clearing stage 8 raises it to 8 and
    // pays FIRST_CLEAR; clearing 8 again skips this block, and reply.clear_stage keeps its
    // default.
    if (stage.TID > progress.clear_stage_id) {
        reply.clear_stage = progress.clear_stage_id = stage.TID;
        caller.Grant(eSubTypeResource::diamond, stage.FIRST_CLEAR);
    }
    // Raised last, so that listeners find the progress and the reply already up to date.
    Hook<Replying<BasicStageRewardRes>>::Raise(caller, {reply});
    return reply;
}

static BasicStageDailyRankRewardRes BasicStageDailyRankReward(Caller& caller,
                                                              const BasicStageDailyRankRewardReq& request) {
    auto& progress = caller.user.userStageInfo;
    // The size of the reward depends on the highest cleared stage, not on the current one. Without
    // a band for that stage the claim is refused.
    auto band = Require(tc_stage_daily_rank_reward::For(progress.clear_stage_id), eResult::not_clear_stage);
    // The first claim of a day is free. Each further one needs an advertisement.
    Require(request.use_ads == progress.daily_stage_reward_flag, eResult::not_have_reward);
    if (request.use_ads) caller.WatchAd(eAdRewardType::daily_stage, request.use_ticket);
    progress.daily_stage_reward_flag = true;
    caller.Grant(eSubTypeResource::diamond, band->REWARD_DIA_VALUE);
    caller.Count(eQuestActionType::스테이지일일보상수령하기);
    return {};
}

// ---- Content modes ----

// Fails for a mode that has calls of its own.
static const tc_content& ModeOfCard(eContentType type) {
    // Level 1 serves as the probe: a mode is accepted here if ModeLevel finds a first level for
    // it.
    Require(ModeLevel::Find(type, 1), eResult::invalid_current_stage_type);
    return Row<tc_content>(type);
}

// Grants the rewards of a level `runs` times.
static void GrantRuns(Caller& caller, eContentType type, int level, int runs) {
    // This is a copy, because the loop below writes the bonus into the rewards.
    auto rewards = Require(ModeLevel::Find(type, level), eResult::invalid_data)->rewards;
    // Each of the first six modes has a bonus stat. Both enumerations list them in the same order.
    auto stat = eUserStatType(int(eUserStatType::add_reward_content_1) + int(type) - int(eContentType::RazizBankStage));
    // The stat lies as far from add_reward_content_1 as the mode lies from RazizBankStage: the
    // third mode is 2 further on, so it uses the third stat. For later modes the stat reaches
    // add_reward_content_max, and the bonus is 0.
    float bonus = stat < eUserStatType::add_reward_content_max ? RewardBonus(caller, stat) : 0;
    // The bonus goes into the values of a single run. Grant multiplies by the number of runs
    // afterwards.
    for (auto& reward : rewards) reward.SetValue(WithBonus(reward.GetValue(), bonus));
    caller.Grant(rewards, runs);
}

// In a damage race the player can take part without a ticket, but then only the record counts.
static void EndRace(Caller& caller, const tc_content& mode, int level) {
    // This return is not a refusal: the ticket is kept, nothing is granted, and RewardContent
    // still goes on to store the record.
    if (level == 0 || caller.Have(mode.SWEEP_COST_TYPE) < 1) return;
    caller.Pay(mode.SWEEP_COST_TYPE, 1);
    GrantRuns(caller, mode.TYPE, level, 1);
}

// `best` is the stored level from before this run. With a best of 4, a mode without an entry cost
// accepts only level 5, while one with a cost also accepts lower levels again, for one ticket each
// time. GrantRuns then refuses a level that has no rewards in the table.
static void EndLevel(Caller& caller, const tc_content& mode, int level, int best) {
    if (mode.SWEEP_COST_TYPE == eSubTypeResource::none) {
        // A level without an entry cost pays only for the first clear.
        Require(level == best + 1, eResult::invalid_demolition_stage_tid);
    } else {
        // A run of the puzzle can clear many levels at once.
        Require(level <= best + 1 || mode.TYPE == eContentType::PuzzleStage, eResult::not_clear_content);
        caller.Pay(mode.SWEEP_COST_TYPE, 1);
    }
    GrantRuns(caller, mode.TYPE, level, 1);
}

static RewardContentRes RewardContent(Caller& caller, const RewardContentReq& request) {
    auto& mode = ModeOfCard(request.type);
    // The value has two meanings. In a damage race it is the score, from which the level is
    // derived; in other modes it is the number of the level itself.
    BigInteger value = ReadScore(request.value);
    auto record = HeldOrNew<ContentInfo>(caller.user, mode.TYPE);
    // Empty for a mode that isn't a damage race, which is what selects the branch below. A race
    // that reached no level still has a value, 0.
    auto level = ModeLevel::ReachedBy(mode.TYPE, value);
    if (level) {
        EndRace(caller, mode, *level);
    } else {
        // Must come before the conversion, since a larger number wouldn't fit into the int.
        Require(value <= INT_MAX, eResult::invalid_request);
        level = int(value.ToInt64());
        EndLevel(caller, mode, *level, record->level);
    }
    // Updated only now, because EndLevel compares the new level with the old best. Both fields
    // keep their maximum, so a weaker run never lowers the record.
    record->level = std::max(record->level, *level);
    record->SetValue(std::max(record->GetValue(), value));
    caller.Count(eQuestActionType::콘텐츠도전하기, 1, int(mode.TYPE));
    return {.contentInfo = record};
}

static SweepContentRes SweepContent(Caller& caller, const SweepContentReq& request) {
    auto& mode = ModeOfCard(request.type);
    // Modes without an entry cost pay for a first clear only, so there is nothing to sweep.
    Require(mode.SWEEP_COST_TYPE != eSubTypeResource::none, eResult::invalid_current_stage_type);
    auto record = FindHeld<ContentInfo>(caller.user, mode.TYPE);
    // Looks the record up without creating one: a player who has no record hasn't cleared a level
    // either.
    Require(record && record->level > 0, eResult::not_clear_content);
    // An advertisement pays for exactly one run, whatever the limit for tickets is.
    int most = request.use_ads ? 1 : tc_const::Value("max_content_sweep", 0);
    // The lower bound matters as much as the upper one, because the count multiplies both the cost
    // and the rewards.
    Require(request.count >= 1 && request.count <= most, eResult::invalid_request);
    if (request.use_ads) {
        caller.WatchAd(mode.SweepAd(), request.use_ticket);
    } else {
        caller.Pay(mode.SWEEP_COST_TYPE, request.count);
    }
    // The level comes from the stored record. The request can't choose it.
    GrantRuns(caller, mode.TYPE, record->level, request.count);
    caller.Count(eQuestActionType::콘텐츠도전하기, request.count, int(mode.TYPE));
    return {.contentInfo = record};
}

static EnterContentRes ContentEnter(Caller& caller, const EnterContentReq& request) {
    // The first visit creates the record, so the reply has one even before a level is cleared.
    return {.contentInfo = HeldOrNew<ContentInfo>(caller.user, ModeOfCard(request.type).TYPE)};
}

static RefreshContentInfosRes RefreshContentInfos(Caller& caller, const RefreshContentInfosReq&) {
    return {.contentInfos = caller.user.contentInfos};
}

static WeeklyRewardGameCenterRes WeeklyRewardGameCenter(Caller& caller, const WeeklyRewardGameCenterReq&) {
    auto& progress = caller.user.userStageInfo;
    // A stage of 0 means that there is nothing to claim this week. It is told apart from a reward
    // already taken, so that the client gets a different error.
    Require(progress.weekly_gamecenter_stage > 0, eResult::not_have_gamecenter_reward);
    Require(!progress.weekly_gamecenter_reward_flag, eResult::already_receive_gamecenter_reward);
    progress.weekly_gamecenter_reward_flag = true;
    caller.Grant(Row<tc_game_center_stage>(progress.weekly_gamecenter_stage).Rewards());
    return {.reward_flag = true};
}

static OpenContentRes OpenContent(Caller& caller, const OpenContentReq& request) {
    // A number that is no enumerator has no name. Checking this first keeps records from being
    // created for invented ids.
    Require(!NameOf(eLimitContentsType(request.id)).empty(), eResult::invalid_request);
    auto content = HeldOrNew<OpenContentInfo>(caller.user, request.id);
    content->play = true;
    return {.openContentInfo = content};
}

// ---- Promotion ----

static ClearPromotionRes ClearPromotion(Caller& caller, const ClearPromotionReq& request) {
    auto& user = caller.user;
    auto& promotion = Row<tc_promotion>(request.tier);
    // Tiers are gained one at a time: from tier 3 only tier 4 can be claimed. This also refuses a
    // second claim of the same tier.
    Require(promotion.TIER == user.user_tier + 1, eResult::invalid_request);
    Require(user.userStageInfo.clear_stage_id >= promotion.UNLOCK, eResult::not_clear_stage);
    user.user_tier = promotion.TIER;
    ClearPromotionRes reply{.tier = user.user_tier};
    // A title that the player already holds is returned as it is instead of being added twice.
    // Without a title, titleInfo keeps its default.
    if (promotion.TITLE > 0) reply.titleInfo = HeldOrNew<TitleInfo>(user, promotion.TITLE);
    Hook<Replying<ClearPromotionRes>>::Raise(caller, {reply});
    return reply;
}

static RefreshPromotionInfoRes RefreshPromotionInfo(Caller& caller, const RefreshPromotionInfoReq&) {
    return {.tier = caller.user.user_tier, .titleInfos = caller.user.userTitleInfo.titleInfos};
}

// ---- The new day ----

static void BeginStageDay(Caller& caller, const NewDay& day) {
    RenewStageRewards(caller.user, day.isNewWeek);
    for (auto& mode : TableMgr::GetAllList<tc_content>()) {
        auto ticket = mode->SWEEP_COST_TYPE;
        auto daily = TableMgr::Get<tc_const>("content_daily_tickets", int(ticket));
        // Tickets are topped up, not added. With a daily value of 3, a player with 1 ticket gets
        // 3, and one with 5 keeps 5. For the same reason, two modes that share a ticket don't fill
        // it twice.
        if (daily && caller.Have(ticket) < daily->VALUE) caller.SetResource(ticket, daily->VALUE);
    }
}

static const Hook<NewDay> newDay{BeginStageDay};

// The handlers are static, so this list is what makes them reachable from outside. A new handler
// must be added here.
static const Calls calls{BasicStageEnter, BasicStageReward, BasicStageDailyRankReward, RewardContent,
                         SweepContent,    ContentEnter,     RefreshContentInfos,       WeeklyRewardGameCenter,
                         OpenContent,     ClearPromotion,   RefreshPromotionInfo};

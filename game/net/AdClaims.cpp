// The server call that claims the reward of an advertisement, for each purpose.
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/app/IAdsManager.h"
#include "game/net/EventCalls.h"
#include "game/net/MessageCalls.h"
#include "game/net/NetLinks.h"
#include "game/net/QuestCalls.h"
#include "game/net/RankCalls.h"
#include "game/net/RewardCalls.h"
#include "game/net/RewardsAtEnd.h"
#include "game/net/StageCalls.h"
#include "game/net/SummonCalls.h"
#include "game/tables/AdTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/SummonInfoExtension.h"

namespace Network {

using enum eAdRewardType;

// The limit dungeons share one purpose, so their requests name the content as well.
static const std::map<eAdRewardType, eContentType> sweeps{
    {sweep_raziz, eContentType::RazizBankStage},         {sweep_jj, eContentType::JJMedicineStage},
    {sweep_zedazed, eContentType::ZazodaExpressStage},   {sweep_zirev, eContentType::ZirevBigBossStage},
    {sweep_spacepolice, eContentType::SpacePoliceStage}, {sweep_puzzle, eContentType::PuzzleStage},
};

// Searches GetAdRewardType backwards: tries each number from 0 to limit_ruzaz and returns the
// first kind whose purpose is `type`. A kind numbered above limit_ruzaz would not be found.
static std::optional<eSummonType> SummonOf(eAdRewardType type) {
    for (int kind = 0; kind <= int(eSummonType::limit_ruzaz); ++kind) {
        if (SummonInfoExtension::GetAdRewardType(eSummonType(kind)) == type) return eSummonType(kind);
    }
    return std::nullopt;
}

// The summon card for butlers doesn't say which rate-up event it belongs to.
static int RunningButlerEvent() {
    // The first running event of this type counts; without one the result is 0.
    auto event = Find(UserDataManager::I().rateupSummonEventInfos,
                      [](auto& running) { return running->eventType == eRateUpSummonEventType::ruzaz; });
    return event ? event->tid : 0;
}

static void ClaimSummon(eSummonType kind, int tid, bool use_ticket) {
    // limit_player takes its event from the caller, limit_ruzaz looks up the running one, and the
    // other kinds send 0.
    int event = kind == eSummonType::limit_player ? tid : kind == eSummonType::limit_ruzaz ? RunningButlerEvent() : 0;
    SendBuySummon(kind, event, int(eSummonCountType::type2), use_ticket, true);
}

// Reports to the marketing service from which menu an advertisement was opened.
static void CountMenu(int menu) {
    std::string name = fmt::format("showad_menu_{}", menu);
    AppManager::I().SendAppsFlyerAdsEvent("af_" + name, {{name, "1"}});
}

// Claims the purposes that exist for several contents or summons. Returns false for any other purpose.
static bool ClaimOneOfMany(eAdRewardType type, int tid, bool use_ticket) {
    // Asked first, so a purpose that belongs to a summon doesn't reach the branches below.
    if (auto kind = SummonOf(type)) {
        ClaimSummon(*kind, tid, use_ticket);
    } else if (sweeps.contains(type) || type == sweep_limit_dungeon) {
        // For sweep_limit_dungeon, `tid` is the number of the content. Any other purpose here has
        // passed the test with contains, so at() finds it.
        SendSweepContent(type == sweep_limit_dungeon ? eContentType(tid) : sweeps.at(type), 1, true, use_ticket);
    } else if (type >= daily_quest_1 && type <= daily_quest_6) {
        // daily_quest_1 becomes 1. The purposes up to daily_quest_6 must be numbered in a row,
        // both for the range test and for this subtraction.
        SendQuestReward(int(type) - int(daily_quest_1) + 1, 1, true, use_ticket);
        CountMenu(1);
    } else if (type >= attendance_1 && type <= attendance_14) {
        // Counted in the same way: attendance_1 gives 1, and attendance_14 gives 14 as long as the
        // numbers have no gaps.
        SendAttendanceReward(0, int(type) - int(attendance_1) + 1, true, use_ticket);
        CountMenu(2);
    } else {
        return false;
    }
    return true;
}

// ClaimOneOfMany gets the first look; the switch handles purposes that have a call of their own.
// In the switch, `tid` matters just to expedition_reward and ad_buff.
static void ClaimAdReward(eAdRewardType type, int tid, bool use_ticket) {
    if (ClaimOneOfMany(type, tid, use_ticket)) return;
    switch (type) {
        case daily_package:
            // The product stands in the purpose's row of tc_ad_reward; without a row no purchase
            // is started.
            if (auto row = TableMgr::Get<tc_ad_reward>(type)) GlobalEvent::CallBuyProductEvent(row->VALUE, use_ticket);
            break;
        case daily_stage:
            SendBasicStageDailyRankReward(true, use_ticket);
            CountMenu(3);
            break;
        case expedition_reward:
            // The popup is closed before the claim goes out. A `tid` below 1 claims all
            // expeditions at once, one from 1 up just that expedition.
            AppManager::I().CloseUI("01_Contents/UI/Reward/RES/Bundle/RewardResultPopup");
            if (tid < 1) SendRewardExpeditionAll(true, use_ticket);
            if (tid >= 1) SendRewardExpedition(tid, true, use_ticket);
            break;
        // The link is tested before it is called. The cast to void drops the result of
        // RewardsAtEnd, since both branches must have the same type.
        case event_marble:
            // If the board has been closed meanwhile, the dice are rolled without it.
            NetLinks::RollMarbleForAd ? NetLinks::RollMarbleForAd(use_ticket)
                                      : void(RewardsAtEnd(SendUseMarbleDice(true, use_ticket)));
            break;
        case event_zedada:
            SendEnterEventZedada(true);
            break;
        case enter_seasonrank:
            SendAdSeasonRankStage();
            break;
        case idle_reward:
            SendIdleReward(use_ticket);
            break;
        case mail_reward:
            SendMailReward(use_ticket);
            break;
        case roulette:
            SendRoulette(use_ticket);
            break;
        case ad_buff:
            SendActiveAdBuff(tid, use_ticket);
            break;
        default:
            // Nothing is sent for such a purpose, so a new one needs a case here or a branch in
            // ClaimOneOfMany.
            Log::Warning("no call claims the advertisement for {}", NameOf(type));
    }
}

// Exists for its initialiser, which registers ClaimAdReward as the answer to IAdsManager::Claim.
// Nothing reads the variable afterwards.
[[maybe_unused]] static const bool joined = IAdsManager::Claim.Answer(ClaimAdReward);

}  // namespace Network

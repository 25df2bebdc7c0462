/*
 * Sends summons and the claims that go with them. Both kinds of summon work in the same order:
 * find the heroes that are new, merge the reply, then show the result. The claims go through
 * SendForReward and add only the merging of the record that each one changes.
 */
#include "game/net/SummonCalls.h"

#include "game/core/app/AppManager.h"
#include "game/net/SendForReward.h"
#include "game/tables/SummonTables.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

namespace Network {

// Shared by both summons, which differ only in the retry interval. The message tells the player
// that the summon failed and asks him to try again.
static CallRules SummonRules(std::chrono::milliseconds retry) {
    return {.retry = retry,
            .broken = [] { AppManager::I().OpenGlobalFlowUI("뽑기에 실패하였습니다. 다시 시도해주세요.", 0.5f); }};
}

// The heroes that the player doesn't own yet. This must run before the draws are merged.
static std::vector<int> NewHeroes(const Records<RewardInfo>& draws) {
    // Ownership is checked against the user data and not against this list, so a new hero drawn
    // twice appears twice. Empty entries and draws that aren't heroes are skipped.
    std::vector<int> heroes;
    for (auto& draw : draws) {
        if (!draw || draw->main_type != int(eRewardMainType::player)) continue;
        if (!FindHeld<PlayerInfo>(User(), draw->sub_type)) heroes.push_back(draw->sub_type);
    }
    return heroes;
}

// Tickets cost one per draw, so 10 draws with 9 tickets left can't be paid. Otherwise the summon
// table gives the price, and a summon without a price there can't be repeated.
static bool CanPay(eSummonType type, int count, bool ticket) {
    auto cost = ticket ? ResourceInfo{tc_summon::Ticket(type), count} : tc_summon::Cost(type, count);
    return cost && ResourceInfoExtension::GetAmount(cost->sub_type) >= cost->GetValue();
}

Sent<BuySummonRes> SendBuySummon(eSummonType type, int rateUpTid, int summonCount, bool ticket, bool ads) {
    Call<BuySummonReq, BuySummonRes> call(
        {.type = type, .rate_up_tid = rateUpTid, .summonCount = summonCount, .use_ticket = ticket, .use_ads = ads},
        SummonRules(600ms));
    call.success = [=](auto& res) {
        auto heroes = NewHeroes(res.summon_result);
        Merge(res.resourceInfos, res.rewardResult, res.adInfo, res.questUpdateInfo, res.newBV,
              res.rateUpSummonEventRewardInfo, res.summonInfos);
        // Computed after the merge, so it counts what is left once this summon has been paid. A
        // summon for ads never offers a repeat.
        int repeatCount = !ads && CanPay(type, summonCount, ticket) ? summonCount : 0;
        NetLinks::ShowSummonResult({type, rateUpTid, res.summon_result, res.fx_result, repeatCount, ticket, heroes});
        if (ads) AppManager::I().SendAppsFlyerSummonAdsEvent(type);
    };
    return call.Send();
}

Sent<TutorialBuySummonRes> SendTutorialBuySummon(eSummonType type) {
    // Any type but ruzaz is treated as a hero summon, both in the request and on the result
    // screen, so the two always agree.
    bool isButler = type == eSummonType::ruzaz;
    Call<TutorialBuySummonReq, TutorialBuySummonRes> call(
        {.type = isButler ? eTutorialType::summon_ruzaz : eTutorialType::summon_player}, SummonRules(300ms));
    call.success = [=](auto& res) {
        auto heroes = NewHeroes(res.summon_result);
        Merge(res.resourceInfos, res.rewardResult, res.questUpdateInfo, res.summonInfos);
        // The fields left out keep their defaults; repeatCount stays 0, so the gift offers no
        // repeat.
        NetLinks::ShowSummonResult(
            {.type = isButler ? type : eSummonType::player, .draws = res.summon_result, .firstPlayer = heroes});
    };
    return call.Send();
}

Sent<RewardSummonRes> SendRewardSummon(eSummonType type) {
    return SendForReward<RewardSummonRes>(RewardSummonReq{.type = type}, [](auto& res) { Merge(res.summonInfos); },
                                          {.retry = 600ms});
}

Sent<RewardRateUpSummonRes> SendRewardRateUpSummon(int tid) {
    return SendForReward<RewardRateUpSummonRes>(
        RewardRateUpSummonReq{.tid = tid}, [](auto& res) { Merge(res.rateUpSummonEventRewardInfo); }, {.retry = 600ms});
}

Sent<ChangePlayerCardRes> SendChangePlayerCard() {
    return SendForReward<ChangePlayerCardRes>(ChangePlayerCardReq(), [](auto& res) { Merge(res.playerInfos); },
                                              {.retry = 600ms});
}

}  // namespace Network

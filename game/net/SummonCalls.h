// Summons, and the rewards that summoning earns on the side.
#pragma once

#include "game/net/Sent.h"
#include "game/records/calls/SummonCalls.h"

// What a summon brought, as its screen reveals it.
struct SummonResult {
    eSummonType type{};
    int rateUpTid = 0;
    Records<RewardInfo> draws;
    bool fx = false;      // the draws include something rare
    int repeatCount = 0;  // the same number of draws, if the player can pay for them again; else 0
    bool ticket = false;
    std::vector<int> firstPlayer;  // the draws of heroes that the player didn't have before
};

namespace Network {

// With `ads`, `ticket` means that the ad was skipped. Without, it means paying with summon tickets.
Sent<BuySummonRes> SendBuySummon(eSummonType type, int rateUpTid, int summonCount, bool ticket, bool ads);
// The tutorial's gift: a butler for `ruzaz`, a hero for any other kind.
Sent<TutorialBuySummonRes> SendTutorialBuySummon(eSummonType type);
// Claims the reward of the next summon level that has been reached.
Sent<RewardSummonRes> SendRewardSummon(eSummonType type);
// Claims all that the points of a rate-up event have earned.
Sent<RewardRateUpSummonRes> SendRewardRateUpSummon(int tid);
// Exchanges the spare cards of heroes that are at their last limit break.
Sent<ChangePlayerCardRes> SendChangePlayerCard();

}  // namespace Network

// The calls around fights against monsters. The client plays a fight and reports how it ended; the server pays for it.
#pragma once

#include "game/net/Sent.h"
#include "game/records/calls/StageCalls.h"

namespace Network {

// ---- The basic stage ----

// Enters a stage, retrying until the server agrees. After a refusal it asks for the player's current stage instead. The
// reply's `stage` is the one to play. One that the player has chosen in the list takes the place of where the fight would
// have led him meanwhile.
Sent<BasicStageEnterRes> SendEnterBasicStage(int stage, bool isChosen = false);
// Reports the end of a stage. It was a first clear if the reply's `clear_stage` is above 0. After a failure the caller
// enters the current stage again.
Sent<BasicStageRewardRes> SendRewardBasicStage(int tid, bool clear);
// Claims the daily stage reward: free once a day, and after that for ads.
Sent<BasicStageDailyRankRewardRes> SendBasicStageDailyRankReward(bool use_ads, bool use_ticket);

// Ends the content mode that is running, as soon as the server lets the player back in.
void ReturnToBasicStage();

// ---- Content modes ----

Sent<EnterContentRes> SendEnterContent(eContentType type);
// Reports a run. `curScore` is its level, or its damage in a damage race. A success shows the result, and a lost reply
// returns to the basic stage. After a refusal the caller must return there.
Sent<RewardContentRes> SendRewardContent(eContentType type, bool clear, int curLevel, const BigInteger& curScore,
                                         int bestLevel, const BigInteger& bestScore);
// Fetches the records of all modes until that works, then returns to the basic stage.
Sent<RefreshContentInfosRes> SendRefreshContentInfos();
// Takes the rewards of the best level without a fight.
Sent<SweepContentRes> SendSweepContent(eContentType type, int count, bool use_ads, bool use_ticket);
Sent<WeeklyRewardGameCenterRes> SendWeeklyRewardGameCenter();
// Reports that a content (eLimitContentsType) has been introduced, so that it isn't introduced again.
Sent<OpenContentRes> SendOpenContent(int id);

// ---- Promotion ----

// Reports a promotion fight. Its outcomes are handled as in SendRewardContent.
Sent<ClearPromotionRes> SendClearPromotion(int tier);
// Finds out whether a promotion whose reply was lost has counted: if so shows it, else returns to the basic stage.
Sent<RefreshPromotionInfoRes> SendRefreshPromotionInfo();

}  // namespace Network

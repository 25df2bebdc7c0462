// The calls around fights against monsters. The client plays a fight and reports how it ended; the server pays for it.
#pragma once

#include "game/net/Sent.h"
#include "game/userdata/records/StageCalls.h"

namespace Network {

// ---- The basic stage ----

// Asks until the server agrees; after a refusal, for the stage that the player is on. The reply's `stage` is the one to
// play.
Sent<BasicStageEnterRes> SendEnterBasicStage(int stage);
// It was a first clear if the reply's `clear_stage` is above 0. After a failure the asker enters the current stage again.
Sent<BasicStageRewardRes> SendRewardBasicStage(int tid, bool clear);
// Once a day for nothing, and after that for advertisements.
Sent<BasicStageDailyRankRewardRes> SendBasicStageDailyRankReward(bool use_ads, bool use_ticket);

// Ends the content mode that is running, as soon as the server lets the player back in.
void ReturnToBasicStage();

// ---- Content modes ----

Sent<EnterContentRes> SendEnterContent(eContentType type);
// Reports a run; `curScore` is its level, or its damage in a race. A success shows the result, and without a reply the
// way back is found here. After a refusal that is up to the asker.
Sent<RewardContentRes> SendRewardContent(eContentType type, bool clear, int curLevel, const BigInteger& curScore,
                                         int bestLevel, const BigInteger& bestScore);
// Fetches the records of all modes until that works, then returns to the basic stage.
Sent<RefreshContentInfosRes> SendRefreshContentInfos();
// Takes the rewards of the best level without a fight.
Sent<SweepContentRes> SendSweepContent(eContentType type, int count, bool use_ads, bool use_ticket);
Sent<WeeklyRewardGameCenterRes> SendWeeklyRewardGameCenter();
// A content (eLimitContentsType) has presented itself and needn't again.
Sent<OpenContentRes> SendOpenContent(int id);

// ---- Promotion ----

// Ends like SendRewardContent.
Sent<ClearPromotionRes> SendClearPromotion(int tier);
// Finds out whether a promotion whose reply was lost has counted: if so shows it, else returns to the basic stage.
Sent<RefreshPromotionInfoRes> SendRefreshPromotionInfo();

}  // namespace Network

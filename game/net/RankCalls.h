// The rankings of players: the standing ones, the two events, and the season with its boss. Lists may be asked for in
// quick succession, and each caller gets its own reply.
#pragma once

#include "game/net/Sent.h"
#include "game/records/calls/RankCalls.h"

namespace Network {

// ---- Stage, level and power ----

Sent<RankListRes> SendRankListInfo(eRankType type, int offset, int num);
Sent<GetTargetUserRankInfoRes> SendGetTargetUserRankInfo(eRankType type, int64_t user_uid);
// The ranks that a profile shows.
Sent<UserRankInfoRes> SendUserRankRankInfo(int64_t uid);

// ---- The events ----

Sent<GetMyNewbieRankInfoRes> SendGetMyNewbieRankInfo();
Sent<NewbieRankRewardRes> SendNewbieRankReward();
Sent<GetMySpecialRankInfoRes> SendGetMySpecialRankInfo();
Sent<SpecialRankRewardRes> SendSpecialRankReward();

// ---- The season ----

Sent<GetMySeasonRankInfoRes> SendGetMySeasonRankInfo(bool background = false);
Sent<GetMySeasonRankScoreInGroupRes> SendGetMySeasonRankScoreInGroup();
Sent<GetSeasonRankInfoByTierRes> SendGetSeasonRankInfoByTier(eSeasonRankTier tier);
// Claims the ticket for an advertisement.
Sent<AdSeasonRankStageRes> SendAdSeasonRankStage();
Sent<EnterSeasonRankStageRes> SendEnterSeasonRankStage(bool use_ads, bool use_ticket);
// Reports a season fight and opens the result popup, even if the server already has this run. After a refusal the
// caller must return to the basic stage. After a lost reply the caller sends it again, and the player sees no error.
Sent<LeaveSeasonRankStageRes> SendLeaveSeasonRankStage(const BigInteger& curScore, const BigInteger& bestScore);
Sent<SeasonRankPlayRewardRes> SendSeasonRankPlayReward();

}  // namespace Network

// The rankings of players: the standing ones, the two events, and the season with its boss. Lists may be asked for in quick
// succession, and each asker gets its own.
#pragma once

#include "game/net/Sent.h"
#include "game/userdata/records/RankCalls.h"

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

Sent<GetMySeasonRankInfoRes> SendGetMySeasonRankInfo();
Sent<GetMySeasonRankScoreInGroupRes> SendGetMySeasonRankScoreInGroup();
Sent<GetSeasonRankInfoByTierRes> SendGetSeasonRankInfoByTier(eSeasonRankTier tier);
// Claims the ticket for an advertisement.
Sent<AdSeasonRankStageRes> SendAdSeasonRankStage();
Sent<EnterSeasonRankStageRes> SendEnterSeasonRankStage(bool use_ads, bool use_ticket);
// Opens the result's popup, also when the server has this run already. After a refusal the asker leads back to the basic
// stage; without a reply it sends again, and the player isn't told.
Sent<LeaveSeasonRankStageRes> SendLeaveSeasonRankStage(const BigInteger& curScore, const BigInteger& bestScore);
Sent<SeasonRankPlayRewardRes> SendSeasonRankPlayReward();

}  // namespace Network

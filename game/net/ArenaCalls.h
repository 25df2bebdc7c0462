// The arena: its standings, a fight from its entry to its outcome, its rewards, and the war cry.
#pragma once

#include "game/net/Sent.h"
#include "game/records/UserInfoClient.h"
#include "game/records/calls/RankCalls.h"

namespace Network {

Sent<GetPvpInfoRes> SendGetPvpInfo();
Sent<RefreshPvpInfoRes> SendRefreshPvpInfo();
// Fetches the top hundred, or the ranks around the player.
Sent<GetPvpRankInfoRes> SendGetPvpRankInfo(bool isTop100);
// Stores the arena's introduction step: 1 once it was announced, 2 once its story was shown.
Sent<OpenPvpRes> SendOpenPvp(int open_step);

// Enters a fight and passes the opponent to NetLinks::OpponentFound. A fight that is still open is resumed or, if it is
// too late for that, lost; the player is told so, and the call fails with `already_pvp_playing`.
Sent<EnterPvpRes<UserInfoClient>> SendEnterPvp(bool use_dia, int preset);
Sent<LeavePvpRes> SendLeavePvp(int64_t target_uid, bool win);
// Asks how the last fight ended, until there is an answer.
Sent<RefreshLeavePvpRes> SendRefreshLeavePvp();

struct PvpStanding {
    int64_t rank = 0, score = 0;
};
// Reports a fight's outcome, retrying until the server has it. Returns the player's new rank and score, or no value if
// the server refuses.
Task<std::optional<PvpStanding>> ReportPvp(int64_t target_uid, bool win);

// Claims all tiers up to this one.
Sent<RewardPvpTierRes> SendRewardPvpTier(int tier);
Sent<RewardPvpRankRes> SendRewardPvpRank();
Sent<WarCryLevelUpRes> SendWarCryLevelUp();

}  // namespace Network

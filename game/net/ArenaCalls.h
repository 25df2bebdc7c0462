// The arena: its standings, a fight from its entry to its outcome, its rewards, and the war cry.
#pragma once

#include "game/net/Sent.h"
#include "game/userdata/client/UserInfoClient.h"
#include "game/userdata/records/RankCalls.h"

namespace Network {

Sent<GetPvpInfoRes> SendGetPvpInfo();
Sent<RefreshPvpInfoRes> SendRefreshPvpInfo();
// The best hundred, or those around the player.
Sent<GetPvpRankInfoRes> SendGetPvpRankInfo(bool isTop100);
// 1 once the arena was announced, 2 once its story was told.
Sent<OpenPvpRes> SendOpenPvp(int open_step);

// The opponent goes to NetLinks::OpponentFound. A fight that is still open is taken up again or, when that is too late,
// settled; the entry then fails with `already_pvp_playing`.
Sent<EnterPvpRes<UserInfoClient>> SendEnterPvp(bool use_dia, int preset);
Sent<LeavePvpRes> SendLeavePvp(int64_t target_uid, bool win);
// Asks how the last fight ended, until there is an answer.
Sent<RefreshLeavePvpRes> SendRefreshLeavePvp();

struct PvpStanding {
    int64_t rank = 0, score = 0;
};
// Both together: sees to it that the outcome arrives, and gives where the player stands after it. Nothing when the
// server refuses.
Task<std::optional<PvpStanding>> ReportPvp(int64_t target_uid, bool win);

// Claims all tiers up to this one.
Sent<RewardPvpTierRes> SendRewardPvpTier(int tier);
Sent<RewardPvpRankRes> SendRewardPvpRank();
Sent<WarCryLevelUpRes> SendWarCryLevelUp();

}  // namespace Network

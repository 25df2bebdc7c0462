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
// However the report ends, `onStanding` gets the player's rank and score in the end; zeros if the server won't tell.
Sent<LeavePvpRes> SendLeavePvp(int64_t target_uid, bool win, Callback<int64_t, int64_t> onStanding = {});
// Asks how the last fight ended, until there is an answer.
Sent<RefreshLeavePvpRes> SendRefreshLeavePvp();

// Claims all tiers up to this one.
Sent<RewardPvpTierRes> SendRewardPvpTier(int tier);
Sent<RewardPvpRankRes> SendRewardPvpRank();
Sent<WarCryLevelUpRes> SendWarCryLevelUp();

}  // namespace Network

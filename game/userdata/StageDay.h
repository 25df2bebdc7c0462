// What a new day does to the rewards of the stages. The daily refresh doesn't carry these fields, so the server and a
// client that stays on over midnight both follow this one rule.
#pragma once

#include "game/userdata/Held.h"

void RenewStageRewards(auto& user, bool isNewWeek) {
    auto& progress = user.userStageInfo;
    progress.daily_stage_reward_flag = false;
    if (!isNewWeek) return;
    auto gameCenter = FindHeld<ContentInfo>(user, eContentType::GameCenterStage);
    progress.weekly_gamecenter_stage = gameCenter ? gameCenter->level : 0;
    progress.weekly_gamecenter_reward_flag = false;
}

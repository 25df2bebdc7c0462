#include "game/net/RewardsAtEnd.h"

#include "game/core/app/AppManager.h"
#include "game/net/NetLinks.h"
#include "game/userdata/queries/Reward.h"

RewardsAtEnd::~RewardsAtEnd() {
    // When the game ends, no screen can open any more.
    if (AppManager::Exists()) mShow();
}

void RewardsAtEnd::Show(const Shared<RewardResult>& rewards) {
    // A square of the board may have no prize.
    if (rewards && !Reward::Gained(*rewards).empty()) NetLinks::ShowRewardResult(rewards);
}

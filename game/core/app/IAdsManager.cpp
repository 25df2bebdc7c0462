#include "game/core/app/IAdsManager.h"

#include "engine/device/Log.h"
#include "game/core/util/Extensions.h"

Task<> IAdsManager::Init() {
    co_await NextFrame();
}

void IAdsManager::RewardAd(eAdRewardType type, int tid) {
    Log::Warning("no advertisement network pays for reward {} {}", ToInt(type), tid);
}

// What the calls that upgrade or equip something have in common.
#pragma once

#include "game/core/assets/SoundManager.h"
#include "game/net/NetLinks.h"
#include "game/net/ServerCall.h"
#include "game/userdata/Held.h"
#include "game/userdata/Merge.h"
#include "game/userdata/client/UserDataManager.h"

namespace Network {

// The rules of most of these calls.
inline const CallRules growth{.skip_error_popup = true, .retry = 600ms};

inline void Play(SOUND sound) {
    SoundManager::I().PlayUIOneShot(sound);
}

}  // namespace Network

// A helper for the upgrade calls, which all consist of a request and a success handler.
#pragma once

#include "game/core/assets/SoundManager.h"
#include "game/net/NetLinks.h"
#include "game/net/ServerCall.h"
#include "game/userdata/Held.h"
#include "game/userdata/Merge.h"
#include "game/userdata/client/UserDataManager.h"

namespace Network::growth {

// The options in which these calls differ; see CallRules.
struct Rules {
    bool skip_error_popup = true;
    std::chrono::milliseconds retry = 600ms;
};

template <class Res, class Req>
Sent<Res> Send(Req request, auto success, Rules rules = {}) {
    Call<Req, Res> call(std::move(request));
    call.skip_error_popup = rules.skip_error_popup;
    call.retry = rules.retry;
    call.success = std::move(success);
    return call.Send();
}

inline void Play(SOUND sound) {
    SoundManager::I().PlayUIOneShot(sound);
}

}  // namespace Network::growth

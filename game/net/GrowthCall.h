// The calls by which something grows are all of one shape: a request, and what a success does.
#pragma once

#include "game/core/assets/SoundManager.h"
#include "game/net/NetLinks.h"
#include "game/net/ServerCall.h"
#include "game/userdata/Held.h"
#include "game/userdata/Merge.h"
#include "game/userdata/client/UserDataManager.h"

namespace Network::growth {

// Where they differ; see CallRules.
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

inline UserInfoClient& User() {
    return *UserDataManager::I().userInfo;
}

inline void Play(SOUND sound) {
    SoundManager::I().PlayUIOneShot(sound);
}

}  // namespace Network::growth

/*
 * Cancels the open calls when the connection is given up, and tells whether a reward is still
 * awaited.
 */
#include "game/net/Session.h"

#include <algorithm>

#include "game/core/app/AppLinks.h"
#include "game/core/ui/LoadingUIChecker.h"

void Session::Init() {
    AppLinks::Disconnect.Add(this, [this] {
        isDisconnect = true;
        Renew();
    });
    AppLinks::IsRewardAwaited.Add(this, [this] {
        // Finished calls stay in `asked` until the next guarded call is sent, so each must be
        // checked.
        return std::ranges::any_of(asked, [](auto& call) { return call.isForReward && !call.sent.IsOver(); });
    });
}

void Session::Renew() {
    calls.End();
    replies.Clear();
    catchUp.Reset();
    LoadingUIChecker::ActiveLoadingGlobalUIEvent(false);
}

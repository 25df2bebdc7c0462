#include "game/net/Session.h"

#include "game/core/app/AppLinks.h"
#include "game/core/ui/LoadingUIChecker.h"

void Session::Init() {
    AppLinks::Disconnect.Add(this, [this] {
        isDisconnect = true;
        Renew();
    });
}

void Session::Renew() {
    calls.End();
    replies.Clear();
    catchUp.Reset();
    LoadingUIChecker::ActiveLoadingGlobalUIEvent(false);
}

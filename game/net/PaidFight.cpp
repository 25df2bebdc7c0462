#include "game/net/PaidFight.h"

#include "game/core/app/GlobalEvent.h"
#include "game/net/Session.h"

static Task<> EnterWhenFree(eContentType type, int tid) {
    while (IsBattlefieldBusy()) co_await NextFrame();
    GlobalEvent::ChangeContent(type, tid, true, true);
}

void StartPaidFight(eContentType type, int tid) {
    // Not among the session's calls, which a new sign-in ends.
    Session::I().life.Run(EnterWhenFree(type, tid));
}

#include "game/net/PaidFight.h"

#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/net/ServerCall.h"
#include "game/net/Session.h"

void StartPaidFight(eContentType type, int tid, std::function<bool()> prepare) {
    auto begin = [=] {
        if (!prepare || prepare()) GlobalEvent::ChangeContent(type, tid, true, true);
    };
    AppManager::I().line.Add("a paid fight", begin, ScreenLine::Kind::Fight);
}

static int latestEntry = 0;
// The session in which an entry was lost, until the client has caught up.
static Life lostIn;

static Task<> Recover(Network::SentCall entry, std::function<bool()> isCharged, std::function<void()> begin) {
    int number = ++latestEntry;
    while (!entry.IsOver()) co_await NextFrame();
    if (entry.GetOutcome() != Network::Outcome::NoReply) co_return;
    lostIn = Session::I().calls.GetLife();
    while (Session::I().catchUp.IsBehind()) co_await NextFrame();
    lostIn = {};
    if (number == latestEntry && isCharged()) begin();
}

void RecoverLostEntry(const Network::SentCall& entry, std::function<bool()> isCharged, std::function<void()> begin) {
    // A call that is over at once was dropped as a double tap.
    if (!entry.IsOver()) Session::I().calls.Run(Recover(entry, std::move(isCharged), std::move(begin)));
}

bool MustWaitForLostEntry() {
    if (!lostIn.Goes()) return false;
    Network::TellOfNoReply();
    return true;
}

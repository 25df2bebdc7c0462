/*
 * Queues announcements and shows them singly: a call of Process either waits, closes the banner or
 * opens the next one.
 */
#include "game/ui/social/chat/AlarmChatManager.h"

#include "engine/time/Clock.h"
#include "game/core/app/AppManager.h"
#include "game/ui/social/chat/AlarmPopup.h"
#include "game/userdata/client/UserDataManager.h"

static constexpr size_t maxWaiting = 10;
static constexpr double shownSeconds = 4.5;

void AlarmChatManager::AddAlram(int64_t sender_uid, std::string text) {
    if (mWaiting.size() >= maxWaiting || UserDataManager::I().IsChatBlockUser(sender_uid)) return;
    mWaiting.push_back({sender_uid, std::move(text)});
}

void AlarmChatManager::Process() {
    double now = Clock::I().RealNow();
    // Set while a banner is up. Closing it ends the call, so the next one opens in a later frame.
    if (mShownSince) {
        if (now - *mShownSince <= shownSeconds) return;
        mShownSince.reset();
        return AppManager::I().CloseUI(AlarmPopup::path);
    }
    if (mWaiting.empty()) return;
    AlarmInfo alarm = std::move(mWaiting.front());
    mWaiting.pop_front();
    // The player may have blocked the sender after the announcement arrived.
    if (UserDataManager::I().IsChatBlockUser(alarm.sender_uid)) return;
    if (auto* popup = AppManager::I().OpenUI<AlarmPopup>(AlarmPopup::path)) popup->SetInfo(alarm.msg);
    // Also set if the popup didn't open, so the following announcement still waits its 4.5
    // seconds.
    mShownSince = now;
}

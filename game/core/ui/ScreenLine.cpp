#include "game/core/ui/ScreenLine.h"

#include "engine/time/Clock.h"
#include "engine/ui/Input.h"
#include "engine/ui/Transition.h"
#include "game/core/app/AppLinks.h"
#include "game/core/app/AppManager.h"
#include "game/core/ui/UIManager.h"

// Nobody reads and decides faster, in seconds.
static constexpr double moment = 0.35;

static int64_t PlayerUid() {
    auto user = AppLinks::SignedInUser();
    return user ? user->uid : 0;
}

void ScreenLine::Add(std::string name, Open open, Kind kind) {
    Entry entry{std::move(name), std::move(open), kind, askedAt, PlayerUid()};
    bool isAskedFor = kind == Kind::Result || kind == Kind::Fight;
    auto same = std::ranges::find(mWaiting, entry.name, &Entry::name);
    if (same != mWaiting.end() && !isAskedFor) {
        *same = std::move(entry);
    } else {
        mWaiting.insert(kind == Kind::Next ? mWaiting.begin() : mWaiting.end(), std::move(entry));
    }
    // Who has tapped for it shouldn't wait for the next frame.
    if (isAskedFor) Advance();
}

bool ScreenLine::IsDue(const Entry& entry) const {
    auto& app = AppManager::I();
    if (!app.mUIManager() || AppLinks::IsBattlefieldBusy()) return false;
    if (entry.kind == Kind::Result) return !CoversUnread(entry);
    // The message box can't be taken back. It may hold a question by now.
    if (entry.kind == Kind::Fight)
        return std::ranges::all_of(mShown,
                                   [](auto& shown) { return shown.IsRead() || !shown.screen->ResPath.empty(); });
    // The reward would open over the screen in a moment.
    if (AppLinks::IsRewardAwaited()) return false;
    bool isOfferShown = AppLinks::IsTimePackageShown() || AppLinks::IsTimePackageAnnounced();
    // Results come first, because they would open over the others.
    bool isResultNext = std::ranges::count(mWaiting, Kind::Result, &Entry::kind);
    // The finger may steer a hero, or be about to press a button.
    bool isIdle = app.GetActiveUICount() == 0 && !Input::I().IsHeld();
    return isIdle && !isOfferShown && !isResultNext;
}

// Whether another result is shown that the player hadn't seen when he asked for this one, or still fades out.
bool ScreenLine::CoversUnread(const Entry& result) const {
    return std::ranges::any_of(mShown, [&](auto& shown) {
        if (shown.kind != Kind::Result || !shown.screen) return false;
        return shown.IsRead() ? Transition::Leaving(shown.screen->Host()) != nullptr : result.askedAt < shown.number;
    });
}

void ScreenLine::Advance() {
    if (mWaiting.empty() || Clock::I().RealNow() < mPausedUntil) return;
    std::erase_if(mWaiting, [uid = PlayerUid()](auto& entry) { return entry.uid != uid; });
    auto due = std::ranges::find_if(mWaiting, [this](auto& entry) { return IsDue(entry); });
    if (due == mWaiting.end()) return;
    Entry entry = std::move(*due);
    mWaiting.erase(due);
    Show(std::move(entry));
}

void ScreenLine::Show(Entry entry) {
    std::erase_if(mShown, [](auto& shown) { return shown.IsRead(); });
    auto& screens = *AppManager::I().mUIManager();
    Ref<UIBase> before = screens.GetLastOpenedUI();
    entry.number = ++mOpened;
    entry.open();
    entry.screen = screens.GetLastOpenedUI();
    if (!entry.screen || entry.kind == Kind::Fight) return;
    auto same = std::ranges::find(mShown, entry.screen, &Entry::screen);
    if (same != mShown.end()) {
        *same = std::move(entry);
    } else if (entry.screen != before) {
        mShown.push_back(std::move(entry));
    }
}

void ScreenLine::Pause() {
    mPausedUntil = Clock::I().RealNow() + moment;
}

void ScreenLine::Interrupt() {
    std::erase_if(mShown, [](auto& entry) { return entry.kind == Kind::Next; });
    TakeBack();
}

void ScreenLine::TakeBack(bool all) {
    std::erase_if(mShown, [](auto& entry) { return entry.IsRead() || entry.screen->ResPath.empty(); });
    auto staying = std::ranges::stable_partition(
        mShown, [all](auto& entry) { return all || entry.screen->isPossibleBackBtnEvent; });
    for (auto entry = mShown.begin(); entry != staying.begin(); ++entry) entry->screen->SetActive(false);
    mWaiting.insert(mWaiting.begin(), mShown.begin(), staying.begin());
    mShown.erase(mShown.begin(), staying.begin());
}

#include "game/core/ui/ScreenLine.h"

#include "engine/ui/Transition.h"
#include "game/core/app/AppLinks.h"
#include "game/core/app/AppManager.h"
#include "game/core/ui/UIBase.h"

static int64_t PlayerUid() {
    auto user = AppLinks::SignedInUser();
    return user ? user->uid : 0;
}

static UIBase* Shown(const std::string& path) {
    auto* screen = AppManager::I().GetOpenUI(path);
    return screen && screen->IsActive() ? screen : nullptr;
}

void ScreenLine::Add(std::string path, Open open, Kind kind) {
    Entry entry{std::move(path), std::move(open), kind, askedAt, PlayerUid()};
    auto same = std::ranges::find(mWaiting, entry.path, &Entry::path);
    if (same != mWaiting.end() && kind != Kind::Result) {
        *same = std::move(entry);
    } else {
        mWaiting.insert(kind == Kind::Next ? mWaiting.begin() : mWaiting.end(), std::move(entry));
    }
    // Who has tapped for a result shouldn't wait for the next frame.
    if (kind == Kind::Result) Advance();
}

bool ScreenLine::IsDue(const Entry& entry) const {
    auto& app = AppManager::I();
    if (!app.mUIManager() || AppLinks::IsBattlefieldBusy()) return false;
    if (entry.kind == Kind::Result) return !CoversUnread(entry);
    bool isOfferShown = AppLinks::IsTimePackageShown() || AppLinks::IsTimePackageAnnounced();
    return app.GetActiveUICount() == 0 && !isOfferShown;
}

// Whether the screen still shows another result, or fades out with it.
bool ScreenLine::CoversUnread(const Entry& entry) const {
    auto* kept = AppManager::I().GetOpenUI(entry.path);
    if (kept && !kept->IsActive() && Transition::Leaving(kept->Host())) return true;
    auto shown = std::ranges::find(mShown, entry.path, &Entry::path);
    return shown != mShown.end() && entry.askedAt < shown->number;
}

void ScreenLine::ForgetClosed() {
    std::erase_if(mShown, [](auto& entry) { return !Shown(entry.path); });
}

void ScreenLine::Advance() {
    if (mWaiting.empty()) return;
    std::erase_if(mWaiting, [uid = PlayerUid()](auto& entry) { return entry.uid != uid; });
    ForgetClosed();
    // Results come first, because they would open over the others.
    auto due = std::ranges::find(mWaiting, Kind::Result, &Entry::kind);
    if (due == mWaiting.end() || !IsDue(*due))
        due = std::ranges::find_if(mWaiting, [this](auto& entry) { return IsDue(entry); });
    if (due == mWaiting.end()) return;
    Entry entry = std::move(*due);
    mWaiting.erase(due);
    std::erase_if(mShown, [&](auto& shown) { return shown.path == entry.path; });
    entry.number = ++mOpened;
    mShown.push_back(entry);
    entry.open();
}

void ScreenLine::TakeBack() {
    ForgetClosed();
    for (auto& entry : mShown) Shown(entry.path)->SetActive(false);
    mWaiting.insert(mWaiting.begin(), mShown.begin(), mShown.end());
    mShown.clear();
}

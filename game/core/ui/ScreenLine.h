// Screens that open by themselves wait here for their moment, so that they neither cover a fight nor what the player is
// reading. Each stays in line until the player has closed it: what a fight interrupts opens again afterwards.
//
//     AppManager::I().OpenLater(path, [] { AppManager::I().OpenUI(path); });
//
// The line outlives scenes and further sign-ins of the same player.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/core/ui/UIBase.h"

class ScreenLine {
public:
    using Open = std::function<void()>;

    // See AppManager::OpenLater, OpenNext and OpenResult. A fight interrupts all but a message.
    enum class Kind { Later, Next, Result, Fight };
    // Of the screens that no tap has brought, one of each name waits.
    void Add(std::string name, Open open, Kind kind);
    // Opens the screens whose moment has come. Call it every frame.
    void Advance();
    // Hides the screens that were opened from here and not closed yet. They are the next in line.
    // Without `all`, those that the back key may not close stay, such as an automatic summon.
    void TakeBack(bool all = true);
    // Like TakeBack, because a fight begins. It forgets the screen that OpenNext has brought: after each fight, its mode's
    // screen is opened anew.
    void Interrupt();
    // Opens nothing for a moment, because an impatient finger presses the back key twice.
    void Pause();

    // Counts the screens that were opened from here. Who asks for another result while he looks at one has seen that, so
    // each server call notes this number, and gives it back in `askedAt` while its reply is taken.
    int Opened() const { return mOpened; }
    int askedAt = 0;

private:
    struct Entry {
        std::string name;
        Open open;
        Kind kind;
        int askedAt;
        int64_t uid;  // of the player for whom it opens
        // Set when it has been opened.
        int number = 0;
        Ref<UIBase> screen = {};

        bool IsRead() const { return !screen || !screen->IsActive(); }
    };
    bool IsDue(const Entry& entry) const;
    bool CoversUnread(const Entry& result) const;
    void Show(Entry entry);

    std::vector<Entry> mWaiting, mShown;
    int mOpened = 0;
    // In real seconds of the game's clock.
    double mPausedUntil = 0;
};

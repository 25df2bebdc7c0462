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

class ScreenLine {
public:
    using Open = std::function<void()>;

    // See AppManager::OpenLater, OpenNext and OpenResult.
    enum class Kind { Later, Next, Result };
    void Add(std::string path, Open open, Kind kind);
    // Opens the screens whose moment has come. Call it every frame.
    void Advance();
    // Hides the screens that were opened from here and not closed yet. They are the next in line.
    void TakeBack();

    // Counts the screens that were opened from here. Who asks for another result while he looks at one has seen that, so
    // each server call notes this number, and gives it back in `askedAt` while its reply is taken.
    int Opened() const { return mOpened; }
    int askedAt = 0;

private:
    struct Entry {
        std::string path;
        Open open;
        Kind kind;
        int askedAt;
        int64_t uid;     // of the player for whom it opens
        int number = 0;  // set when it has been opened
    };
    bool IsDue(const Entry& entry) const;
    bool CoversUnread(const Entry& entry) const;
    void ForgetClosed();

    std::vector<Entry> mWaiting, mShown;
    int mOpened = 0;
};

// Shows what other players have achieved in a banner over the lobby, one announcement after the other.
#pragma once

#include <deque>

#include "game/records/Messages.h"

class AlarmChatManager {
public:
    // Queues an announcement. It is dropped when ten are waiting; the chat's own list still has it.
    void AddAlram(int64_t sender_uid, std::string text);
    // Opens and closes the banner. Called once a frame.
    void Process();

private:
    struct AlarmInfo {
        int64_t sender_uid;
        std::string msg;
    };
    std::deque<AlarmInfo> mWaiting;
    std::optional<double> mShownSince;
};

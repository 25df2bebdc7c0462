// The lines that the client has received in one channel. Those of blocked players are kept too, so that they come back
// when the block is lifted.
#pragma once

#include "game/records/Messages.h"

class ChatChannel {
public:
    // Adds a line that was just said. The oldest gives way once there are Const::chat_max_count.
    void Add(Shared<ChatInfo> line);
    // Adds a line of the hub's backlog at the place of its date, unless it is there already.
    void AddPast(Shared<ChatInfo> line);
    void Clear() { chatInfos.clear(); }

    // The lines that the player sees, the oldest first.
    Records<ChatInfo> NonBlocked() const;

private:
    void Trim();

    Records<ChatInfo> chatInfos;
};

// How the chat knows who connects, and whether that player may speak.
#pragma once

#include "server/Realm.h"

// The secret that the login puts into the address of the hub. It is a hash of the session's id, so it is valid exactly as
// long as that session, also after a restart, and nobody can make game calls with it.
std::string ChatTicketOf(const Account& account);

// The uid of the player whose running session has this ticket; 0 for any other text.
int64_t OwnerOfChatTicket(Realm& realm, const std::string& ticket);

// Until when a player may not speak, in seconds since 1970.
struct ChatBan {
    static constexpr bool canBeginAnew = true;
    int64_t expireDate = 0;
    RECORD(ChatBan, expireDate)
};

/*
 * Hashes a session id into a chat ticket, and finds a ticket's owner by hashing the accounts'
 * sessions again; 0 means none.
 */
#include "server/chat/ChatTicket.h"

#include "engine/device/Bytes.h"

std::string ChatTicketOf(const Account& account) {
    return ToHex(Sha256("chat " + account.user->session_id));
}

int64_t OwnerOfChatTicket(Realm& realm, const std::string& ticket) {
    for (auto& [uid, account] : realm.accounts.All()) {
        if (ChatTicketOf(account) == ticket) return realm.FindSession(account.user->session_id) ? uid : 0;
    }
    return 0;
}

// Records about accounts: blocks, bans and pending deletions.
#pragma once

#include "game/records/Records.h"
#include "game/util/DateTime.h"

// A player whom this one has blocked in the chat.
struct ChatBlockInfo {
    int64_t uid = 0;
    std::string nick;
    RECORD(ChatBlockInfo, uid, nick)
};

struct BanUserInfo {
    int64_t uid = 0;
    std::string nick;
    DateTime startDate;
    DateTime endDate;
    std::string desc;
    std::string message;
    RECORD(BanUserInfo, uid, nick, startDate, endDate, desc, message)
};

// A deletion takes effect only after a while, so that the player can take it back.
struct DeleteAccountInfo {
    DateTime registDate;
    DateTime endDate;
    RECORD(DeleteAccountInfo, registDate, endDate)
};

struct DeletedAccountResultInfo {
    int64_t uid = 0;
    std::string id;
    std::string nick;
    Shared<DeleteAccountInfo> deleteInfo;
    RECORD(DeletedAccountResultInfo, uid, id, nick, deleteInfo)
};

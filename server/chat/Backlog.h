// The last lines of each chat channel, which a client gets when it joins. They are stored, so they outlive a restart.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "game/records/Messages.h"
#include "server/Realm.h"

// Where a line is heard: by everybody, in one language, or in one clan. Alarms are heard by everybody.
struct ChatGroup {
    eChatType type = eChatType::global;
    int64_t number = 0;  // the eLocale, or the uid of the clan
};

namespace Backlog {

constexpr size_t length = 50;

// Each line is the JSON of a ChatInfo; the oldest comes first.
std::vector<std::string> Of(Realm& realm, ChatGroup group);
// Adds a line of this player, with the name, icon and rank that the server knows. Returns its JSON.
std::string Add(Realm& realm, ChatGroup group, const UserInfo& sender, eLocale locale, eChatType type,
                const std::string& text, int64_t date);
void Clear(Realm& realm, ChatGroup group);

// Lets the neighbours say a few words on a server where nobody has spoken yet.
void AddGreetings(Realm& realm);

}  // namespace Backlog

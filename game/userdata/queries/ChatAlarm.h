// The announcements that tell everybody in the chat what a player has achieved. The client builds them, and the hub
// builds them again to verify what a client has sent.
#pragma once

#include "game/records/Messages.h"

namespace ChatAlarm {

// The announcement in the sender's language. `value` is the key of a row: a tier of promotion, a hero, a butler or a piece
// of gear. Nothing when there is no such row, or when it isn't worth announcing.
std::optional<ChatAlarmInfo> Make(eAlarmType type, int value, const ChatClientInfo& sender);

// The sentence with its arguments filled in, as rich text. Empty when the JSON is no announcement.
std::string TextOf(const std::string& json, bool inOneLine);

// A name that can stand in rich text without opening a tag.
std::string WithoutTags(std::string name);

}  // namespace ChatAlarm

// What others may know of a player.
#pragma once

#include "game/userdata/models/UserInfo.h"

// The player as a profile or an opponent: without the session, by which anybody could play in his name, and without what
// he has bought and is sent.
Shared<UserInfo> PublicCopy(const UserInfo& user);

// Whether a player or a clan may be called so.
bool IsFitName(const std::string& name, size_t longest);

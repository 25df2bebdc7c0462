// What others may know of a player.
#pragma once

#include "game/userdata/models/UserInfo.h"

// The player as a profile or an opponent: without the session, by which anybody could play in his name, and without what
// he has bought and is sent.
Shared<UserInfo> PublicCopy(const UserInfo& user);

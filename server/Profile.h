// What others may know of a player.
#pragma once

#include "game/records/UserInfo.h"

// A copy of the player for a profile or an opponent. It leaves out the session id, with which anybody could play in his
// name, and his purchases, coupons and mail.
Shared<UserInfo> PublicCopy(const UserInfo& user);

// Whether this is an acceptable name for a player or a clan.
bool IsFitName(const std::string& name, size_t longest);

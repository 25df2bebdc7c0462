// The currencies, stones and tickets of the signed-in player: how much there is of each, and how it is shown.
#pragma once

#include "engine/draw/Sprite.h"
#include "engine/observe/Callback.h"
#include "game/userdata/client/UserInfoClient.h"

class Scope;

namespace ResourceInfoExtension {

// What the user has of it now; 0 of one that he never owned.
ResourceInfo GetResourceInfoClientIf(const UserInfoClient& user, eSubTypeResource type);
// The same of the signed-in player; 0 before the login.
BigInteger GetAmount(eSubTypeResource type);
// Tells the signed-in player's amount at once and whenever it changes, also when it is first owned and when another
// player signs in, for as long as the scope lasts.
void FollowAmount(const Scope& owner, eSubTypeResource type, std::function<void(const BigInteger&)> follower);

SpritePtr GetResourceSprite(eSubTypeResource sub_type);
// In the player's language; empty for a resource that no table knows.
std::string GetResourceName(eSubTypeResource subType);

// Whether the player has less than this. If so, the player is told.
bool IsNotEnoughResource(eSubTypeResource sub_type, const BigInteger& value);
// Tells the player that it doesn't suffice, and where to get more.
void ShowWhenNotEnouthResource(eSubTypeResource sub_type);

}  // namespace ResourceInfoExtension

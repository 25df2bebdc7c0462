// The currencies, stones and tickets of the signed-in player: how much there is of each, and how it is shown.
#pragma once

#include "engine/draw/Sprite.h"
#include "engine/observe/Callback.h"
#include "game/records/UserInfoClient.h"

class Scope;

namespace ResourceInfoExtension {

// The user's current amount; 0 for a resource that he never owned.
ResourceInfo GetResourceInfoClientIf(const UserInfoClient& user, eSubTypeResource type);
// The same of the signed-in player; 0 before the login.
BigInteger GetAmount(eSubTypeResource type);
// Calls back with the signed-in player's amount now and after every change, for as long as the scope lasts. This
// includes when the resource is first obtained and when another player signs in.
void FollowAmount(const Scope& owner, eSubTypeResource type, std::function<void(const BigInteger&)> follower);

SpritePtr GetResourceSprite(eSubTypeResource sub_type);
// In the player's language; empty for a resource that no table knows.
std::string GetResourceName(eSubTypeResource subType);

// Whether the player has less than this. If so, the player is told.
bool IsNotEnoughResource(eSubTypeResource sub_type, const BigInteger& value);
// Tells the player that he has too little of this resource, and where to get more.
void ShowWhenNotEnouthResource(eSubTypeResource sub_type);

}  // namespace ResourceInfoExtension

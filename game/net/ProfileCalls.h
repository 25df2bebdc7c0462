// The name of the player, the profiles of others, and the end of an account.
#pragma once

#include "game/net/Sent.h"
#include "game/records/UserInfoClient.h"
#include "game/records/calls/AccountCalls.h"

namespace Network {

using ProfileReply = SelectTargetUserInfoRes<UserInfoClient>;

// Changes the nickname. The first change is free.
Sent<ChangeNickRes> SendChangeNick(const std::string& change_nick);
Sent<ChangeIntroduceRes> SendChangeIntroduce(const std::string& change_introduce);
// Fetches and opens another player's profile. From a clan's member list, pass the member's record as `info`.
Sent<ProfileReply> SendTargetUserInfo(int64_t target_uid, Shared<ClanMemberInfo> info = nullptr, bool clan = false);
// Asks for the deletion of the account, and signs the player out.
Sent<RegistDeleteAccountRes> SendRegistDeleteAccount();

}  // namespace Network

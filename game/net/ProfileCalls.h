// The name of the player, the profiles of others, and the end of an account.
#pragma once

#include "game/net/Sent.h"
#include "game/userdata/client/UserInfoClient.h"
#include "game/userdata/records/AccountCalls.h"

namespace Network {

using ProfileReply = SelectTargetUserInfoRes<UserInfoClient>;

// The first change is free.
Sent<ChangeNickRes> SendChangeNick(const std::string& change_nick);
Sent<ChangeIntroduceRes> SendChangeIntroduce(const std::string& change_introduce);
// Opens another player's profile; from a list of members with what the clan knows of him.
Sent<ProfileReply> SendTargetUserInfo(int64_t target_uid, Shared<ClanMemberInfo> info = nullptr, bool clan = false);
// Asks for the deletion of the account, and signs the player out.
Sent<RegistDeleteAccountRes> SendRegistDeleteAccount();

}  // namespace Network

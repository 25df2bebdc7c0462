/*
 * Stores what a login brings and tells the rest of the game. The order in SetUserInfo matters: the
 * new player is in place before his stats are built from him, and both are ready when the assigned
 * event reaches its listeners.
 */
#include "game/userdata/client/UserDataManager.h"

#include "game/core/app/AppLinks.h"
#include "game/core/app/GlobalEvent.h"
#include "game/userdata/client/UserState.h"

[[maybe_unused]] static const bool joined = AppLinks::SignedInUser.Answer([] { return UserDataManager::I().userInfo; });

void UserDataManager::SetUserInfo(Shared<UserInfoClient> user) {
    userInfo = std::move(user);
    // The old stats still observe the old player, so they are destroyed first.
    playerAttribute = nullptr;
    // Without a factory the stats stay null.
    if (makePlayerAttribute) playerAttribute = makePlayerAttribute(userInfo);
    GlobalEvent::UserInfoAssignedEvent();
    UserState::MarkChanged();
}

void UserDataManager::SetChatBlockList(const Records<ChatBlockInfo>& chatBlockInfos) {
    // The new list replaces the old one, so an empty list unblocks everybody.
    chatBlockList.clear();
    for (auto& info : chatBlockInfos) chatBlockList[info->uid] = info;
}

void UserDataManager::ResetClanInfo() {
    MyClanUid = 0;
    myClanInfo = nullptr;
    myClanMemberInfo = nullptr;
}

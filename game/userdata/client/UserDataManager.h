// The signed-in player and everything else that a login brings. It only stores data: server replies are merged into it,
// and screens observe the records themselves.
#pragma once

#include "game/core/app/MonoSingleton.h"
#include "game/records/Accounts.h"
#include "game/records/UserInfoClient.h"

class PlayerAttributeController;

class UserDataManager : public MonoSingleton<UserDataManager> {
    COMPONENT(UserDataManager)

public:
    // Installs the player who signed in, recomputes the heroes' stats and notifies listeners, even if it is the same
    // player again.
    void SetUserInfo(Shared<UserInfoClient> user);
    Shared<UserInfoClient> userInfo;  // null before the first login
    Shared<PlayerAttributeController> playerAttribute;
    // Creates a player's stats. The battle code sets it, so that this layer doesn't depend on the battle.
    static inline std::function<Shared<PlayerAttributeController>(const Shared<UserInfoClient>&)> makePlayerAttribute;

    // The account and the chosen server.
    std::string user_id;
    std::string user_server;
    bool IsGlobalServer = false;

    // What the heroes earned while the player was away.
    int idle_acc_second = 0;
    Shared<RewardResult> idleRewardResult;

    Records<MailInfo> userMailInfos;

    // The players blocked in the chat, by uid.
    std::unordered_map<int64_t, Shared<ChatBlockInfo>> chatBlockList;
    void SetChatBlockList(const Records<ChatBlockInfo>& chatBlockInfos);
    bool IsChatBlockUser(int64_t uid) const { return chatBlockList.contains(uid); }

    // The time-limited features that are running on the server.
    Records<AttendanceInfo> attendanceInfos;
    Records<SeasonPassInfo> seasonPassInfos;
    Records<FixedTimeEventInfo> fixedTimeEventInfos;
    Records<RateUpSummonEventInfo> rateupSummonEventInfos;
    DateTime seasonRankEndDate;
    DateTime seasonRankGroupEndDate;

    // The groups in which the player competes; null without one.
    Shared<NewbieChannelInfo> MyNewbieChannelInfo;
    Shared<SPRankChannelInfo> MySPRankChannelInfo;

    // The player's clan; uid 0 is none.
    int64_t MyClanUid = 0;
    Shared<ClanInfo> myClanInfo;
    Shared<ClanMemberInfo> myClanMemberInfo;
    int clanLevel = 0;
    // Clears the data of the clan that the player has left, except its level.
    void ResetClanInfo();
};

// The signed-in player. There is none before the first login, when this must not be called.
inline UserInfoClient& User() {
    return *UserDataManager::I().userInfo;
}

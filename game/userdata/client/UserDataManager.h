// The signed-in player with everything else that a login brings along. It only holds: server replies are merged into it,
// and what screens need to know of that they follow in the records themselves.
#pragma once

#include "game/core/app/MonoSingleton.h"
#include "game/userdata/client/UserInfoClient.h"
#include "game/userdata/models/Accounts.h"

class PlayerAttributeController;

class UserDataManager : public MonoSingleton<UserDataManager> {
    COMPONENT(UserDataManager)

public:
    // Installs the player who signed in, computes the heroes' stats anew and tells everybody, also if it is the same
    // player again.
    void SetUserInfo(Shared<UserInfoClient> user);
    Shared<UserInfoClient> userInfo;  // null before the first login
    Shared<PlayerAttributeController> playerAttribute;
    // Makes the stats of a player. The battle says how; nothing here knows it.
    static inline std::function<Shared<PlayerAttributeController>(const Shared<UserInfoClient>&)> makePlayerAttribute;

    // The account and the chosen server.
    std::string user_id;
    std::string user_server;
    bool IsGlobalServer = false;

    // What the heroes earned while the player was away.
    int idle_acc_second = 0;
    Shared<RewardResult> idleRewardResult;

    Records<MailInfo> userMailInfos;

    // Whom the player doesn't want to read in the chat, by uid.
    std::unordered_map<int64_t, Shared<ChatBlockInfo>> chatBlockList;
    void SetChatBlockList(const Records<ChatBlockInfo>& chatBlockInfos);
    bool IsChatBlockUser(int64_t uid) const { return chatBlockList.contains(uid); }

    // What runs on the server for a time.
    Records<AttendanceInfo> attendanceInfos;
    Records<SeasonPassInfo> seasonPassInfos;
    Records<FixedTimeEventInfo> fixedTimeEventInfos;
    Records<RateUpSummonEventInfo> rateupSummonEventInfos;
    DateTime seasonRankEndDate;
    DateTime seasonRankGroupEndDate;

    // The groups in which the player competes; null without one. The lobby's buttons for them listen.
    void SetMyNewbieChannelInfo(Shared<NewbieChannelInfo> info);
    void SetMySPRankChannelInfo(Shared<SPRankChannelInfo> info);
    Shared<NewbieChannelInfo> MyNewbieChannelInfo;
    Shared<SPRankChannelInfo> MySPRankChannelInfo;
    static inline Event<void()> RefreshNewbieRankingEventCheckerEvent;
    static inline Event<void()> RefreshSpecialRankingEventCheckerEvent;

    // The player's clan; uid 0 is none.
    int64_t MyClanUid = 0;
    Shared<ClanInfo> myClanInfo;
    Shared<ClanMemberInfo> myClanMemberInfo;
    int clanLevel = 0;
    // Forgets the clan that the player left, but for its level.
    void ResetClanInfo();
};

#include "game/net/Login.h"

#include "engine/Engine.h"
#include "engine/device/Settings.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/app/TimeManager.h"
#include "game/net/MessageCalls.h"
#include "game/net/NetLinks.h"
#include "game/net/NetworkMgr.h"
#include "game/net/QuestCalls.h"
#include "game/net/ServerCall.h"
#include "game/net/Session.h"
#include "game/records/calls/AccountCalls.h"
#include "game/userdata/Held.h"
#include "game/userdata/Merge.h"
#include "game/userdata/client/NewMarks.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/UserInfoExtension.h"
#include "game/util/Const.h"
#include "game/util/UtiltyHelper.h"

// Stores the data of the login that isn't part of the user record.
static void InstallAccount(const LoginReply& res) {
    auto& data = UserDataManager::I();
    data.attendanceInfos = res.attendanceInfos;
    data.seasonPassInfos = res.seasonPassInfos;
    data.fixedTimeEventInfos = res.fixedTimeEventInfos;
    data.rateupSummonEventInfos = res.rateupSummonEventInfos;
    data.seasonRankEndDate = res.seasonRankEndDate;
    data.MyNewbieChannelInfo = res.myNewbieChannelInfo;
    data.MySPRankChannelInfo = res.mySPRankChannelInfo;
    data.MyClanUid = res.my_clan_uid;
    data.myClanMemberInfo = res.myClanMemberInfo;
    data.idle_acc_second = res.idle_acc_second;
    data.idleRewardResult = res.idleRewardResult;
    data.SetChatBlockList(res.chatBlockList);
    NetworkMgr::Instance().ChatServerURL = res.chat_server_url;
    Session::I().refreshedAt = DateTime(std::chrono::seconds(res.unix_server_time));
    // The player may have put new things to use on another device.
    NewMarks::ClearUsed();
}

// Fills in the fields that only this client needs.
static void MarkLogin(UserInfoClient& user, const LoginReply& res) {
    user.haveMail = res.haveMail;
    user.now_login_date = UtiltyHelper::ConvertToUnixTimestamp(DateTime::Local(Clock::I().Date()));
    user.today_login = res.today_login;
    user.IsCreate = std::exchange(Session::I().createdId, "") == UserDataManager::I().user_id;
}

// This isn't one of the session's calls, because it ends them all.
static Task<> LoginResProcess(LoginReply res, Callback<> success_callback, Life sender) {
    TimeManager::I().SetTimeManager(res.unix_server_time);
    co_await NextFrame();
    if (!sender.Goes()) co_return;
    auto& session = Session::I();
    session.Renew();
    MarkLogin(*res.user, res);
    UserDataManager::I().SetUserInfo(res.user);
    UserDataManager::I().userMailInfos.clear();
    InstallAccount(res);
    Engine::I().settings->SetString("user_id", UserDataManager::I().user_id);
    session.announcedStep = UserInfoExtension::GetMainQuestStep(*res.user);
    session.isDisconnect = false;
    success_callback();

    AppManager::I().SetCustomerUserId(res.user->nick);
    if (res.today_login) AppManager::I().SendAppsFlyerLoginEvent();
}

bool Network::IsWholeLogin(const LoginReply& res) {
    return res.user && !res.user->session_id.empty() && res.unix_server_time > 0;
}

// Replaces the player's data, except for two kinds of records, which are merged: resources, because screens observe
// them, and quests, because the client may have counted further than the server.
static void AssignPlayer(UserInfoClient& user, UserInfoClient& fresh) {
    Records<ResourceInfo> amounts;
    for (auto& held : user.resourceInfos) {
        if (!FindHeld<ResourceInfo>(fresh, held->sub_type))
            amounts.push_back(std::make_shared<ResourceInfo>(held->sub_type, 0));
    }
    for (auto& entry : fresh.resourceInfos)
        amounts.push_back(std::make_shared<ResourceInfo>(entry->sub_type, entry->GetValue()));
    std::optional quests = std::exchange(fresh.userQuestInfo.questInfos, user.userQuestInfo.questInfos);

    fresh.resourceInfos = user.resourceInfos;
    fresh.total_power = user.total_power;
    static_cast<UserLocalState&>(fresh) = user;
    user = fresh;
    Merge(amounts, quests);
}

void Network::TakeLoginInPlace(LoginReply& res) {
    auto& data = UserDataManager::I();
    auto& user = *data.userInfo;
    bool getsNewbieRanking = res.myNewbieChannelInfo && !data.MyNewbieChannelInfo;
    AssignPlayer(user, *res.user);
    user.haveMail = res.haveMail;
    user.today_login = res.today_login;

    int64_t clanBefore = data.MyClanUid;
    if (clanBefore != res.my_clan_uid) data.ResetClanInfo();
    InstallAccount(res);
    if (clanBefore != res.my_clan_uid) {
        if (clanBefore > 0) GlobalEvent::DisconnectClanChatEvent();
        if (res.my_clan_uid > 0) GlobalEvent::ConnectClanChatEvent();
    }
    // The login reply contains no mails.
    if (!data.userMailInfos.empty()) SendGetMailInfo();
    NetLinks::CaughtUp();
    // If the main quest has advanced, the reply to its claim was lost. The new step may also have arrived with an
    // earlier reply.
    if (int step = UserInfoExtension::GetMainQuestStep(user); step > Session::I().announcedStep) {
        if (getsNewbieRanking) NetLinks::AnnounceNewbieRanking();
        AnnounceClaim(Const::MAIN_QUEST_GROUP_ID, step - 1);
    }
}

void Network::SendLogin(const std::string& loginID, Callback<> success_callback,
                        Callback<const LoginReply*> failed_callback) {
    Call<LoginReq, LoginReply> call;
    call.request.id = loginID;
    call.isWhole = IsWholeLogin;
    call.success = [=](auto& res) {
        auto& session = Session::I();
        session.life.Run(LoginResProcess(std::move(res), success_callback, session.calls.GetLife()));
    };
    call.refused = [=](auto& res) { failed_callback(&res); };
    call.broken = [=] { failed_callback(nullptr); };
    call.Send();
}

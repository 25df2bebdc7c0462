#include "game/net/Login.h"

#include "engine/Engine.h"
#include "engine/device/Settings.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/TimeManager.h"
#include "game/core/util/UtiltyHelper.h"
#include "game/net/NetworkMgr.h"
#include "game/net/ServerCall.h"
#include "game/net/Session.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/records/AccountCalls.h"

// What belongs to the player beside the user record.
static void InstallAccount(const LoginReply& res) {
    auto& data = UserDataManager::I();
    data.userMailInfos.clear();
    data.attendanceInfos = res.attendanceInfos;
    data.seasonPassInfos = res.seasonPassInfos;
    data.fixedTimeEventInfos = res.fixedTimeEventInfos;
    data.rateupSummonEventInfos = res.rateupSummonEventInfos;
    data.seasonRankEndDate = res.seasonRankEndDate;
    data.SetMyNewbieChannelInfo(res.myNewbieChannelInfo);
    data.SetMySPRankChannelInfo(res.mySPRankChannelInfo);
    data.MyClanUid = res.my_clan_uid;
    data.myClanMemberInfo = res.myClanMemberInfo;
    data.idle_acc_second = res.idle_acc_second;
    data.idleRewardResult = res.idleRewardResult;
    data.SetChatBlockList(res.chatBlockList);
}

// What only this client knows of the player.
static void MarkLogin(UserInfoClient& user, const LoginReply& res) {
    user.haveMail = res.haveMail;
    user.now_login_date = UtiltyHelper::ConvertToUnixTimestamp(DateTime::Local(Clock::I().Date()));
    user.today_login = res.today_login;
    user.IsCreate = std::exchange(Session::I().createdId, "") == UserDataManager::I().user_id;
}

static Task<> LoginResProcess(LoginReply res, Callback<> success_callback) {
    TimeManager::I().SetTimeManager(res.unix_server_time);
    co_await NextFrame();
    auto& session = Session::I();
    session.Renew();
    MarkLogin(*res.user, res);
    UserDataManager::I().SetUserInfo(res.user);
    InstallAccount(res);
    NetworkMgr::Instance().ChatServerURL = res.chat_server_url;
    Engine::I().settings->SetString("user_id", UserDataManager::I().user_id);
    session.isDisconnect = false;
    success_callback();

    AppManager::I().SetCustomerUserId(res.user->nick);
    if (res.today_login) AppManager::I().SendAppsFlyerLoginEvent();
}

void Network::SendLogin(const std::string& loginID, Callback<> success_callback,
                        Callback<const LoginReply*> failed_callback) {
    Call<LoginReq, LoginReply> call;
    call.request.id = loginID;
    call.isWhole = [](auto& res) { return res.user && !res.user->session_id.empty() && res.unix_server_time > 0; };
    call.success = [=](auto& res) { Session::I().calls.Run(LoginResProcess(std::move(res), success_callback)); };
    call.refused = [=](auto& res) { failed_callback(&res); };
    call.broken = [=] { failed_callback(nullptr); };
    call.Send();
}

/*
 * Takes an account from the server list to the game scene through a chain of calls, in which the
 * callback of one call starts the next. SendServerList asks for the servers, OnConnectServer turns
 * to the remembered or picked one, OnCallbackCheckHaveID has an id created there if needed, and
 * SendLogin enters the game. The master URL and the user data are shared state, which
 * OnConnectServer sets before it sends anything.
 */
#include "game/boot/LoginSceneManager.h"

#include "engine/Engine.h"
#include "engine/device/Settings.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalFunces.h"
#include "game/core/app/SceneDefine.h"
#include "game/core/ui/LoadingUIChecker.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/net/AccountCalls.h"
#include "game/net/MasterCalls.h"
#include "game/net/NetworkMgr.h"
#include "game/net/ResultCheck.h"
#include "game/records/calls/AccountCalls.h"
#include "game/records/calls/MasterCalls.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/util/Const.h"

static constexpr const char* lastServerKey = "LAST_CONNECT_SERVER_UID";

static void ForgetLastServer() {
    Engine::I().settings->Delete(lastServerKey);
    Engine::I().settings->Save();
}

void LoginSceneManager::OnShow() {
    OnConnectServerEvent.Add(shown, [this](const ServerInfo& serverInfo) { OnConnectServer(serverInfo); });
}

void LoginSceneManager::OnStart() {
    // Without an account id no request is sent, and the login doesn't start.
    if (!UserDataManager::I().user_id.empty()) SendServerList();
}

// ---- The server ----

void LoginSceneManager::ShowServers(bool isShown) {
    selectServer->SetActive(isShown);
    patchUI->SetActive(!isShown);
    if (!isShown) patchUI->RefleshUIWithTween(1, 1, LocalizeHelper::GetText("진입 중"));
}

void LoginSceneManager::SendServerList() {
    ShowServers(false);
    // After a server has been chosen, the master address may be that of the chosen server.
    NetworkMgr::Instance().SetMasterURL(NetworkMgr::firstConnectMasterServerURL);
    Network::SendServerList(UserDataManager::I().user_id, {this, &LoginSceneManager::CallbackOnRefresh},
                            {this, &LoginSceneManager::ShowServerErrPopup});
}

void LoginSceneManager::CallbackOnRefresh(ServerListRes& res) {
    // The list may contain null entries.
    std::erase(res.serverInfos, nullptr);
    // The default of -1 stands for no remembered server, which the check for `last >= 0` rules
    // out.
    auto last = Engine::I().settings->GetInt(lastServerKey, -1);
    for (auto& server : res.serverInfos) {
        if (last >= 0 && server->UID == last) return OnConnectServer(*server);
    }
    ShowServers(true);
    // The filter in SetSelectServer may leave nothing to choose even if the reply had servers, and
    // then the busy message is shown.
    if (!selectServer->SetSelectServer(res.serverInfos)) ShowServerErrPopup();
}

void LoginSceneManager::OnConnectServer(const ServerInfo& serverInfo) {
    ShowServers(false);
    // Saved before the server has answered, so an error path that returns to the list has to go
    // through OfferServerList, which deletes it again.
    Engine::I().settings->SetInt(lastServerKey, serverInfo.UID);
    Engine::I().settings->Save();
    auto& data = UserDataManager::I();
    data.IsGlobalServer = serverInfo.UID >= Const::GLOBAL_SERVER_UID;
    data.user_server = serverInfo.serverName;
    // The calls below are meant for the chosen server, so the address must change before
    // SendCheckHaveID.
    NetworkMgr::Instance().SetMasterURL(serverInfo.serverURL);
    Network::SendCheckHaveID(data.user_id, {this, &LoginSceneManager::OnCallbackCheckHaveID},
                             {this, &LoginSceneManager::ShowServerErrPopup});
}

// ---- The account ----

void LoginSceneManager::OnCallbackCheckHaveID(CheckHaveIDRes& res) {
    // Every result but create_id goes on to the login, whose own result then decides what the
    // player sees.
    if (res.result != eResult::create_id) return SendLogin();
    // If the call fails, it shows a message that leads on.
    Network::SendCreateID({this, &LoginSceneManager::SendLogin}, {});
}

void LoginSceneManager::SendLogin() {
    LoadingUIChecker::ActiveLoadingCreateWorldUIEvent(1);
    auto enter = [] { GlobalFunces::LoadSceneForBundleSingle(SceneDefine::NAME_GAME); };
    Network::SendLogin(UserDataManager::I().user_id, {this, enter}, {this, &LoginSceneManager::OnLoginFailed});
}

void LoginSceneManager::OnLoginFailed(const LoginReply* res) {
    LoadingUIChecker::ActiveLoadingBlurUIEvent(false);
    // Takes back the 1 that SendLogin passed, before any message is shown.
    LoadingUIChecker::ActiveLoadingCreateWorldUIEvent(0);
    // Without a reply there is no result to judge, so the general message is used.
    if (!res) return ShowServerErrPopup();
    if (res->result == eResult::banned_user) return ShowBan(*res);
    if (res->result == eResult::regist_delete_account_user) {
        cancelDeleteAccountPopup->SetActive(true);
        // banEndDate serves as the day of deletion here, while ShowBan shows it as the end of a
        // ban. Once the deletion is cancelled, SendLogin runs again from its start.
        cancelDeleteAccountPopup->SetCancelDeleteAccountPopup(
            res->deleteAccountStartDate, res->banEndDate, res->unix_server_time, {this, &LoginSceneManager::SendLogin});
        return;
    }
    if (!Network::LeadsOn(res->result)) OfferServerList(Network::ErrorText(res->result));
}

void LoginSceneManager::ShowBan(const LoginReply& res) {
    std::string text =
        LocalizeHelper::Format("계정 이용제한 안내<br>제재이유 : {0}<br>제재만료일 : {1}", res.banned_user_msg,
                               TextPattern::Format("{0:yyyy-MM-dd HH:mm}", res.banEndDate));
    // The player may sign in with another account instead.
    AppManager::I().OfferWayOn(text, "확인", [] { GlobalFunces::I().LogOut(); });
}

void LoginSceneManager::ShowServerErrPopup() {
    OfferServerList("서버가 혼잡합니다. 잠시 후 다시 시도해주세요.");
}

void LoginSceneManager::OfferServerList(const std::string& text) {
    ForgetLastServer();
    AppManager::I().OfferWayOn(text, "재연결", {this, &LoginSceneManager::SendServerList});
}

// Logs the signed-in account into a game server: the one used last time, or the one that the player picks. A step that
// fails shows a message and returns to the server list or to the sign-in.
#pragma once

#include "game/boot/CancelDeleteAccountPopup.h"
#include "game/boot/PatchUI.h"
#include "game/boot/SelectServer.h"
#include "game/core/app/SceneManagerBase.h"
#include "game/net/Login.h"

struct CheckHaveIDRes;
struct ServerListRes;

class LoginSceneManager : public SceneManagerBase {
    COMPONENT(LoginSceneManager, patchUI, selectServer, cancelDeleteAccountPopup)

public:
    // The player chose a server.
    static inline Event<void(const ServerInfo& serverInfo)> OnConnectServerEvent;

private:
    void OnShow() override;
    void OnStart() override;

    void SendServerList();
    // Shows the server list, or else the progress of the login.
    void ShowServers(bool isShown);
    void CallbackOnRefresh(ServerListRes& res);
    void OnConnectServer(const ServerInfo& serverInfo);
    void OnCallbackCheckHaveID(CheckHaveIDRes& res);
    void SendLogin();
    void OnLoginFailed(const LoginReply* res);
    void ShowBan(const LoginReply& res);
    void ShowServerErrPopup();
    // Shows the error and then the server list, so that the failed server isn't picked again automatically.
    void OfferServerList(const std::string& text);

    Ref<PatchUI> patchUI;
    Ref<SelectServer> selectServer;
    Ref<CancelDeleteAccountPopup> cancelDeleteAccountPopup;
};

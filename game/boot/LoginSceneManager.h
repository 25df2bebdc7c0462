// Brings the signed-in account onto a game server: the one of last time, or the one that the player picks. Each step that
// fails says so and leads back to the list of servers, or out to the sign-in.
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
    // Shows the list, or else that the player is on the way in.
    void ShowServers(bool isShown);
    void CallbackOnRefresh(ServerListRes& res);
    void OnConnectServer(const ServerInfo& serverInfo);
    void OnCallbackCheckHaveID(CheckHaveIDRes& res);
    void SendLogin();
    void OnLoginFailed(const LoginReply* res);
    void ShowBan(const LoginReply& res);
    void ShowServerErrPopup();
    // Says what went wrong and offers the list of servers again, so that the player isn't led to the same one.
    void OfferServerList(const std::string& text);

    Ref<PatchUI> patchUI;
    Ref<SelectServer> selectServer;
    Ref<CancelDeleteAccountPopup> cancelDeleteAccountPopup;
};

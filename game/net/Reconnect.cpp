#include "game/net/Reconnect.h"

#include "engine/animate/Tweens.h"
#include "engine/device/Log.h"
#include "game/core/app/AppLinks.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalFunces.h"
#include "game/core/app/SceneController.h"
#include "game/core/assets/MonoPoolMgr.h"
#include "game/core/ui/LoadingUIChecker.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/net/Login.h"
#include "game/net/ResultCheck.h"
#include "game/net/Session.h"
#include "game/records/calls/AccountCalls.h"
#include "game/userdata/client/UserDataManager.h"

static void ManualLogin();

// A message that can only be closed by its button.
static void OpenMsg(const std::string& msg, void (*btnAction)()) {
    AppManager::I().OpenGlobalUI_BtnMsg1(msg, "확인", btnAction, true, false);
}

// Loads the battle scene anew after a login.
static Task<> LoginSuccesOnReconnect() {
    AppManager::I().CloseGlobalMsg();
    AppLinks::ForgetPipmarks();
    if (MonoPoolMgr::Exists()) MonoPoolMgr::I().ClearPool();
    // Destroyed objects are deleted at the end of the frame.
    co_await NextFrame();
    GlobalFunces::LoadSceneForBundleSingle(SceneDefine::NAME_GAME);
}

static void OnLoginFailed(const LoginReply* res) {
    Session::I().isDisconnect = false;
    bool leadsOn = res && Network::LeadsOn(res->result);
    // During maintenance, and for a banned account or one that is being deleted, another login would fail too. The start of
    // the game explains the reason.
    constexpr eResult reasons[] = {eResult::server_maintenance, eResult::banned_user,
                                   eResult::regist_delete_account_user};
    bool isLockedOut = res && std::ranges::count(reasons, res->result) > 0;
    if (leadsOn || isLockedOut) LoadingUIChecker::ActiveLoadingBlurUIEvent(false);
    if (leadsOn) return;
    OpenMsg("로그인이 실패 하였습니다. 재접속 부탁드립니다.",
            isLockedOut ? [] { GlobalFunces::I().GoPatchScene(); } : &ManualLogin);
}

static void ManualLogin() {
    AppManager::I().CloseGlobalMsg();
    LoadingUIChecker::ActiveLoadingBlurUIEvent(true);
    Session::I().isDisconnect = true;
    auto rebuild = [] { Session::I().calls.Run(LoginSuccesOnReconnect()); };
    Network::SendLogin(UserDataManager::I().user_id, rebuild, &OnLoginFailed);
}

static Task<> GoWaitScene(std::string msg, bool showPopup) {
    auto waits = [] { return SceneController::I().GetActiveScene().name == SceneDefine::NAME_WAIT; };
    if (!waits()) SceneController::I().LoadSceneForBuiltin(SceneDefine::NAME_WAIT, LoadMode::Single, true);
    co_await Until(waits);
    // The scene that had paused the game no longer exists.
    AppManager::I().GameResume();
    if (showPopup) {
        OpenMsg(msg, &ManualLogin);
    } else {
        ManualLogin();
    }
}

void Network::ForceDisconnectPopup(const std::string& msg, bool showPopup) {
    auto& session = Session::I();
    if (session.isDisconnect) return;
    Log::Info("the session is given up, and the game is built anew");
    session.isDisconnect = true;
    session.Renew();
    // The call that had covered the screen was dropped with its session.
    LoadingUIChecker::ActiveLoadingBlurUIEvent(false);
    Tweens::StopAll();
    session.calls.Run(GoWaitScene(msg, showPopup));
}

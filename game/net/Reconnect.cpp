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
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/records/AccountCalls.h"

static void ManualLogin();

// A message that leads on and can't be put away.
static void OpenMsg(const std::string& msg, void (*btnAction)()) {
    AppManager::I().OpenGlobalUI_BtnMsg1(msg, "확인", btnAction, true, false);
}

// Builds the game for the player who came back; nothing of before is left.
static Task<> LoginSuccesOnReconnect() {
    AppManager::I().CloseGlobalMsg();
    AppLinks::ForgetPipmarks();
    if (MonoPoolMgr::Exists()) MonoPoolMgr::I().ClearPool();
    // What was destroyed goes at the end of the frame.
    co_await NextFrame();
    GlobalFunces::LoadSceneForBundleSingle(SceneDefine::NAME_GAME);
}

static void OnLoginFailed(const LoginReply* res) {
    Session::I().isDisconnect = false;
    bool leadsOn = res && Network::LeadsOn(res->result);
    // Trying again doesn't help the banned, nor those who are about to be deleted. A new start tells them more.
    bool isLockedOut =
        res && (res->result == eResult::banned_user || res->result == eResult::regist_delete_account_user);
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
    // Whoever had stopped the game is gone.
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
    // The call that had blurred the screen has ended with its session.
    LoadingUIChecker::ActiveLoadingBlurUIEvent(false);
    Tweens::StopAll();
    session.calls.Run(GoWaitScene(msg, showPopup));
}

#include "game/core/app/GlobalFunces.h"

#include "engine/Engine.h"
#include "engine/animate/Tweens.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "engine/device/Settings.h"
#include "engine/math/Random.h"
#include "game/core/app/AppLinks.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/AppVersion.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/app/SceneController.h"
#include "game/core/app/TimeManager.h"
#include "game/core/assets/MonoPoolMgr.h"
#include "game/core/ui/LoadingUIChecker.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/tables/ConstTables.h"
#include "game/tables/TableMgr.h"

// ---- Leaving the scene and signing out ----

void GlobalFunces::LoadSceneForBundleSingle(const std::string& name) {
    SceneController::I().LoadSceneForBundle(name, LoadMode::Single, true);
}

// Drops the calls that are under way, and stops the timers, which would send new ones.
static void EndSession() {
    AppLinks::Disconnect();
    TimeManager::I().Stop();
}

static void LeaveUnderCover() {
    EndSession();
    AppManager::I().ClearGlobalMsgs();
    LoadingUIChecker::ActiveLoadingGlobalUIEvent(true);
}

void GlobalFunces::GoPatchScene() {
    Tweens::StopAll();
    LeaveUnderCover();
    // Several replies may each start this. Only the last one goes on.
    mWayBack.End();
    mWayBack.Run(StartOver());
}

Task<> GlobalFunces::StartOver() {
    auto waits = [] { return SceneController::I().GetActiveScene().name == SceneDefine::NAME_WAIT; };
    if (!waits()) {
        SceneController::I().LoadSceneForBuiltin(SceneDefine::NAME_WAIT, LoadMode::Single, true);
        co_await Until(waits);
    }
    // Calls that the old scene sent while it was closing would be refused, and would lead here again.
    LeaveUnderCover();
    AppLinks::ForgetPipmarks();
    MonoPoolMgr::I().ClearPool();
    AppManager::I().GameResume();
    // Destroyed objects are deleted at the end of the frame.
    co_await NextFrame();
    SceneController::I().LoadSceneForBuiltin(SceneDefine::NAME_PATCH, LoadMode::Single, true);
    LoadingUIChecker::ActiveLoadingGlobalUIEvent(false);
}

void GlobalFunces::LogOut() {
    life.Run(SignOut(this));
}

Task<> GlobalFunces::SignOut(GlobalFunces* self) {
    co_await NextFrame();
    EndSession();
    AppManager::I().GamePause();
    auto& settings = *Engine::I().settings;
    settings.Delete("LAST_CONNECT_SERVER_UID");
    settings.Save();
    try {
        if (AppLinks::AuthLogOut) co_await AppLinks::AuthLogOut();
    } catch (const std::exception&) {
        // The game is paused and the session has ended, so go on in spite of the error.
        LogFailure("signing out");
    }
    self->GoPatchScene();
}

void GlobalFunces::AppQuit() {
    Engine::I().Quit();
}

// ---- Links and texts ----

void GlobalFunces::OpenUrl(const std::string& url) {
    if (url.empty() || Engine::I().device->OpenUrl(url)) return;
    // Of a mail only whom it goes to, without its text.
    std::string address = url.starts_with("mailto:") ? url.substr(7, url.find('?') - 7) : url;
    AppManager::I().OpenMsgBox(
        LocalizeHelper::Format("게임에서 이 주소를 열 수 없습니다.<br>{0}", "<noparse>" + address + "</noparse>"));
}

void GlobalFunces::GoStore() {
    int index = -1;
    auto store = AppVersion::Vender();
    if (store == VenderType::Google || store == VenderType::Apple || store == VenderType::OneStore)
        index = int(store) - int(VenderType::Google);
    auto row = TableMgr::Get<tc_const_string>("market_url", index);
    if (!row) return Log::Error("market url null {}", index);
    OpenUrl(row->VALUE);
}

std::string GlobalFunces::GetFileSize(int64_t byteCount) {
    if (byteCount < 1024) return fmt::format("{} Bytes", std::max<int64_t>(byteCount, 0));
    double size = double(byteCount) / 1024;
    const char* unit = "KB";
    for (const char* larger : {"MB", "GB"}) {
        if (size < 1024) break;
        size /= 1024;
        unit = larger;
    }
    return fmt::format("{} {}", std::round(size * 100) / 100, unit);
}

std::string GlobalFunces::GetVersionText() {
    auto& build = *AppManager::I().BuildSettingInfo;
    return fmt::format("v{} ({})_({})_{}_{}", AppVersion::version, build.LastBuildVersionCode, build.AOSSubName,
                       AppVersion::appDeploy(), "KR");
}

// ---- The battle ----

void GlobalFunces::CamShake(const std::string& param) {
    if (Engine::I().settings->GetInt("IsShakeCam", 1) == 0) return;
    std::vector<float> numbers;
    for (size_t start = 0; start <= param.size();) {
        size_t end = std::min(param.find(';', start), param.size());
        float number;
        if (!ReadText(std::string_view(param).substr(start, end - start), number)) break;
        numbers.push_back(number);
        start = end + 1;
    }
    GlobalEvent::CamShake(numbers);
}

int GlobalFunces::GetHighestCritical(const std::array<float, 8>& criticalProbs) {
    int tier = 0;
    for (float percent : criticalProbs) {
        if (Random::Range(0, 10000) >= int(percent * 100)) break;
        ++tier;
    }
    return tier;
}

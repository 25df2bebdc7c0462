/*
 * Prepares the program, carries it from the splash to the patch scene, and afterwards serves every
 * scene. Init sets up what needs no network: settings, download address, ads manager and built-in
 * tables. Splash then awaits StartProcess, which asks for consent, starts the sign-in services and
 * loads the patch scene. From then on SceneLoadFinish registers and runs the manager of each
 * loaded scene, and GetSceneMgr finds it by class. Pausing the game and the advertisements also go
 * through here.
 */
#include "game/core/app/AppManager.h"

#include <numeric>

#include "engine/Engine.h"
#include "engine/asset/Assets.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "engine/device/Services.h"
#include "engine/device/Settings.h"
#include "engine/draw/Renderer.h"
#include "engine/reflect/Json.h"
#include "engine/reflect/Letters.h"
#include "engine/ui/Input.h"
#include "game/core/app/AppLinks.h"
#include "game/core/app/AppReview.h"
#include "game/core/app/AppVersion.h"
#include "game/core/app/CameraResolution.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/app/IAdsManager.h"
#include "game/core/app/SceneController.h"
#include "game/core/app/SceneManagerBase.h"
#include "game/core/assets/ResourceMgr.h"
#include "game/core/ui/LoadingUIChecker.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/tables/TableCipher.h"
#include "game/tables/TableMgr.h"

// Loads a text that is part of the program, and trims it.
static std::string BuiltinText(const std::string& path) {
    // A missing text throws, so callers run inside Attempt, which logs it and lets the start go
    // on.
    auto asset = Assets::I().Builtin().Load<TextAsset>(path);
    if (!asset) throw std::runtime_error("the built-in text " + path + " is missing");
    return std::string(Trimmed(asset->text));
}

// Runs one step of the start. If it fails, that is logged and the next steps still run.
template <class Step>
static void Attempt(const char* name, Step step) {
    try {
        step();
    } catch (...) {
        LogFailure(name);
    }
}

// ---- Start ----

void AppManager::Init() {
    // An empty object comes first, so that the pointer is valid even if reading the settings fails
    // below.
    BuildSettingInfo = std::make_shared<::BuildSettingInfo>();
    World::I().sceneLoaded.Add(this, &AppManager::SceneLoadFinish);
    Input::I().back.Add(this, [this] {
        // The key rests while the list of offers is in front. It isn't one of the open screens, which all lie over it.
        if (GetActiveUICount() == 0 && AppLinks::IsTimePackageShown()) return;
        // Nothing closes under a cover, but an automatic summon ends.
        if (LoadingUIChecker::IsCovered()) return CloseUILast(false);
        // With no screen open, the announcement is closed first, and CloseUILast still runs
        // afterwards.
        if (GetActiveUICount() == 0) AppLinks::CloseAnnouncement();
        CloseUILast();
    });

    Attempt("preparing the process", [this] { PrepareProcess(); });
    Attempt("the language of the first run", [this] { ReadFirstRunLanguage(); });
    Attempt("what the build knows of itself", [this] {
        // Without valid settings the address stays unset, so that no wrong content is downloaded.
        BuildSettingInfo =
            std::make_shared<::BuildSettingInfo>(FromJson<::BuildSettingInfo>(BuiltinText("BuildSettingInfo")));
        // Must follow the settings, because the address of a release build contains a name from
        // them.
        SetCdnUrl();
    });
    Attempt("the advertisements", [this] { CreateAdsManager(); });
    LoadBuiltinTables();
    Attempt("the language", [] { LocalizeHelper::RefreshLocale(); });
}

void AppManager::PrepareProcess() {
    auto& engine = Engine::I();
    engine.device->KeepAwake(true);
    constexpr int frameRates[] = {30, 45, 60};
    auto chosen = engine.settings->GetInt("targetFrame", 2);
    // The setting is an index: 0, 1 and 2 give 30, 45 and 60 frames, and 2 is the default. Any
    // other stored number leaves the engine's rate as it is.
    if (chosen >= 0 && chosen < std::ssize(frameRates)) engine.targetFrameRate = frameRates[chosen];
    for (auto& companion : mDontDestroyObjs) companion->KeepThroughLoads();
}

void AppManager::ReadFirstRunLanguage() {
    constexpr const char* key = "scFirstRunLanguage";
    auto& settings = *Engine::I().settings;
    // Written only while nothing is stored, so a later change of the device's language doesn't
    // alter it.
    if (settings.GetString(key).empty()) settings.SetString(key, Engine::I().device->Language());
    mFirstRunLanguage = settings.GetString(key);
}

void AppManager::SetCdnUrl() {
    std::string deploy = AppVersion::appDeploy();
    if (AppVersion::CurDeploy == AppDeploy::Shipping) deploy += "_" + BuildSettingInfo->AOSSubName;
    // A server set in AppVersion takes precedence over the built-in address.
    std::string base = AppVersion::server.empty() ? BuiltinText("CDNURL") : AppVersion::server;
    // With base B, deploy D and the release name S, this gives "B/AssetBundles_D_S/Android"; other
    // builds omit "_S".
    mCdnRootUrl = fmt::format("{}/AssetBundles_{}/{}", base, deploy, "Android");
    ResourceMgr::I().cdnRootUrl = mCdnRootUrl;
}

void AppManager::CreateAdsManager() {
    auto& services = *Engine::I().services;
    auto store = AppVersion::Vender();
    // The plain manager remains the choice if the store is another one or its ad service is absent
    // on this device.
    const char* name = "IAdsManager";
    if ((store == VenderType::Google || store == VenderType::Apple) && services.adMob) name = "IGoogleAdsManager";
    if (store == VenderType::OneStore && services.rewardVideo) name = "IOneAdsManager";
    auto& host = Object::New(name);
    host.KeepThroughLoads();
    // The class is found by its text name, so renaming a manager class means changing the name
    // above too. The cast is unchecked and requires a class derived from IAdsManager.
    mIAdsManager = static_cast<IAdsManager*>(&host.Add(*Component::FindClass(name)));
}

// The first screens need texts and sounds before anything is downloaded.
void AppManager::LoadBuiltinTables() {
    // The key has to be in place before the loop reads the tables.
    Attempt("the key of the tables", [] { CryptoMgr::SetPrivateKey(BuiltinText("TableKey")); });
    constexpr std::pair<const char*, void (*)(std::string_view)> tables[] = {
        {"tc_sound", &TableMgr::TempInitialize},
        {"tc_localization", &TableMgr::TempInitializeLocalization},
        {"tc_const_string", &TableMgr::TempInitializeConstString},
    };
    // Each table is a separate attempt, so one that is missing or damaged doesn't keep the others
    // from loading.
    for (auto& [name, load] : tables)
        Attempt(name, [&] { load(BuiltinText(std::string(TableMgr::DATA_PATH) + name)); });
}

void AppManager::OnStart() {
    CameraResolution::TargetWidth = mTargetWidth;
    CameraResolution::TargetHeight = mTargetHeight;
    Engine::I().services->attribution->Start();
}

Task<> AppManager::StartProcess() {
    // The cover stays until the sign-in services have started, and is lifted before the scene
    // changes.
    LoadingUIChecker::ActiveLoadingBlurUIEvent(true);
    co_await CheckCMP();
    co_await StartSignIn();
    auto& services = *Engine::I().services;
    // Checked after CheckCMP has updated the consent. Without permission, the attribution service
    // isn't told of any.
    if (services.consent->CanRequestAds()) {
        services.attribution->SetConsent(true, true);
        services.attribution->EnableTcfDataCollection();
    }
    LoadingUIChecker::ActiveLoadingBlurUIEvent(false);

    Vec2 screen = Engine::I().renderer->Size();
    Log::Info("Width : {} / Height : {}", screen.x, screen.y);
    Log::Info("ResolutionRatio : {}", GetResolutionRatio(int(screen.x), int(screen.y)));
    SceneController::I().LoadSceneForBuiltin(SceneDefine::NAME_PATCH, LoadMode::Single, true);
}

Task<> AppManager::CheckCMP() {
    auto& consent = *Engine::I().services->consent;
    // An empty text means success. A failure is only logged, so a player without this information
    // can still start the game.
    std::string error = co_await consent.Update(false);
    if (error.empty()) {
        consent.ShowFormIfRequired();
    } else {
        Log::Warning("the consent to advertisements isn't known: {}", error);
    }
}

Task<> AppManager::StartSignIn() {
    if (!AppLinks::AuthInit) co_return;
    // Only a successful start leaves this loop. After each failure the reason is shown, and the
    // next attempt begins when the player confirms.
    while (true) {
        auto [ok, reason] = co_await AppLinks::AuthInit();
        if (ok) co_return;
        // The callback holds a copy that shares its state with this one, so setting it there wakes
        // the wait below.
        Answer<bool> confirmed;
        OfferWayOn(LocalizeHelper::Format("파이어 베이스 초기화에 실패 했습니다.<br>{0}", reason), "확인",
                   {this, [confirmed] { confirmed.Set(true); }});
        co_await confirmed.Get();
    }
}

std::string AppManager::GetResolutionRatio(int width, int height) {
    // For 1920 x 1080 the common divisor is 120, which gives "16 : 9". The minimum of 1 prevents a
    // division by zero when both sizes are 0.
    int common = std::max(std::gcd(width, height), 1);
    return fmt::format("{} : {}", width / common, height / common);
}

// ---- Every frame ----

void AppManager::OnLateUpdate() {
    // Raised in every frame while the input is held, not just once for each touch.
    if (Input::I().IsHeld()) GlobalEvent::OnTouchEvent();
}

// ---- Scene managers ----

// Starts the manager that the scene contains.
void AppManager::SceneLoadFinish(Scene& scene, LoadMode) {
    if (scene.name == SceneDefine::NAME_CLEAR) return;
    for (auto& root : scene.Roots()) {
        auto* manager = root->GetBelow<SceneManagerBase>();
        if (!manager) continue;
        // Registered before it runs, so that code started by RunScene can already find it. A
        // manager of the same class from an earlier scene is replaced.
        mSceneMgrs[&manager->Class()] = manager;
        manager->RunScene();
        // Only the first manager found is started; a scene should contain just one.
        break;
    }
    // The interface is loaded on top of the battle scene.
    if (scene.name == SceneDefine::NAME_GAME)
        SceneController::I().LoadSceneForBundle(SceneDefine::NAME_UI, LoadMode::Additive, false);
}

SceneManagerBase* AppManager::GetSceneMgr(const ComponentClass& type) const {
    // The key is the exact class, so asking for a base class finds nothing.
    auto found = mSceneMgrs.find(&type);
    return found == mSceneMgrs.end() ? nullptr : found->second.Get();
}

void AppManager::RemoveSceneMgr(const SceneManagerBase& manager) {
    // Compares the object and not its class, so an old manager that leaves late doesn't remove its
    // successor.
    std::erase_if(mSceneMgrs, [&](auto& entry) { return entry.second == &manager; });
}

void AppManager::DeleteAllSceneManager() {
    // What the player hasn't read opens again in the next scene.
    line.TakeBack();
    mSceneMgrs.clear();
}

// ---- Game time ----

void AppManager::GamePause() {
    float& timeScale = World::I().clock.timeScale;
    // If the game is paused already, the time scale is 0 and must not be saved.
    if (!mOldTimeScale) mOldTimeScale = timeScale;
    timeScale = 0;
}

void AppManager::GameResume() {
    // Pauses aren't counted. At a scale of 2, two pauses still save 2, and a single resume
    // restores it; a resume without a pause changes nothing.
    if (mOldTimeScale) World::I().clock.timeScale = *mOldTimeScale;
    mOldTimeScale.reset();
}

// ---- Advertisements and the review ----

Task<> AppManager::InitAds() {
    co_await mIAdsManager->Init();
}

void AppManager::RewardAd(eAdRewardType type, int tid) {
    mIAdsManager->RewardAd(type, tid);
}

void AppManager::OpenAdInspector() {
    mIAdsManager->OpenAdInspector();
}

Task<> AppManager::OpenAppReview() {
    co_await AppReview::ShowInappReviewAsync();
}

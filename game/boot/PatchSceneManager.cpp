/*
 * Runs the start of the game as a chain: terms, sign-in, maintenance check, version check,
 * download, tables, login scene. StartIntro opens the terms and waits until currentStep is step3;
 * the steps move on through OnEndLoginStepEvent, which ChangeStep answers. The platform sign-in
 * and the developer's both store user_id and then raise that event. From there CheckMaintenance,
 * CheckVersion and Patch follow one another, and a failed maintenance check, download or table
 * load offers a way back to CheckMaintenance, so these steps may run more than once.
 */
#include "game/boot/PatchSceneManager.h"

#include "engine/Engine.h"
#include "engine/device/Device.h"
#include "engine/device/Settings.h"
#include "engine/draw/Renderer.h"
#include "game/boot/auth/AuthCtrl.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/AppVersion.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/app/GlobalFunces.h"
#include "game/core/app/SceneDefine.h"
#include "game/core/assets/ResourceMgr.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/net/MasterCalls.h"
#include "game/records/calls/MasterCalls.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/client/UserDataManager.h"

static bool IsTestServer() {
    // As long as there is no server config, this counts as not a test server.
    auto& config = AppManager::I().ServerConfigInfo;
    return config && config->isQA;
}

// ---- Start ----

void PatchSceneManager::OnCreate() {
    mTouchInputer->OnClickCallback = {this, [this](Vec2) { mGesture.Press(Clock::I().RealNow()); }};
    mTouchInputer->OnDragCallback = {this, &PatchSceneManager::OnTouchInputDrag};
    mTouchInputer->OnClickUpCallback = {this, [this](Vec2) { mGesture.Release(); }};

    bool isPhone = AuthCtrl::I().GetDeviceAuthType() != DeviceAuthType::Editor;
    btnGoogle->SetActive(isPhone);
    btnApple->SetActive(isPhone);
    // On a desktop there is no other way to sign in.
    btnGuest->SetActive(!isPhone || AppManager::I().IsDev || IsTestServer());
    // Skipped on a desktop, so needAutoLogin stays false there and OnStart signs nobody in.
    if (isPhone) CheckAutoLogin();
    // A release build on a phone hides these objects even on a test server, where the gesture can
    // still bring them up. In all other cases IsDevLoginAllowed alone decides.
    ShowDevLogin(IsDevLoginAllowed() && !(isPhone && AppVersion::CurDeploy == AppDeploy::Shipping));
}

void PatchSceneManager::OnShow() {
    // The event carries the step that has ended, so step1 makes step2 the current one.
    GlobalEvent::OnEndLoginStepEvent.Add(shown, [this](eLoginStep step) { ChangeStep(step); });
}

void PatchSceneManager::OnStart() {
    if (needAutoLogin) life.Run(PlatformLogin(this, lastLoginAuthType));
}

void PatchSceneManager::RunScene() {
    SceneManagerBase::RunScene();
    life.Run(StartIntro(this));
}

Task<> PatchSceneManager::StartIntro(PatchSceneManager* self) {
    self->agreementPopup->CheckShowAgreement();
    co_await Until([self] { return self->currentStep == eLoginStep::step3; });
    self->mStartObj->SetActive(false);
    self->ShowProgress(false, "포탈 생성 중");
    self->CheckMaintenance();
}

void PatchSceneManager::ShowProgress(bool isDone, const std::string& text) {
    mPatchUI->SetActive(true);
    mPatchUI->RefleshUIWithTween(isDone, 1, LocalizeHelper::GetText(text));
}

// ---- The sign-in ----

void PatchSceneManager::CheckAutoLogin() {
    lastLoginAuthType = AuthService::LastLoginAuthType();
    // Only these two are repeated without a touch; after a guest or developer sign-in the buttons
    // are shown.
    needAutoLogin = lastLoginAuthType == AuthType::Google || lastLoginAuthType == AuthType::Apple;
    IdpListObjRoot->SetActive(!needAutoLogin);
}

void PatchSceneManager::OnClickLoginPlatform(AuthType authType) {
    life.Run(PlatformLogin(this, authType));
}

Task<> PatchSceneManager::PlatformLogin(PatchSceneManager* self, AuthType authType) {
    if (self->currentStep != eLoginStep::step2) {
        // The player still has to accept the terms, and then chooses how to sign in.
        self->IdpListObjRoot->SetActive(true);
        co_return;
    }
    self->IdpListObjRoot->SetActive(false);
    self->loginLabel->SetActive(true);
    // The exchange clears the flag, so only the first attempt that gets this far can pass true; a
    // retry after a failure passes false.
    auto [outcome, id] = co_await AuthCtrl::I().Login(authType, std::exchange(self->needAutoLogin, false));
    self->loginLabel->SetActive(false);
    // The developer's sign-in may have finished first.
    if (self->currentStep != eLoginStep::step2) co_return;
    if (outcome == LoginOutcome::signedIn) {
        // Must be set before the event, since step3 lets StartIntro go on to CheckMaintenance,
        // which sends this id.
        UserDataManager::I().user_id = id;
        GlobalEvent::OnEndLoginStepEvent(self->currentStep);
        co_return;
    }
    // An outcome that is neither failed nor notStored just brings the buttons back, without a
    // message.
    self->IdpListObjRoot->SetActive(true);
    if (outcome == LoginOutcome::failed) AppManager::I().OpenMsgBox("로그인에 실패하였습니다. 다시 시도해 주세요");
    if (outcome == LoginOutcome::notStored)
        AppManager::I().OpenMsgBox(
            "저장 공간이 부족하여 계정을 만들 수 없습니다.<br>공간을 확보한 후 다시 시도해 주세요.");
}

bool PatchSceneManager::IsDevLoginAllowed() {
    return AppVersion::CurDeploy != AppDeploy::Shipping || IsTestServer();
}

void PatchSceneManager::ShowDevLogin(bool isShown) {
    for (auto& object : hideFromReleaseObjs) object->SetActive(isShown);
    if (!isShown) return;
    std::string last = Engine::I().settings->GetString("user_id");
    // An id that AuthService takes for a player's isn't offered here; the device's id is filled in
    // instead, as it is when nothing is stored.
    idInputField->SetText(last.empty() || AuthService::IsPlayersId(last) ? Engine::I().device->Id() : last);
}

void PatchSceneManager::OnClickLoginDev() {
    if (currentStep != eLoginStep::step2 || !IsDevLoginAllowed() || idInputField->text.empty()) return;
    Engine::I().settings->SetString("user_id", idInputField->text);
    // With Editor stored, CheckAutoLogin doesn't repeat a platform sign-in at the next start.
    AuthService::SetLastLoginAuthType(AuthType::Editor);
    UserDataManager::I().user_id = idInputField->text;
    GlobalEvent::OnEndLoginStepEvent(currentStep);
}

void PatchSceneManager::OnTouchInputDrag(Vec2 pos) {
    // Drag comes first because it also records the path, whether or not the sign-in is allowed.
    if (mGesture.Drag(pos, Engine::I().renderer->Size(), Clock::I().RealNow()) && IsDevLoginAllowed())
        ShowDevLogin(true);
}

// ---- The servers ----

void PatchSceneManager::CheckMaintenance() {
    auto judge = [this](CheckServerMaintenanceRes& res) {
        // Any result but success counts as maintenance, and the info may then be null.
        if (res.result == eResult::success) {
            CheckVersion();
        } else {
            ShowMaintenance(res.info);
        }
    };
    auto tellOfFailure = [this] {
        AppManager::I().OfferWayOn("서버가 혼잡합니다. 잠시 후 다시 시도해주세요.", "재연결",
                                   {this, &PatchSceneManager::CheckMaintenance});
    };
    Network::SendCheckServerMaintenance(UserDataManager::I().user_id, {this, judge}, {this, tellOfFailure});
}

void PatchSceneManager::ShowMaintenance(const Shared<ServerMaintenanceInfo>& info) {
    std::string text, link;
    if (info) {
        text = TextFor(LocalizeHelper::Locale(), info->localeMessages, info->message);
        link = TextFor(LocalizeHelper::Locale(), info->localeLinkURLs, info->linkURL);
    }
    if (text.empty()) text = "서버 점검 중입니다.";
    GlobalMsg msg{.desc = text, .isPossibleBackBtnEvent = false};
    // The link is copied into the action, which runs after this function has returned. Only the
    // reconnect button below is marked as closing the message.
    if (!link.empty()) msg.btns.push_back({"자세히 보기", [link] { GlobalFunces::OpenUrl(link); }});
    msg.btns.push_back({.label = "재연결", .action = {this, &PatchSceneManager::CheckMaintenance}, .closes = true});
    AppManager::I().OpenGlobalMsg(std::move(msg));
}

void PatchSceneManager::CheckVersion() {
    auto judge = [this](eResult result, const std::string& serverVersion) {
        // Only this result holds the player up; any other one goes straight on to the download
        // with the version that came along.
        if (result != eResult::not_lastest_client_version) return RunPatch(serverVersion);
        needVersionUpPopup->SetNeedVersionUpPopup({this, [this, serverVersion] { RunPatch(serverVersion); }});
    };
    Network::SendGetVersion({this, judge});
}

// ---- The content ----

void PatchSceneManager::RunPatch(const std::string& serverVersion) {
    life.Run(Patch(this, serverVersion));
}

// Returns false if none of the tables could be read.
static bool LoadTables() {
    bool isAnyThere = false;
    // A table that can't be loaded is passed over as nullopt, so a single readable one is enough
    // to return true.
    TableMgr::Initialize([&](const std::string& path) -> std::optional<std::string> {
        auto asset = ResourceMgr::I().Load<TextAsset>(path);
        if (!asset) return std::nullopt;
        isAnyThere = true;
        return asset->text;
    });
    return isAnyThere;
}

// Starts again with the first check, since the download may have failed because the content was just being updated.
void PatchSceneManager::OfferAnotherDownload() {
    const char* text =
        ResourceMgr::I().IsDiskAtFault()
            ? "저장 공간이 부족하여 다운로드하지 못했습니다.<br>공간을 확보한 후 다시 시도해 주세요."
            : "네트워크가 원활하지 않아 게임 이용에 문제가 있습니다.<br>네트워크 확인 후 재실행 부탁 드립니다.";
    GlobalMsg::Btn again{.label = "다시 시도", .action = {this, &PatchSceneManager::CheckMaintenance}, .closes = true};
    AppManager::I().OpenGlobalMsg(
        {.desc = text, .btns = {again, {"게임 종료", &GlobalFunces::AppQuit}}, .isPossibleBackBtnEvent = false});
}

// The version is taken by value because the coroutine goes on after a suspension, when the
// caller's string may be gone.
Task<> PatchSceneManager::Patch(PatchSceneManager* self, std::string serverVersion) {
    self->ShowProgress(false, "포탈 생성 중");
    if (co_await ResourceMgr::I().RunPatch({}, self->mPatchUI, true, serverVersion) != PatchResult::Done) {
        self->OfferAnotherDownload();
        co_return;
    }
    if (!LoadTables()) {
        AppManager::I().OfferWayOn("게임 데이터를 불러오지 못했습니다.<br>다시 시도해 주세요.", "재연결",
                                   {self, &PatchSceneManager::CheckMaintenance});
        co_return;
    }
    // Stored only after the download and the tables have succeeded, so a failed attempt leaves the
    // former version in place. An empty version doesn't overwrite it either.
    if (!serverVersion.empty()) Engine::I().settings->SetString("vt_resource_version", serverVersion);
    self->ShowProgress(true, "진입 중");
    // Gives the full bar a frame to be drawn before the scene load begins.
    co_await NextFrame();
    GlobalFunces::LoadSceneForBundleSingle(SceneDefine::NAME_LOGIN);
}

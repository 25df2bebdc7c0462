// Leads the player from the splash to the login scene in three steps: the terms, the sign-in, and then the checks of
// the servers, the download and the design tables. A step that fails shows a message with a button to go on.
#pragma once

#include "engine/ui/InputField.h"
#include "game/boot/AgreementPopup.h"
#include "game/boot/DeveloperGesture.h"
#include "game/boot/LoginStep.h"
#include "game/boot/PatchUI.h"
#include "game/core/app/SceneManagerBase.h"
#include "game/core/ui/NeedVersionUpPopup.h"
#include "game/core/ui/TouchInputer.h"

struct ServerMaintenanceInfo;

class PatchSceneManager : public SceneManagerBase {
    COMPONENT(PatchSceneManager, mPatchUI, agreementPopup, mTouchInputer, mStartObj, idInputField, hideFromReleaseObjs,
              IdpListObjRoot, btnGoogle, btnApple, btnGuest, loginLabel, needVersionUpPopup)
    ACTIONS(PatchSceneManager, OnClickLoginPlatform, OnClickLoginDev)

public:
    void RunScene() override;

    // Signs the player in. Ignored outside the sign-in step.
    void OnClickLoginPlatform(AuthType authType);
    // Signs in with the account id that was typed. No platform verifies that id, so a release build offers this only on
    // test servers.
    void OnClickLoginDev();

private:
    void OnCreate() override;
    void OnShow() override;
    void OnStart() override;

    // ---- The steps ----

    static Task<> StartIntro(PatchSceneManager* self);
    void ChangeStep(eLoginStep step) { currentStep = eLoginStep(int(step) + 1); }
    void CheckAutoLogin();
    static Task<> PlatformLogin(PatchSceneManager* self, AuthType authType);
    // Says what is being done, with an empty or a full bar.
    void ShowProgress(bool isDone, const std::string& text);
    void CheckMaintenance();
    void ShowMaintenance(const Shared<ServerMaintenanceInfo>& info);
    void CheckVersion();
    void RunPatch(const std::string& serverVersion);
    static Task<> Patch(PatchSceneManager* self, std::string serverVersion);
    void OfferAnotherDownload();

    // ---- The developer sign-in ----

    static bool IsDevLoginAllowed();
    void ShowDevLogin(bool isShown);
    void OnTouchInputDrag(Vec2 pos);

    Ref<PatchUI> mPatchUI;
    Ref<AgreementPopup> agreementPopup;
    Ref<TouchInputerForImg> mTouchInputer;
    // Shown until the checks begin.
    Ref<Object> mStartObj;
    Ref<InputField> idInputField;
    std::vector<Ref<Object>> hideFromReleaseObjs;
    Ref<Object> IdpListObjRoot, btnGoogle, btnApple, btnGuest;
    // Shown while the player signs in.
    Ref<Object> loginLabel;
    Ref<NeedVersionUpPopup> needVersionUpPopup;

    eLoginStep currentStep = eLoginStep::step1;
    bool needAutoLogin = false;
    AuthType lastLoginAuthType = AuthType::Max;
    DeveloperGesture mGesture;
};

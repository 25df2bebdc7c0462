/*
 * Handles the terms step of the login. With a stored agreement the step ends at once; otherwise
 * the popup opens, and Finish stores the agreement and ends the step.
 */
#include "game/boot/AgreementPopup.h"

#include "engine/Engine.h"
#include "engine/device/Settings.h"
#include "game/boot/auth/AuthCtrl.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"

static constexpr const char* agreementKey = "agreement";

void AgreementPopup::CheckShowAgreement() {
    auto& auth = AuthCtrl::I();
    if (Engine::I().settings->GetInt(agreementKey)) {
        SetActive(false);
        // This registers the device for push messages again.
        auth.SetPushEnable(auth.PushEnable());
        return GlobalEvent::OnEndLoginStepEvent(myStep);
    }
    auth.SetPushEnable(false);
    // Night notifications depend on the general ones, so this stays locked until OnTogglePush gets
    // true.
    toggle_ad_night->SetInteractable(false);
    CheckAgreement();
    SetActive(true);
}

void AgreementPopup::CheckAgreement() {
    btn_ok->SetInteractable(std::ranges::all_of(toggles, [](auto& toggle) { return toggle->on; }));
}

void AgreementPopup::OnTogglePush(bool isOn) {
    // Switched off before it is locked, or it would stay on with no way to change it here.
    if (!isOn) toggle_ad_night->SetOn(false);
    toggle_ad_night->SetInteractable(isOn);
    AuthCtrl::I().SetPushEnable(isOn);
}

void AgreementPopup::OnTogglePushNight(bool isOn) {
    Engine::I().settings->SetInt("scNightPushAgree", isOn);
}

void AgreementPopup::OnClickOk() {
    // With either advertising toggle on, a message comes first, and nothing is stored until its
    // button is pressed.
    if (!toggle_ad->on && !toggle_ad_night->on) return Finish();
    auto confirm = [this] {
        AppManager::I().CloseGlobalMsg();
        Finish();
    };
    AppManager::I().OpenGlobalUI_BtnMsg1("광고성정보 수신에 동의하셨습니다.", "확인", {this, confirm}, true, false);
}

void AgreementPopup::Finish() {
    SetActive(false);
    Engine::I().settings->SetInt(agreementKey, 1);
    GlobalEvent::OnEndLoginStepEvent(myStep);
}

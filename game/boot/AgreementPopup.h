// Asks a new player to accept the terms, and whether to receive advertising notifications. It is shown only until the
// player has accepted; the notifications can be changed later in the settings.
#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Toggle.h"
#include "game/boot/LoginStep.h"
#include "game/core/app/Support.h"

class AgreementPopup : public Component {
    COMPONENT(AgreementPopup, myStep, toggles, toggle_ad, toggle_ad_night, btn_ok)
    ACTIONS(AgreementPopup, CheckAgreement, OnTogglePush, OnTogglePushNight, OnClickAgreement, OnClickPolicy, OnClickOk)

public:
    // Shows itself to a new player; otherwise the step is done at once.
    void CheckShowAgreement();

    void CheckAgreement();
    void OnTogglePush(bool isOn);
    void OnTogglePushNight(bool isOn);
    void OnClickAgreement() { Support::OpenTerms(); }
    void OnClickPolicy() { Support::OpenPolicy(); }
    void OnClickOk();

private:
    void Finish();

    eLoginStep myStep = eLoginStep::step1;
    // The terms that must be accepted in order to play.
    std::vector<Ref<Toggle>> toggles;
    Ref<Toggle> toggle_ad, toggle_ad_night;
    Ref<Button> btn_ok;
};

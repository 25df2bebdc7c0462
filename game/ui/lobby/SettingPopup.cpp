/*
 * Shows the stored settings in sliders and toggles and applies each change as it is made. OnShow
 * fills the controls, and the OnChange and Set handlers write back under the same keys, so a key
 * or default must agree in both places. Volumes, the frame rate and the consent for the night go
 * through the device's settings, the consent for the day through AuthCtrl, and the battle options
 * through BattleOptions, either those of the running battle or a fresh set.
 */
#include "engine/Engine.h"
#include "engine/device/Device.h"
#include "engine/device/Settings.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "game/battle/scene/GameSceneManager.h"
#include "game/boot/auth/AuthCtrl.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalFunces.h"
#include "game/core/app/Support.h"
#include "game/core/assets/SoundManager.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UIBase.h"
#include "game/userdata/client/UserDataManager.h"

static constexpr const char* nightPushKey = "scNightPushAgree";
// Holds the index of the chosen toggle, not the frame rate itself. Both places that read it use 2
// as the default.
static constexpr const char* frameKey = "targetFrame";

static Settings& Stored() {
    return *Engine::I().settings;
}

// The settings for sound, frame rate, the display of the battle and push messages, with buttons for the account and for
// support. Every change takes effect at once and is stored on the device.
class SettingPopup : public UIBase {
    COMPONENT(SettingPopup, txt_uid, txt_server, txt_version, SFXVolume, BGMVolume, VoiceVolume, tog_sleepmode,
              tog_enemy_damage, tog_team_damage, tog_enemy_hpbar, tog_team_hpbar, tog_hit_effect, tog_shake_cam,
              tog_push_main, tog_push_night, tog_frame, devOnlyObjs)
    ACTIONS(SettingPopup, SetBGMVolume, SetSFXVolume, SetVOICEVolume, OnChangeFrame, OnChangeBattleOption,
            OnChangeAutoSleep, OnChangePushMain, OnChangePushNight, OnClickUIDCopy, OnClickLanguage, OnClickAgreement,
            OnClickPolicy, OnClickSendMail, OnClickTestBtn, OnClickLogout, OnClickDeleteAccount)

public:
    // In decibels.
    void SetBGMVolume(float volume) { SetVolume("BGMVolume", volume); }
    void SetSFXVolume(float volume) { SetVolume("SFXVolume", volume); }
    // The key differs in case from the slider's name, VoiceVolume. OnShow reads this same
    // spelling, and a different one would lose the player's choice.
    void SetVOICEVolume(float volume) { SetVolume("VOICEVolume", volume); }
    void OnChangeFrame(int index);
    // Takes over the current state of all battle options.
    void OnChangeBattleOption();
    void OnChangeAutoSleep(bool isOn);
    void OnChangePushMain(bool isOn);
    void OnChangePushNight(bool isOn);

    void OnClickUIDCopy();
    void OnClickLanguage() { AppManager::I().OpenUI("01_Contents/UI/Setting/RES/Bundle/ChangeLanguage"); }
    void OnClickAgreement() { Support::OpenTerms(); }
    void OnClickPolicy() { Support::OpenPolicy(); }
    void OnClickSendMail() { Support::WriteMail("버그 리포트 / 기타 문의사항"); }
    void OnClickTestBtn() { life.Run(AppManager::I().OpenAppReview()); }
    void OnClickLogout() { GlobalFunces::I().LogOut(); }
    void OnClickDeleteAccount() { AppManager::I().OpenUI("01_Contents/UI/Setting/RES/Bundle/DeleteAccountPopup"); }

private:
    void OnShow() override;
    void ShowPushConsent();
    static void SetVolume(const char* key, float volume);
    // Calls `use` for each battle option and its toggle.
    void ForEachBattleOption(void (*use)(Toggle& toggle, BattleOption& option));

    Ref<Text> txt_uid, txt_server, txt_version;
    Ref<Slider> SFXVolume, BGMVolume, VoiceVolume;
    Ref<Toggle> tog_sleepmode, tog_enemy_damage, tog_team_damage, tog_enemy_hpbar, tog_team_hpbar, tog_hit_effect,
        tog_shake_cam, tog_push_main, tog_push_night;
    std::vector<Ref<Toggle>> tog_frame;
    std::vector<Ref<Object>> devOnlyObjs;
};

void SettingPopup::OnShow() {
    UIBase::OnShow();
    txt_server->text = UserDataManager::I().user_server;
    txt_uid->text = std::to_string(User().uid);
    txt_version->text = GlobalFunces::GetVersionText();
    for (auto& object : devOnlyObjs) object->SetActive(AppManager::I().IsDev);

    // Without a stored value, music starts at -20 decibels, and effects and voices at -10.
    BGMVolume->SetValue(float(Stored().GetFloat("BGMVolume", -20)), true);
    SFXVolume->SetValue(float(Stored().GetFloat("SFXVolume", -10)), true);
    VoiceVolume->SetValue(float(Stored().GetFloat("VOICEVolume", -10)), true);
    // Turns on the toggle whose position equals the stored index: with 1 stored, the three toggles
    // become off, on, off.
    for (int index = 0; auto& toggle : tog_frame) toggle->SetOn(index++ == Stored().GetInt(frameKey, 2), true);
    // ForEachBattleOption takes a plain function pointer, so the lambdas given to it can't capture
    // anything.
    ForEachBattleOption([](Toggle& toggle, BattleOption& option) { toggle.SetOn(option, true); });
    ShowPushConsent();
}

// The engine writes changed settings to disk at most once a second, so dragging the slider doesn't write in every
// frame.
void SettingPopup::SetVolume(const char* key, float volume) {
    // Stored first, because RestoreVolumes receives no volume and has to find the new one in the
    // settings.
    Stored().SetFloat(key, volume);
    SoundManager::I().RestoreVolumes();
}

void SettingPopup::OnChangeFrame(int index) {
    // The order must match tog_frame: index 1 sets 45 frames per second and stores 1. Another
    // entry in tog_frame needs one here too, since at() throws for an index beyond the array.
    constexpr std::array frameRates{30, 45, 60};
    if (index == Stored().GetInt(frameKey, 2)) return;
    Engine::I().targetFrameRate = frameRates.at(size_t(index));
    Stored().SetInt(frameKey, index);
}

void SettingPopup::ForEachBattleOption(void (*use)(Toggle&, BattleOption&)) {
    // A running battle has its own copy of the options.
    BattleOptions stored;
    auto* scene = GameSceneManager::Find();
    // A reference, so that Set reaches the options of the running battle and not a copy. Without a
    // battle it refers to the local set, which ends with this call, so `use` must not keep the
    // option it is given.
    auto& options = scene ? scene->effects.Options() : stored;
    // These pairs serve both directions, showing the options in OnShow and saving them in
    // OnChangeBattleOption. A new option with its toggle only has to be added here to get both.
    use(*tog_sleepmode, options.IsAutoSleep);
    use(*tog_enemy_damage, options.IsShowEnemyDamage);
    use(*tog_team_damage, options.IsShowTeamDamage);
    use(*tog_enemy_hpbar, options.IsShowEnemyHpBar);
    use(*tog_team_hpbar, options.IsShowTeamHpBar);
    use(*tog_hit_effect, options.IsShowHitEffect);
    use(*tog_shake_cam, options.IsShakeCam);
}

void SettingPopup::OnChangeBattleOption() {
    ForEachBattleOption([](Toggle& toggle, BattleOption& option) { option.Set(toggle.on); });
}

void SettingPopup::OnChangeAutoSleep(bool isOn) {
    // Auto sleep is one of the battle options, so it is saved along with them. It has its own
    // handler only for the message.
    OnChangeBattleOption();
    if (isOn) AppManager::I().OpenMsgBox("10분간 행동이 없을 경우 절전모드로 진입합니다.");
}

// Consent to messages at night needs the consent for the day.
void SettingPopup::ShowPushConsent() {
    bool byDay = AuthCtrl::I().PushEnable();
    tog_push_main->SetOn(byDay, true);
    tog_push_night->SetInteractable(byDay);
    // The night toggle stays off without the consent for the day, even if a 1 is still stored for
    // the night.
    tog_push_night->SetOn(byDay && Stored().GetInt(nightPushKey) != 0, true);
}

static void ConfirmWithDate(const std::string& text) {
    auto today = TextPattern::Format("{0:yyyy.MM.dd}", DateTime::Local(Clock::I().Date()));
    AppManager::I().OpenMsgBox(LocalizeHelper::Format(text, today));
}

void SettingPopup::OnChangePushMain(bool isOn) {
    AuthCtrl::I().SetPushEnable(isOn);
    tog_push_night->SetInteractable(isOn);
    if (!isOn) {
        tog_push_night->SetOn(false, true);
        // Withdrawing the consent for the day also withdraws the one for the night. Because 0 is
        // stored, giving the day's consent again only unlocks the night toggle, and the player has
        // to turn it on anew.
        Stored().SetInt(nightPushKey, 0);
    }
    ConfirmWithDate(isOn ? "{0}<br>광고성정보 수신 동의<br>처리 되었습니다."
                         : "{0}<br>광고성정보 수신 거부<br>처리 되었습니다.");
}

void SettingPopup::OnChangePushNight(bool isOn) {
    // Stored as 1 or 0, which ShowPushConsent reads back as on or off.
    Stored().SetInt(nightPushKey, isOn);
    ConfirmWithDate(isOn ? "{0}<br>야간 광고성정보 수신 동의<br>처리 되었습니다."
                         : "{0}<br>야간 광고성정보 수신 거부<br>처리 되었습니다.");
}

void SettingPopup::OnClickUIDCopy() {
    Engine::I().device->SetClipboard(txt_uid->text);
    AppManager::I().OpenGlobalFlowUI("UID 복사 완료", 0.5f);
}

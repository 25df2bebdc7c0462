/*
 * Connects the widgets of the HUD to the battle and to the player's stored choices. OnCreate
 * subscribes to the events, which either push a change into a widget or ask this object for a
 * value, and then draws the first state. Clicks go the other way: they change a member, switch an
 * object or open a screen. The members mAutoSkill, mCamType and mSelectPlayer hold the current
 * choices, and RefreshChoices stores the first two.
 */
#include "game/ui/hud/LobbyManager.h"

#include "engine/ui/Input.h"
#include "game/battle/scene/GameSceneManager.h"
#include "game/battle/units/Player.h"
#include "game/battle/units/UnitView.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/assets/ResourceMgr.h"
#include "game/core/assets/SoundManager.h"
#include "game/core/ui/UILinks.h"
#include "game/net/ArenaCalls.h"
#include "game/net/NetLinks.h"
#include "game/net/PaidFight.h"
#include "game/net/ShopCalls.h"
#include "game/records/Servers.h"
#include "game/ui/hud/SleepMod.h"
#include "game/ui/progress/PipmarkManager.h"
#include "game/ui/social/arena/PvpPopup.h"
#include "game/ui/widgets/LobbyButton.h"
#include "game/userdata/client/PlayerSetting.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/Pictures.h"

namespace {

constexpr PlayerSetting autoSkill{"autoskill", 0}, camType{"camtype", 1};
// The zoom steps are 0 to 2. Cycling and loading both use this number, and a picture is loaded for
// each step, so a new step needs a new picture as well.
constexpr int camTypes = 3;

void SetAllActive(const std::vector<Ref<Object>>& objects, bool active) {
    for (auto& object : objects) object->SetActive(active);
}

// Null outside a battle scene and for a number beyond zoffle to ruzaz. The range is tested before
// the cast, because the numbers come from buttons and events.
Player* UnitOf(int type) {
    auto* scene = GameSceneManager::Find();
    bool isUnit = type >= int(ePlayerType::zoffle) && type <= int(ePlayerType::ruzaz);
    return scene && isUnit ? scene->MyTeam().Get(ePlayerType(type)) : nullptr;
}

}  // namespace

// ---- The start ----

void LobbyManager::OnCreate() {
    // Without user data no listener is added, so none of the events below reaches this object.
    if (!UserDataManager::I().userInfo) return SetActive(false);
    ListenToHeroes();
    ListenToStage();
    UserState::Changed.Add(this, &LobbyManager::Refresh);
    GlobalEvent::RefreshTotalPowerEvent.Add(this, &LobbyManager::Refresh);
    GlobalEvent::CallBuyProductEvent.Add(this, Network::GetFreeProduct);
    // The inner function keeps its own copy of the standings, so it doesn't depend on the
    // handler's argument when it runs.
    NetLinks::ShowArena.Add(this, [](auto& standings) {
        AppManager::I().OpenNext(PvpPopup::path, [standings] { PvpPopup::Open(standings); });
    });
    // Each of the two events runs OpenStartPopups by itself, so that function can be called more
    // than once.
    for (auto* event : {&GameSceneManager::WorldBuilt, &NetLinks::CaughtUp}) event->Add(this, OpenStartPopups);

    // Both settings must be read before RefreshChoices. It writes both members back and would
    // otherwise store their initial values.
    mAutoSkill = autoSkill.Get();
    // A stored step outside the range moves to the nearest end: 7 becomes 2 and -1 becomes 0.
    // RefreshChoices then stores the corrected value.
    mCamType = std::clamp(camType.Get(), 0, camTypes - 1);
    RefreshChoices();
    auto config = AppManager::I().ServerConfigInfo;
    // A missing server configuration counts as no test server, so these objects are hidden then.
    SetAllActive(obj_isQA, config && config->isQA);
    PipmarkManager::I().AskForNotices();
    Refresh();
}

void LobbyManager::ListenToHeroes() {
    // These two handlers return a value to whoever raises the event. They answer from the members
    // and not from the stored settings.
    GlobalEvent::GetAutoSkill.Add(this, [this] { return mAutoSkill; });
    GlobalEvent::GetCamType.Add(this, [this] { return mCamType; });
    GlobalEvent::ChangeTargetPlayer.Add(this, &LobbyManager::ChangeTargetPlayer);
    // Turns the camera back to the hero selected last. If he is dead, ChangeTargetPlayer ignores
    // this.
    GlobalEvent::ChangeTrackingSelectPlayer.Add(this, [this] { ChangeTargetPlayer(mSelectPlayer); });
    // A content with a single hero selects him itself.
    GlobalEvent::SetPlayerSelectUI.Add(this, [this](int index) { mSelectPlayer = index; });
    GlobalEvent::RefreshSkillInfo.Add(this, &LobbyManager::RefreshSkillInfo);
    GlobalEvent::ShowPlayerUI.Add(this, [this](bool show) { SetAllActive(mPlayerUI, show); });
    GlobalEvent::ShowPlayerFaceUI.Add(this, &LobbyManager::ShowPlayerFaceUI);
    GlobalEvent::ShowDamageInfoUI.Add(this, &LobbyManager::ShowDamageInfoUI);
    GlobalEvent::AddContentDamage.Add(this, &LobbyManager::AddContentDamage);
}

void LobbyManager::ListenToStage() {
    GlobalEvent::RefreshStageInfoUI.Add(this, [this](eContentType type, int tid) { mStageInfoUI->SetInfo(type, tid); });
    GlobalEvent::ShowMenuUI.Add(this, &LobbyManager::ShowMenuUI);
    GlobalEvent::MoveContentPlay.Add(this, [this](bool stage, int) {
        // This banner tells of a wave or a boss of the fight that ends.
        stageWavePopup->SetActive(false);
        // A victory in the basic stage isn't celebrated over the start of another mode.
        if (!stage) SetAllActive({stageClearPopup, stageFirstClearPopup}, false);
        mChangeContentEffect->Play(stage);
    });
    GlobalEvent::MoveContentEnd.Add(this, [this](bool stage, int) { mChangeContentEffect->End(stage); });
    GlobalEvent::RewardBoxPlay.Add(this, [this] { rewardBoxAni->Play("PLAY"); });
    GlobalEvent::OpenStageClearFlowUI.Add(this, [this] { stageClearPopup->SetActive(true); });
    GlobalEvent::OpenStageFirstClearFlowUI.Add(this, [this] { stageFirstClearPopup->SetActive(true); });
    GlobalEvent::OpenStageFailedUI.Add(this, &LobbyManager::OpenStageFailedUI);
    GlobalEvent::ShowRoguelikeStartDeck.Add(this, [this] { obj_rg_start->SetActive(true); });
    GlobalEvent::SelectRoguelikeStartPlayer.Add(this, &LobbyManager::SelectRoguelikeStartPlayer);
    GlobalEvent::OpenStageWaveInfoFlowUI.Add(this, [this](int wave) {
        stageWavePopup->SetWave(wave);
        stageWavePopup->SetActive(true);
    });
}

void LobbyManager::Refresh() {
    // The listeners outlive OnCreate, so the user data is tested again at each event.
    if (!UserDataManager::I().userInfo) return;
    for (auto* button : Host().GetAllBelow<LobbyButton>(true)) button->Refresh();
}

// The idle reward is asked for on every call. The notices also need today_login, and the popup for
// returning users needs both today_login and one of the two return types.
void LobbyManager::OpenStartPopups() {
    eUserType type = User().user_type;
    bool returns = type == eUserType::return_user_lv1 || type == eUserType::return_user_lv2;
    if (User().today_login && returns)
        AppManager::I().OpenLater("01_Contents/UI/MainUI/RES/Bundle/Prefab/ReturnUserPopup");
    UILinks::ShowIdleReward();
    if (User().today_login) NetLinks::ShowNotices();
}

// ---- The heroes ----

void LobbyManager::RefreshSkillInfo() {
    // Fetched once, so that all slots are filled from the same party.
    PlayerEquipInfo party = PartyInBattle(true);
    for (auto& slot : mSkillSlot) slot->SetInfo(party);
}

// A negative index shows all heroes, any other only the one at that position, counted from 0. With
// 2, the third slot and the third damage row stay. ChangeTargetPlayer, in contrast, takes the
// number of an ePlayerType.
void LobbyManager::ShowPlayerFaceUI(int index) {
    for (size_t i = 0; i < mSkillSlot.size(); ++i) {
        bool takesPart = index < 0 || int(i) == index;
        mSkillSlot[i]->SetActive(takesPart);
        // at throws if the row is missing, so there must be at least as many damage rows as skill
        // slots.
        playerDmgInfo.at(i)->SetActive(takesPart);
    }
}

void LobbyManager::ChangeTargetPlayer(int index) {
    Player* hero = UnitOf(index);
    // The earlier selection and the camera stay as they are if the new hero is dead or absent.
    if (!hero || hero->IsDead()) return;
    GlobalEvent::SetSelectPlayer(ePlayerType(index));
    // This event comes back to the handler in ListenToHeroes, which stores the index in
    // mSelectPlayer.
    GlobalEvent::SetPlayerSelectUI(index);
    GlobalEvent::ChangeTrackingTarget(&hero->Host());
    // The selection voices must stand in SOUND in the order of the heroes: index 1 plays
    // zoffle_select itself, index 3 the second sound after it.
    SoundManager::I().PlayVOICESKILLOneShot(int(SOUND::zoffle_select) + index - 1);
}

void LobbyManager::OnActivePad() {
    // A paused pad would only react at the next touch, which may be anywhere on the screen.
    if (!GlobalEvent::GetPauseDPad()) GlobalEvent::ActiveDPad(true);
}

// ---- The player's choices ----

void LobbyManager::OnClickCameraZoomInOut(bool zoom) {
    GlobalEvent::ChangeTrackingZoomInOut(zoom ? -1 : 1);
}

void LobbyManager::OnClickCamType() {
    // Goes from 0 to 1 to 2 and back to 0.
    mCamType = (mCamType + 1) % camTypes;
    RefreshChoices();
    GlobalEvent::ChangeCamZoom(mCamType);
}

// Unlike the zoom step, this raises no event. GetAutoSkill returns the new value the next time it
// is asked.
void LobbyManager::OnClickAutoSkill() {
    mAutoSkill = !mAutoSkill;
    RefreshChoices();
}

void LobbyManager::SelectRoguelikeStartPlayer(int player) {
    // Needs a battle scene, because the choice is kept there.
    GameSceneManager::Find()->selectDeck = player;
    obj_rg_start->SetActive(false);
}

// Draws and stores both choices, even if only one has changed. Callers must set the member first.
void LobbyManager::RefreshChoices() {
    btn_auto_skill->SetOn(mAutoSkill, true);
    objAutoSkill->SetActive(mAutoSkill);
    imgCamType->sprite = LoadPicture("01_Contents/UI/MainUI/RES/Bundle/Textures/camera_dot_0", mCamType);
    autoSkill.Set(mAutoSkill);
    camType.Set(mCamType);
}

// The interface stays active and becomes invisible and untouchable, so it is up to date when it returns. With it return
// the units that were hidden for a picture.
void LobbyManager::OnClickHideUI() {
    // The canvas itself remembers whether the HUD is visible, so there is no separate flag. If it
    // can be hit now, this click hides it.
    bool show = !obj_canvas->hittable;
    obj_canvas->hittable = show;
    obj_canvas->alpha = show ? 1 : 0;
    obj_hide_player->SetActive(!show);
    // Closed in both directions, so the HUD doesn't return with an open menu.
    mMainMenu->SetActive(false);
    if (!show) return;
    // These are the numbers of ePlayerType. Outside a battle scene UnitOf returns null for each,
    // and only the HUD comes back.
    for (int type = 1; type <= 5; ++type) {
        if (Player* unit = UnitOf(type)) unit->PlayerView().SetViewSpriteActive(true);
    }
}

void LobbyManager::OnClickHidePlayer(int type) {
    // The state is read from the view, so the toggle stays right after OnClickHideUI has shown all
    // units again.
    if (Player* unit = UnitOf(type)) unit->PlayerView().SetViewSpriteActive(!unit->PlayerView().IsViewSpriteActive());
}

// ---- Menus and screens ----

void LobbyManager::ShowMenuUI(bool show) {
    SetAllActive(obj_hide_menu, show);
    // Showing doesn't reopen the main menu. The choice of the first roguelike unit, however, is
    // closed in both cases.
    if (!show) mMainMenu->SetActive(false);
    obj_rg_start->SetActive(false);
}

void LobbyManager::OnClickMenu() {
    mMainMenu->SetActive(!mMainMenu->IsActive());
}

void LobbyManager::OnClickGuild() {
    UILinks::MoveContents(eLimitContentsType::clan, 0);
}

void LobbyManager::OnClickPvp() {
    UILinks::MoveContents(eLimitContentsType::pvp, 0);
}

void LobbyManager::OnClickMoveShopShortcut(int idx) {
    UILinks::MoveContents(eLimitContentsType::billing, idx);
}

void LobbyManager::OnClickSleepMode() {
    mMainMenu->SetActive(false);
    AppManager::I().OpenUICloseOtherUI(SleepMod::path, UIRootLayer::Screen);
}

void LobbyManager::OnClickAdInspector() {
    AppManager::I().OpenAdInspector();
}

// ---- The course of a fight ----

void LobbyManager::ShowDamageInfoUI(bool show) {
    // Hiding first resets the rows to 0, also when one fight follows another.
    obj_damageInfo->SetActive(false);
    obj_enemyDamageInfo->SetActive(UILinks::CurContent() == eContentType::PvpStage);
    obj_damageInfo->SetActive(show);
}

void LobbyManager::AddContentDamage(ePlayerType type, const BigInteger& damage, bool myTeam) {
    auto& rows = myTeam ? playerDmgInfo : enemyDmgInfo;
    // Type 1 belongs to row 0. Type 0 wraps around to a huge unsigned number, so it fails the test
    // below like a type beyond the list, and its damage is dropped.
    size_t row = size_t(type) - 1;
    if (row < rows.size() && UILinks::CurContent() != eContentType::BasicStage) rows[row]->AddDamage(damage);
}

void LobbyManager::OpenStageFailedUI(bool open) {
    // If the advice for an earlier defeat is still open, this closes it first, so that it is filled again.
    stageFailedPopup->SetActive(false);
    stageFailedPopup->SetActive(open);
    stageFailedBanner->SetActive(open);
    if (open && mMainMenu->IsActive()) CloseMenuOverAdvice();
}

// The menu would hide why the heroes repeat a stage.
void LobbyManager::CloseMenuOverAdvice() {
    mMainMenu->SetActive(false);
    // A finger that was about to press in the menu must not hit what lies behind.
    if (AppManager::I().GetActiveUICount() == 0) Input::I().OnScreenOpened();
}

/*
 * Connects the battlefield with the rest of the game. RunScene creates the player's team and
 * subscribes to the global events, and OnStart then begins building the world. From there on each
 * frame, and what happens to monsters, is passed to the current run, if there is one. The selected
 * hero is kept in mSelectPlayer, which the events change and the camera setup reads. The arena's
 * opponent is built here as well, from the user data that an event has stored before.
 */
#include "game/battle/scene/GameSceneManager.h"

#include "game/battle/map/MainBGCtrler.h"
#include "game/battle/scene/StageCtrlBase.h"
#include "game/battle/scene/TrackingCamera.h"
#include "game/battle/stats/PlayerAttributeController.h"
#include "game/battle/units/Player.h"
#include "game/battle/units/UnitView.h"
#include "game/core/app/AppLinks.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/ui/UILinks.h"
#include "game/net/NetLinks.h"
#include "game/net/PaidFight.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/PresetInfoExtension.h"

// The initializer registers the answer at program start; the variable exists only for that.
// Without a loaded scene the answer is the basic stage.
[[maybe_unused]] static const bool joined = UILinks::CurContent.Answer([] {
    auto* scene = GameSceneManager::Find();
    return scene ? scene->CurContent() : eContentType::BasicStage;
});

// ---- Start and end ----

void GameSceneManager::RunScene() {
    Battlefield::RunScene();
    auto& data = UserDataManager::I();
    // Without a user neither the team nor the listeners exist. That order matters, since many
    // handlers use mMyTeam without a check, and OnStart builds nothing while it is null.
    if (!data.userInfo) return Log::Error("the battle can't begin: nobody is signed in");
    mMyTeam = std::make_unique<Team>(Team::Side::Own, data.userInfo, data.playerAttribute, monsters);
    Listen();
}

void GameSceneManager::OnStart() {
    if (mMyTeam) life.Run(InitWorld());
}

void GameSceneManager::Listen() {
    GlobalEvent::SetSelectPlayer.Add(this, &GameSceneManager::SetSelectPlayer);
    GlobalEvent::CheckDiePlayer.Add(this, &GameSceneManager::CheckDiePlayer);
    GlobalEvent::SetPlayerSelectUI.Add(this, &GameSceneManager::SelectPlayerEffect);
    GlobalEvent::RefreshPlayerSelectUI.Add(this, [this] { SelectPlayerEffect(int(mSelectPlayer)); });
    GlobalEvent::RefreshRuzazStat.Add(this, [this] { mMyTeam->RefreshRuzazStat(); });
    // Either event may mean that the active party is no longer the one on the field;
    // FieldActiveParty compares the two.
    for (auto* event : {&GlobalEvent::RefreshBasicStagePresetInfo, &NetLinks::CaughtUp})
        event->Add(this, [this] { life.Run(FieldActiveParty()); });
    GlobalEvent::ChangeContent.Add(this, &GameSceneManager::ChangeContent);
    GlobalEvent::IsPossibleChangeContent.Add(
        this, [this] { return mCurContent == eContentType::BasicStage && !mMyTeam->User().IsBossBasicStage; });
    AppLinks::IsBattlefieldBusy.Add(this,
                                    [this] { return mIsChangeContent || mCurContent != eContentType::BasicStage; });
    // Only stored here. CreateEnemyPlayer picks it up when the arena needs it.
    NetLinks::OpponentFound.Add(this, [this](Shared<UserInfoClient> opponent) { enemyInfo = std::move(opponent); });
    // The warning about missing pierce or defence is updated.
    PlayerAttributeController::PierceOrDefenceChanged.Add(this, [this] {
        if (mStageCtrl) mStageCtrl->UpdateNeedStatUI();
    });
    GlobalEvent::ExitContent.Add(this, [this] {
        // The local copy keeps the run alive until its own method has returned, even if mStageCtrl
        // changes meanwhile.
        if (auto run = mStageCtrl) run->ExitContent();
    });
}

void GameSceneManager::OnUpdate() {
    float seconds = Clock::I().Delta();
    // Held for the whole frame, for the same reason as in ExitContent. Nothing advances while the
    // clock stands still or between two runs.
    auto run = mStageCtrl;
    if (seconds <= 0 || !run) return;
    mMyTeam->UpdateBuff(seconds);
    if (mEnemyTeam) mEnemyTeam->UpdateBuff(seconds);
    run->Tick(seconds);
}

// The units are destroyed with the scene. The teams must exist until then, because the units still use them.
void GameSceneManager::OnDestroyed() {
    // The pending return and the run are stopped before the base class takes the field down, so
    // that neither acts on units that are going.
    mWayBack.End();
    if (mStageCtrl) mStageCtrl->Dispose();
    Battlefield::OnDestroyed();
}

// ---- The field ----

void GameSceneManager::ChangeMapInfo(int type) {
    mapInfo = MapInfo::Of(type);
    // Only the limits change. The units stay where they are, whereas StartRun places them anew.
    mMyTeam->SetMapLimits(mapInfo);
}

void GameSceneManager::TakeDamageMonster(Monster& monster, const BigInteger& damage) {
    // Between two runs there is nobody to count the blow.
    if (mStageCtrl) mStageCtrl->TakeDamageMonster(monster, damage);
}

void GameSceneManager::DyingMonster(Monster& monster) {
    if (mStageCtrl) mStageCtrl->DyingMonster(monster);
}

// ---- The selected hero ----

void GameSceneManager::SetSelectPlayer(ePlayerType type) {
    // Relies on the heroes standing together in ePlayerType, from zoffle to quillo. A dead hero
    // can't be selected; values outside that range are taken without a check.
    bool isHero = type >= ePlayerType::zoffle && type <= ePlayerType::quillo;
    if (!isHero || !mMyTeam->IsDead(type)) mSelectPlayer = type;
}

void GameSceneManager::CheckDiePlayer(ePlayerType type) {
    // The death of another hero leaves the selection alone. Otherwise it passes to the first hero
    // still alive, and stays as it is when there is none.
    if (type != mSelectPlayer) return;
    for (Player* hero : mMyTeam->Heroes()) {
        if (hero->IsDead()) continue;
        mSelectPlayer = hero->playerType;
        return GlobalEvent::ChangeTargetPlayer(int(mSelectPlayer));
    }
}

void GameSceneManager::SelectPlayerEffect(int selected) {
    // At most one hero keeps the mark; a number that is no hero's removes it from them all.
    for (Player* hero : mMyTeam->Heroes()) hero->PlayerView().ShowSelect(int(hero->playerType) == selected);
}

// The basic stage is fought by the active party. Content modes have parties of their own.
Task<> GameSceneManager::FieldActiveParty() {
    co_await Until([this] { return !mIsChangeContent; });
    UserInfoClient& user = mMyTeam->User();
    // Checked after the wait, because the transition may have led into a content mode.
    if (mCurContent != eContentType::BasicStage) co_return;
    // With an unchanged party the stage would be restarted for nothing.
    if (PresetInfoExtension::GetPlayerEquipInfo(user, -1) == mMyTeam->Party()) co_return;
    ChangeContent(eContentType::BasicStage, user.userStageInfo.cur_stage_id, true, true);
}

// ---- The arena's opponent ----

// If the opponent lacks the main preset that he defends with, creates five from what he has equipped.
static void GiveDefaultPresets(UserInfoClient& opponent) {
    constexpr int presetCount = 5;
    // Works on the opponent's own data, so a second call finds the preset and adds nothing.
    if (FindHeld<MainPreset>(opponent, opponent.pvpInfo.preset)) return;

    Records<PresetInfo> firsts;
    // Each main preset refers to number 0 of these four kinds. The equipment and artifact presets
    // with that number are added below.
    for (ePresetType kind :
         {ePresetType::player, ePresetType::title, ePresetType::ruzaz_equipment, ePresetType::artifact})
        firsts.push_back(std::make_shared<PresetInfo>(PresetInfo{kind, 0}));
    for (int idx = 0; idx < presetCount; ++idx) {
        // Numbers start at 0 and names at 1: index 3 is called "4".
        opponent.userPresetInfo.presets.push_back(
            std::make_shared<MainPreset>(MainPreset{idx, std::to_string(idx + 1), firsts}));
    }

    opponent.userRuzazEquipmentInfo.presets.push_back(
        std::make_shared<RuzazEquipmentPreset>(RuzazEquipmentPreset{0, opponent.equipRuzazEquipmentInfosNew.Items()}));
    auto worn = Find(opponent.equipArtifactPresetInfos, [](auto& preset) { return preset->preset_idx == 0; });
    // An opponent without a worn set gets an empty one, so that the reference still leads
    // somewhere.
    opponent.userArtifactInfo.presets.push_back(worn ? worn : std::make_shared<EquipArtifactPresetInfo>());
}

Task<> GameSceneManager::CreateEnemyPlayer() {
    // The mirror image of the `arena` places: the heights are equal, and each pair of x values
    // adds up to about 1.54, as -9.47 and 11.01 do. If one side is moved, the other has to follow.
    constexpr EntryPlaces places{
        {{11.01f, -104.4f}, {10.51f, -97.1f}, {17.81f, -102}, {17.21f, -97.5f}, {14.01f, -101}}};
    // A copy of the pointer, since enemyInfo may be replaced while the units are being created.
    auto user = enemyInfo;
    if (!user) throw std::runtime_error("the arena has no opponent");
    GiveDefaultPresets(*user);
    mEnemyTeam =
        std::make_unique<Team>(Team::Side::Opponent, user, UserDataManager::makePlayerAttribute(user), monsters);
    co_await mEnemyTeam->CreatePlayer(user->pvpInfo.preset);

    mEnemyTeam->InitPlayer(places, eFSMType::Pvp, mapInfo);
    // They stand still until StageCtrlBase::HoldTeam releases both teams together.
    mEnemyTeam->PausePlayerFSM(true);
    mEnemyTeam->opponent = mMyTeam.get();
    mMyTeam->opponent = mEnemyTeam.get();
}

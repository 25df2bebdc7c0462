#include "game/ui/progress/ScenarioManager.h"

#include "game/battle/scene/GameSceneManager.h"
#include "game/core/app/AppManager.h"
#include "game/net/NetLinks.h"
#include "game/ui/progress/ScenarioPopup.h"
#include "game/ui/progress/SynopsisStepManager.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/UserInfoExtension.h"

void ScenarioManager::OnCreate() {
    GameSceneManager::WorldBuilt.Add(this, &ScenarioManager::Begin);
    NetLinks::QuestClaimed.Add(this, PlayScenario);
}

void ScenarioManager::Begin() {
    auto user = UserDataManager::I().userInfo;
    if (!user) return;
    auto* synopsis = user->synopsis
                         ? nullptr
                         : AppManager::I().OpenUI<SynopsisStepManager>(
                               "01_Contents/UI/Synopsis/RES/Bundle/SynopsisPopup", false, UIRootLayer::Screen);
    if (!synopsis) return PlayScenario();
    synopsis->SetCompleteCallback({this, [] { PlayScenario(); }});
}

void ScenarioManager::PlayScenario() {
    auto& user = User();
    if (int step = UserInfoExtension::GetMainQuestStep(user); user.scenario < step) ScenarioPopup::Play(step);
}

void ScenarioManager::PlayPvpScenario() {
    ScenarioPopup::Play(ScenarioPopup::arenaIntroduction);
}

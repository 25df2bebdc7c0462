/*
 * Decides at two moments whether a story is due: when the world has been built and when a quest
 * has been claimed. A player without the synopsis gets it first, and its completion leads on to
 * the dialogue.
 */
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
    if (user->synopsis) return PlayScenario();
    static constexpr const char* path = "01_Contents/UI/Synopsis/RES/Bundle/SynopsisPopup";
    AppManager::I().OpenLater(path, [] {
        auto* synopsis = AppManager::I().OpenUI<SynopsisStepManager>(path, false, UIRootLayer::Screen);
        // If the synopsis can't be opened, the dialogue is tried at once, so the story doesn't
        // stall.
        synopsis ? synopsis->SetCompleteCallback(PlayScenario) : PlayScenario();
    });
}

void ScenarioManager::PlayScenario() {
    auto& user = User();
    // With scenario 3 and step 5, story 5 is queued and 4 is skipped; with scenario 5 nothing
    // happens.
    int step = UserInfoExtension::GetMainQuestStep(user);
    // Several quests can be claimed before the first story opens.
    if (user.scenario < step)
        AppManager::I().OpenLater(fmt::format("story {}", step), [step] { ScenarioPopup::Play(step); });
}

void ScenarioManager::PlayPvpScenario() {
    ScenarioPopup::Play(ScenarioPopup::arenaIntroduction);
}

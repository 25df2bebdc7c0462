/*
 * Checks every frame until no content change is running and the basic stage is current, then
 * requests the change to the paid fight.
 */
#include "game/ui/social/PaidFight.h"

#include "game/battle/scene/GameSceneManager.h"
#include "game/core/app/GlobalEvent.h"

static Task<> EnterWhenFree(GameSceneManager* scene, eContentType type, int tid) {
    while (scene->IsChangeContent() || scene->CurContent() != eContentType::BasicStage) co_await NextFrame();
    GlobalEvent::ChangeContent(type, tid, true, true);
}

void StartPaidFight(eContentType type, int tid) {
    // The wait belongs to the scene's life, not to a screen. Without a scene, nothing is started.
    if (auto* scene = GameSceneManager::Find()) scene->life.Run(EnterWhenFree(scene, type, tid));
}

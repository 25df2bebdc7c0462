#include "game/core/app/AppManager.h"

#include "engine/ui/Input.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/app/SceneManagerBase.h"

void AppManager::Init() {}

void AppManager::OnStart() {}

void AppManager::OnLateUpdate() {
    if (Input::I().IsHeld()) GlobalEvent::OnTouchEvent();
}

// ---- Scene managers ----

void AppManager::SetSceneMgr(const ComponentClass& type, bool runScene) {
    for (Scene* scene : World::I().Scenes()) {
        for (auto& root : scene->Roots()) {
            for (auto* manager : root->GetAllBelow<SceneManagerBase>()) {
                if (!manager->Class().Is(type)) continue;
                mSceneMgrs[&type] = manager;
                if (runScene) manager->RunScene();
                return;
            }
        }
    }
}

SceneManagerBase* AppManager::GetSceneMgr(const ComponentClass& type) const {
    auto found = mSceneMgrs.find(&type);
    return found == mSceneMgrs.end() ? nullptr : found->second.Get();
}

void AppManager::RemoveSceneMgr(const SceneManagerBase& manager) {
    std::erase_if(mSceneMgrs, [&](auto& entry) { return entry.second == &manager; });
}

void AppManager::DeleteAllSceneManager() {
    mSceneMgrs.clear();
}

// ---- Game time ----

void AppManager::GamePause() {
    float& timeScale = World::I().clock.timeScale;
    // Whoever pauses a paused game must not take the standstill for its pace.
    if (!mOldTimeScale) mOldTimeScale = timeScale;
    timeScale = 0;
}

void AppManager::GameResume() {
    if (mOldTimeScale) World::I().clock.timeScale = *mOldTimeScale;
    mOldTimeScale.reset();
}

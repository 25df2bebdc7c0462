// Changes the main scene. The way leads through the empty scene Clear, so that everything of the old scene is gone before
// the new one comes.
#pragma once

#include "game/core/app/MonoSingleton.h"
#include "game/core/app/SceneDefine.h"

class SceneController : public MonoSingleton<SceneController> {
    COMPONENT(SceneController)

public:
    // Loads a scene that ships with the program. In additive mode it replaces the active scene.
    void LoadSceneForBuiltin(const std::string& loadSceneName, LoadMode loadMode, bool isClear);
    // Loads a scene out of its bundle; throws std::out_of_range for one that has none. Where the download lacks it,
    // a message leads back to the patch scene.
    void LoadSceneForBundle(const std::string& loadSceneName, LoadMode loadMode, bool isClear);

    void SetActiveScene(const std::string& name) { World::I().SetActiveScene(name); }
    Scene& GetActiveScene() const { return World::I().ActiveScene(); }
    // The name of the scene that is being loaded.
    const std::string& LoadTargetScene() const { return mLoadTargetScene; }

private:
    void Init() override;
    void OnSceneLoaded(Scene& scene, LoadMode mode);
    void LoadTarget(LoadMode mode);

    std::string mLoadTargetScene;
    bool mIsBundle = false;
};

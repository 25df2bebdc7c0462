// The manager of one scene. The application root finds it when the scene has loaded, registers it and lets it run; it
// leaves the registry when it is destroyed.
#pragma once

#include "engine/draw/Camera.h"

class SceneManagerBase : public Component {
    COMPONENT(SceneManagerBase, mMainCam)

public:
    virtual Camera* MainCam() const { return mMainCam ? mMainCam->Get() : nullptr; }
    // Where the main camera stands; null before the scene runs.
    virtual Object* MainCamTF() const { return mWorldMainCamTF.Get(); }

    // Starts the work of the scene, once the manager is registered.
    virtual void RunScene();

protected:
    void OnDestroyed() override;

    std::optional<Ref<Camera>> mMainCam;
    Ref<Object> mWorldMainCamTF;
};

// The manager of the empty scene that is loaded between two main scenes.
class ClearSceneManager : public SceneManagerBase {
    COMPONENT(ClearSceneManager)
};

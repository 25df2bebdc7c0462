// The manager of the scene in which the heroes fight.
#pragma once

#include "engine/ui/Text.h"
#include "game/core/app/SceneManagerBase.h"

class GameSceneManager : public SceneManagerBase {
    COMPONENT(GameSceneManager, txt_name)

public:
    void RunScene() override;

private:
    // Whose heroes they are.
    Ref<Text> txt_name;
};

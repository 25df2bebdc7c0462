// The title picture behind the patch and login scenes. Each scene has its own copy, but all animate by the game's
// clock, so nothing in the picture jumps when the scene changes.
#pragma once

#include "engine/animate/Animator.h"

class TitlePicture : public Component {
    COMPONENT(TitlePicture, animator)

private:
    void OnStart() override;

    Ref<Animator> animator;
};

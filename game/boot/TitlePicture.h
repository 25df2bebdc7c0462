// The picture behind the way into the game. Scene after scene shows it anew, but to the player it is one picture: it goes
// by the game's clock, so that nobody and nothing in it jumps when the scene changes.
#pragma once

#include "engine/animate/Animator.h"

class TitlePicture : public Component {
    COMPONENT(TitlePicture, animator)

private:
    void OnStart() override;

    Ref<Animator> animator;
};

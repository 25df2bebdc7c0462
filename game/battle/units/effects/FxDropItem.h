// Items that lie on the field to be picked up.
#pragma once

#include "game/battle/units/effects/FxBase.h"

// What a monster of the basic stage leaves. It flies to the butler once the stage is cleared, and is purely visual: the
// reward comes from the server.
class FxDropItem : public Component {
    COMPONENT(FxDropItem, mMoveSpeed)

public:
    // Shows the state DEATHDROPITEM<kind>.
    void Play(int kind);

private:
    void OnFixedUpdate() override;

    float mMoveSpeed = 40;
};

// A card of the card event, which counts when the butler touches it.
class FxEventDropItem : public Component {
    COMPONENT(FxEventDropItem)

public:
    // Shows the state CARDITEM<kind>.
    void Play(int kind);

private:
    void OnTriggerEnter(Collider& other) override;

    int tid = 0;
};

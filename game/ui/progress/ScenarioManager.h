// Tells the story: the synopsis once to a new player, and a dialogue when the main quest gets to a step that has lines.
// Each counts as told only when the server knows; until then it comes again with every start and every claim.
#pragma once

#include "engine/object/Component.h"

class ScenarioManager : public Component {
    COMPONENT(ScenarioManager)

public:
    // The dialogue of the main quest's step, unless it was told.
    static void PlayScenario();
    // The arena's introduction, of which the server isn't told.
    static void PlayPvpScenario();

private:
    void OnCreate() override;
    void Begin();
};

// Tells the story: the synopsis once to a new player, and a dialogue when the main quest gets to a step that has lines.
// Each counts as seen only once the server has stored that; until then it is shown again at every start and every
// claim.
#pragma once

#include "engine/object/Component.h"

class ScenarioManager : public Component {
    COMPONENT(ScenarioManager)

public:
    // Plays the dialogue of the current main quest step, unless it has been seen.
    static void PlayScenario();
    // Plays the arena's introduction. This isn't reported to the server.
    static void PlayPvpScenario();

private:
    void OnCreate() override;
    void Begin();
};

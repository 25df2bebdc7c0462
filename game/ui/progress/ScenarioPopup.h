#pragma once

#include "engine/animate/Animator.h"
#include "engine/ui/Text.h"
#include "game/tables/TextTables.h"
#include "game/ui/progress/StoryScreen.h"

// A dialogue, line by line: who speaks, and what. A line can't be passed over in its first second.
class ScenarioPopup : public StoryScreen {
    COMPONENT(ScenarioPopup, obj_script, obj_next, ani_player, txt_name, txt_script)
    ACTIONS(ScenarioPopup, OnClickNext, OnClickSkip)

public:
    // The step under which the dialogue that introduces the arena is filed.
    static constexpr int arenaIntroduction = 10'000'000;

    static constexpr const char* path = "01_Contents/UI/Synopsis/RES/Bundle/ScenarioPopup";
    static void Play(int step);

    void OnClickNext();
    void OnClickSkip();
    // The back key.
    void CloseUI() override {
        if (obj_next->IsActive()) OnClickSkip();
    }
    void Leave() override { SetActive(false); }

private:
    void SetInfo(const tc_scenario_script& tc);
    Task<> Reveal();
    void EndScenario();

    Ref<Object> obj_script, obj_next;
    Ref<Animator> ani_player;
    Ref<Text> txt_name, txt_script;

    std::vector<Shared<const tc_scenario_script>> lst;
    size_t index = 0;
    Scope mReveal;
};

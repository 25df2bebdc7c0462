// A button that selects one of the four heroes. It shows his level on this page, and a red dot while the next level is
// affordable.
#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "game/userdata/queries/Pictures.h"
#include "game/userdata/queries/UserInfoExtension.h"

class HeroLevelButton : public Button {
    COMPONENT(HeroLevelButton, prefix, img_hero, txt_name, txt_level, obj_pipmark)

public:
    // The click action receives the hero's number.
    void SetInfo(ePlayerType hero, const std::string& level, bool isChosen, bool isReady) {
        Host().name = fmt::format("{}_{}", prefix, NameOf(hero));
        argument = std::to_string(int(hero));
        selected = isChosen;
        img_hero->sprite = LoadIcon("icon_player_", int(hero) * 1000);
        txt_name->text = UserInfoExtension::GetPlayerName(hero);
        txt_level->text = level;
        obj_pipmark->SetActive(isReady);
    }

private:
    // The start of the object's name: "limit" gives limit_zoffle, limit_dorvik, ...
    std::string prefix;
    Ref<Image> img_hero;
    Ref<Text> txt_name, txt_level;
    Ref<Object> obj_pipmark;
};

// One of the four heroes to choose from, with his level in what the page raises and a dot while the next one can be paid.
#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "game/userdata/queries/Pictures.h"
#include "game/userdata/queries/UserInfoExtension.h"

class HeroLevelButton : public Button {
    COMPONENT(HeroLevelButton, prefix, img_hero, txt_name, txt_level, obj_pipmark)

public:
    // Its click is given the hero's number.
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
    // With "limit" it is named limit_zoffle, limit_dorvik, ...
    std::string prefix;
    Ref<Image> img_hero;
    Ref<Text> txt_name, txt_level;
    Ref<Object> obj_pipmark;
};

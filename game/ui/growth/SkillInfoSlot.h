// What a skill is and does: its picture, its name, its cool-down and its description with the skill's number in it.
#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

struct tc_skill;

class SkillInfoSlot : public Component {
    COMPONENT(SkillInfoSlot, img_icon, text_name, text_cooltime, text_desc)

public:
    void SetInfo(const tc_skill& skill);

private:
    Ref<Image> img_icon;
    Ref<Text> text_name, text_cooltime, text_desc;
};

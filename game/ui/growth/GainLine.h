// What something gives, a line for each stat: how much now, and in green how much after the next level.
//
//     <GainList id="gains"/>      gains->SetItems({Gain::Of(row->Stat(level), row->Stat(level + 1))});
#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Repeater.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiLayout.h"
#include "game/tables/StatGain.h"

// What is left out doesn't show.
struct Gain {
    // Before the name: "장착 효과", "Lv.10".
    std::string tag;
    SpritePtr icon;
    std::string name, now, next;
    // It doesn't count yet.
    bool isLocked = false;
    // What a tap on the line tells.
    std::string tip;

    // No next value shows where it is the same, as at the top. The stat 0 reads "없음".
    static Gain Of(StatGain now, StatGain next, std::string tag = {});
    static Gain Of(StatGain now, std::string tag = {}) { return Of(now, now, std::move(tag)); }
    // The same line, whatever its values.
    bool operator==(const Gain& other) const { return tag == other.tag && name == other.name; }
};

class GainLine : public Component {
    COMPONENT(GainLine, txt_tag, img_icon, txt_name, txt_now, txt_next, obj_locked)

public:
    void SetInfo(const Gain& gain);

private:
    Ref<Text> txt_tag, txt_name, txt_now, txt_next;
    Ref<Image> img_icon;
    Ref<Object> obj_locked;
};

class GainList : public Repeater {
    COMPONENT(GainList)

public:
    void SetItems(const std::vector<Gain>& gains);
};

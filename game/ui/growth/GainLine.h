// A list of the stats that something gives, one line each: the current value, and in green the value at the next level.
//
//     <GainList id="gains"/>      gains->SetItems({Gain::Of(row->Stat(level), row->Stat(level + 1))});
#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Repeater.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiLayout.h"
#include "game/tables/StatGain.h"

// The content of one line. Empty fields aren't shown.
struct Gain {
    // Before the name: "장착 효과", "Lv.10".
    std::string tag;
    SpritePtr icon;
    std::string name, now, next;
    // The stat isn't unlocked yet.
    bool isLocked = false;
    // The tooltip shown when the line is tapped.
    std::string tip;

    // The next value is left out if it equals the current one, as at the maximum level. The stat 0 reads "없음".
    static Gain Of(StatGain now, StatGain next, std::string tag = {});
    static Gain Of(StatGain now, std::string tag = {}) { return Of(now, now, std::move(tag)); }
    // Compares identity, not values, so that a redraw keeps the line's cell.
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

// One line of a list of stats: a name, and in green what is added to it. An AbilityList is a few of them below each other.
#pragma once

#include "engine/ui/Repeater.h"
#include "engine/ui/Text.h"
#include "game/tables/StatGain.h"

// What such a line says, in the player's language.
struct Ability {
    std::string name, value;

    Ability(eUserStatType statType, double value);
    Ability(const std::string& statName, const std::string& value);
    // A sentence without a value.
    explicit Ability(std::string desc) : name(std::move(desc)) {}
    bool operator==(const Ability&) const = default;
};

std::vector<Ability> AbilitiesOf(const StatGains& gains);

class AbilitySlot : public Component {
    COMPONENT(AbilitySlot, txt_stat_name, txt_desc)

public:
    void SetInfo(const Ability& ability);

private:
    Ref<Text> txt_stat_name, txt_desc;
};

class AbilityList : public Repeater {
    COMPONENT(AbilityList)

public:
    void SetItems(const std::vector<Ability>& abilities);
};

/*
 * Turns stat gains into lines of text and shows them in a list. AbilitiesOf makes an Ability of
 * each gain; its constructor looks up the name and formats the value, and AbilityList::SetItems
 * copies both strings into a slot.
 */
#include "game/ui/widgets/AbilitySlot.h"

#include "game/core/ui/LocalizeHelper.h"
#include "game/userdata/queries/UserInfoExtension.h"

// Expects a value that is already formatted and has no sign: "5%" becomes
// "<color=green>+5%</color>".
static std::string AsGain(const std::string& value) {
    return "<color=green>+" + value + "</color>";
}

Ability::Ability(eUserStatType statType, double value)
    : name(UserInfoExtension::GetStatName(statType)), value(AsGain(UserInfoExtension::GetStatValue(statType, value))) {}

Ability::Ability(const std::string& statName, const std::string& value)
    : name(LocalizeHelper::GetText(statName)), value(AsGain(value)) {}

std::vector<Ability> AbilitiesOf(const StatGains& gains) {
    std::vector<Ability> abilities;
    for (auto [type, value] : gains) abilities.emplace_back(type, value);
    return abilities;
}

void AbilitySlot::SetInfo(const Ability& ability) {
    txt_stat_name->text = ability.name;
    txt_desc->text = ability.value;
}

void AbilityList::SetItems(const std::vector<Ability>& abilities) {
    Show<AbilitySlot>(abilities, [](AbilitySlot& slot, const Ability& ability) { slot.SetInfo(ability); });
}

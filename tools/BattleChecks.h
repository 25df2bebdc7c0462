// Checks the content for faults that would stall a fight or end it with an error.
#pragma once

#include "engine/object/Object.h"
#include "tools/tables/Sheet.h"

// Adds a line for each row of heroes, buffs and maps that the battle can't work with.
void CheckBattleTables(const Sheets& sheets, std::vector<std::string>& errors);

// What is wrong with the clips and the spawn markers of an element of a template.
std::vector<std::string> BattleFaultsOf(const Object& object);

// Helpers shared by the upgrade calls.
#pragma once

#include "game/tables/LevelPrice.h"
#include "server/Caller.h"

// Charges for `count` levels, or for as many as remain, and adds them. Returns how many were bought.
int BuyLevels(Caller& caller, const LevelPrice& price, int& level, int count, eResult atTop);

// Takes the copies that a step needs from `held`. An empty `need` means that the maximum is reached.
void UseCopies(auto& held, const auto& need, eResult atTop, eResult tooFew) {
    auto copies = *Require(need, atTop);
    Require(held >= copies, tooFew);
    held -= copies;
}

// Rolls a chance given out of 10,000.
bool Succeeds(Caller& caller, int chance);

// Refuses the call unless `type` is one of the four heroes.
void RequireHero(ePlayerType type);

// The player's preset with this number, and the one that is in use.
template <class Preset>
Shared<Preset> PresetOf(const UserInfo& user, int index) {
    return Require(FindHeld<Preset>(user, index), eResult::invalid_request);
}
template <class Preset>
Shared<Preset> ActivePreset(const UserInfo& user, const Presets<Preset>& presets) {
    return PresetOf<Preset>(user, presets.activePresetID);
}

inline std::array<int, 4> CardsOf(const PlayerEquipInfo& party) {
    return {party.zoffle, party.dorvik, party.pelmora, party.quillo};
}

// Which preset of each kind a player has in use. A content mode swaps in its own presets, and those of the basic stage
// are restored afterwards. The heroes' stats update automatically.
#pragma once

#include <map>

#include "game/util/Enums.h"

struct UserInfoClient;

class ActivePresets {
public:
    static ActivePresets InUse(UserInfoClient& user);
    // The presets that main preset `idx` selects; empty if the player has no such main preset.
    static ActivePresets OfMainPreset(const UserInfoClient& user, int idx);

    // Activates these presets without announcing the change in power. Other kinds of preset stay as they are.
    void Apply(UserInfoClient& user) const;
    // Copies the player's active presets into this set, except those that the mode activated (`ofMode`). A kind that
    // the player has switched since is removed from `ofMode`.
    void TakeChosen(UserInfoClient& user, ActivePresets& ofMode);

private:
    std::map<ePresetType, int> mIds;
};

// If the opponent lacks the main preset that he defends with, creates five from what he has equipped.
void GiveDefaultPresets(UserInfoClient& opponent);

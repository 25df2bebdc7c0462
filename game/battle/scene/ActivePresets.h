// Which preset of each kind a player has in use. A content mode puts its own in their place, and the basic stage gets
// its back afterwards. The heroes' stats follow by themselves.
#pragma once

#include <map>

#include "game/core/util/Enums.h"

struct UserInfoClient;

class ActivePresets {
public:
    static ActivePresets InUse(UserInfoClient& user);
    // Those that a main preset names; none when the player has no such preset.
    static ActivePresets OfMainPreset(const UserInfoClient& user, int idx);

    // Puts them in use, without a word about the power that this gives or takes. Other kinds stay as they are.
    void Apply(UserInfoClient& user) const;
    // Takes over those that the player has in use, but for the ones that a mode has put there. A kind that he
    // has chosen is the mode's no longer.
    void TakeChosen(UserInfoClient& user, ActivePresets& ofMode);

private:
    std::map<ePresetType, int> mIds;
};

// An opponent who has no main preset of the number that he defends with gets five, made of what he wears.
void GiveDefaultPresets(UserInfoClient& opponent);

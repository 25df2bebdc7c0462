// Two ranking boards in the same place, one for clans and one for the members of a clan. The one asked last is shown.
//
//     <ClanBoards id="boards" template="ClanBoards" grow="1"/>
#pragma once

#include "game/ui/social/ranking/RankingBoard.h"

class ClanBoards : public Component {
    COMPONENT(ClanBoards, clans, members)

public:
    using Needs = RectTransform;

    // Ranks all clans, with the player's own pinned. `prev` asks for last week.
    void AskForClans(eClanRankType type, bool prev);
    // Ranks the members that the call of `send` answers with, with the player pinned.
    void AskForMembers(auto send) {
        clans->SetActive(false);
        members->SetActive(true);
        members->Ask(send);
    }

private:
    Ref<RankingBoard> clans, members;
};

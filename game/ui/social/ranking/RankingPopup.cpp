#include "game/core/ui/ToggleCategory.h"
#include "game/core/ui/UIBase.h"
#include "game/net/RankCalls.h"
#include "game/ui/social/ranking/RankingBoard.h"

// The permanent rankings of all players, one tab for each of `rankTypes`, and a last tab with the daily stage reward.
class RankingPopup : public UIBase {
    COMPONENT(RankingPopup, toggles, rankTypes, rankingGroup)
    ACTIONS(RankingPopup, ToggleOnValueChanged, RankingShortcut)

public:
    void ToggleOnValueChanged(int index) {
        rankingGroup->SetActive(true);
        auto type = rankTypes.at(size_t(index));
        rankingGroup->Ask([type] { return Network::SendRankListInfo(type, 0, RankingBoard::length); });
    }
    // Opens the ranking of this eRankType, or the first one if it has no tab.
    void RankingShortcut(int rankType) {
        auto found = std::ranges::find(rankTypes, eRankType(rankType));
        toggles->ToggleChanged(found == rankTypes.end() ? 0 : int(found - rankTypes.begin()));
    }

private:
    Ref<ToggleController> toggles;
    std::vector<eRankType> rankTypes;
    Ref<RankingBoard> rankingGroup;
};

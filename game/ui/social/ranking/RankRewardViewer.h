// The table of what each band of ranks is paid, for the rows of any table with RANK_MIN, RANK_MAX and Rewards().
//
//     <RankRewardViewer id="bands" template="01_Contents/UI/Ranking/RES/Bundle/RankRewardViewer" grow="1"/>
//
//     bands->SetBands(TableMgr::GetAllList<tc_clan_raid_rank_reward>(), myRank);
//
// Bands read "1", "4-10" and "11-". A template may word them differently:
//
//     oneForm="{0}위" spanForm="{0}위 ~ {1}위" openForm="{0}위 ~"
#pragma once

#include "engine/ui/RectTransform.h"
#include "game/records/Rewards.h"

class RankRewardViewer : public Component {
    COMPONENT(RankRewardViewer, oneForm, spanForm, openForm, scrollView)

public:
    using Needs = RectTransform;

    struct Band {
        int first = 0, last = 0;
        std::string label;
        std::vector<RewardInfo> rewards;
        bool isOwn = false;

        // The same band, whether or not it is marked.
        bool operator==(const Band& other) const { return first == other.first && last == other.last; }
    };

    // Marks the band that holds `ownRank`, if any. The list scrolls only when that is another band than before.
    void SetBands(const auto& rows, int64_t ownRank = 0) {
        std::vector<Band> bands;
        for (auto& row : rows) bands.push_back({row->RANK_MIN, row->RANK_MAX, "", row->Rewards()});
        Show(std::move(bands), ownRank);
    }

private:
    void Show(std::vector<Band> bands, int64_t ownRank);

    // For a single rank, for a span, and for the last band, which has no end.
    std::string oneForm = "{0}", spanForm = "{0}-{1}", openForm = "{0}-";
    Ref<Object> scrollView;
};

/*
 * Turns bands of ranks into labelled rows and scrolls to the player's own. Show completes the
 * label and the mark of each band that SetBands collected, then hands the bands to the list, whose
 * adapter fills a RankRewardSlot for each.
 */
#include "game/ui/social/ranking/RankRewardViewer.h"

#include "game/core/ui/LocalizeHelper.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/userdata/queries/RankInfoExtension.h"

// A range of ranks with its rewards. The first three ranks have medals if they are ranges of their own.
class RankRewardSlot : public Component {
    COMPONENT(RankRewardSlot, img_rank, txt_rank_name, listAdapter, obj_own)

public:
    void SetInfo(const RankRewardViewer::Band& band) {
        bool hasMedal = band.first == band.last && band.first >= 1 && band.first <= 3;
        img_rank->SetActive(hasMedal);
        if (hasMedal) img_rank->sprite = RankInfoExtension::GetRankingEmblemSprite(band.first);
        txt_rank_name->text = band.label;
        listAdapter->SetItems(band.rewards);
        obj_own->SetActive(band.isOwn);
    }

private:
    Ref<Image> img_rank;
    Ref<Text> txt_rank_name;
    Ref<RewardRow> listAdapter;
    Ref<Object> obj_own;
};

LIST_ADAPTER(RankRewardSlotListAdapter, RankRewardViewer::Band, RankRewardSlot);

// The index of the range that contains the player's rank; 0 if there is none.
static int OwnIndex(const std::vector<RankRewardViewer::Band>& bands) {
    auto own = std::ranges::find_if(bands, &RankRewardViewer::Band::isOwn);
    return own == bands.end() ? 0 : int(own - bands.begin());
}

void RankRewardViewer::Show(std::vector<Band> bands, int64_t ownRank) {
    constexpr int endless = 999999;
    for (auto& band : bands) {
        // The single rank is tested first. With the default forms, 11 to 999999 gives "11-", since
        // openForm leaves out the second number.
        auto& form = band.first == band.last ? oneForm : band.last >= endless ? openForm : spanForm;
        band.label = LocalizeHelper::Format(form, band.first, band.last);
        band.isOwn = band.first <= ownRank && ownRank <= band.last;
    }
    auto& list = *scrollView->Get<RankRewardSlotListAdapter>();
    // The old index must be read before SetItems replaces the data. No marked band counts as 0, so
    // a first showing scrolls for the third band (index 2) but not for the first.
    int own = OwnIndex(bands), before = list.Data ? OwnIndex(list.Data->List()) : 0;
    list.SetItems(std::move(bands));
    if (own != before) list.ScrollToItem(own);
}

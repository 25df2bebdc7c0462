/*
 * Shows the outcome of an arena fight for four seconds. The initializer at the end subscribes
 * ResultPopup::Open to the arena's result event; Open creates the popup and passes the event's
 * arguments to SetInfo, and the base class closes it.
 */
#include "engine/ui/Image.h"
#include "game/core/app/GlobalEvent.h"
#include "game/tables/ArenaTables.h"
#include "game/ui/modes/ResultPopup.h"
#include "game/userdata/queries/RankInfoExtension.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

// Victory or defeat, with the player's new score and the trophy of its tier.
class PvpStageResultPopup : public ResultPopup {
    COMPONENT(PvpStageResultPopup, obj_win, obj_lose, img_tier, txt_score, txt_score_add)

public:
    void SetInfo(bool win, int64_t rank, int64_t score);

private:
    Ref<Object> obj_win, obj_lose;
    Ref<Image> img_tier;
    Ref<Text> txt_score, txt_score_add;
};

void PvpStageResultPopup::SetInfo(bool win, int64_t rank, int64_t score) {
    obj_win->SetActive(win);
    obj_lose->SetActive(!win);
    StartTimer(4);
    BigInteger points = ResourceInfoExtension::GetAmount(eSubTypeResource::pvp_point);
    txt_score->text = points.ToString();
    // The sign comes from the outcome alone, so a defeat with a score of 12 or of -12 reads "-12".
    txt_score_add->text =
        fmt::format("<color={}>{}{}</color>", win ? "#7BE85A" : "#FF7A70", win ? '+' : '-', std::abs(score));
    img_tier->sprite = RankInfoExtension::GetPvpRankTierImg(tc_pvp_tier::Of(double(points.ToInt64()), rank).ICON);
}

[[maybe_unused]] static const bool joined = [] {
    // Static, so the subscription lasts as long as the program.
    static Scope always;
    GlobalEvent::PvpStageResultFlowUI.Add(always, ResultPopup::Open<PvpStageResultPopup, bool, int64_t, int64_t>);
    return true;
}();

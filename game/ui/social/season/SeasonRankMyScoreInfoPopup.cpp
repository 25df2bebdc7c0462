/*
 * Loads the scores of the player's fights when the popup opens and lists them in the order of the
 * reply. OnShow first clears what an earlier showing left, then starts Load as a task of this
 * showing. The adapter passes each fight with its index to a slot, which numbers it.
 */
#include "engine/ui/ListAdapter.h"
#include "engine/ui/Text.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UIBase.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/net/RankCalls.h"
#include "game/ui/widgets/LoadingCover.h"

class SeasonRankMyScoreSlot : public Component {
    COMPONENT(SeasonRankMyScoreSlot, txt_num, txt_score)

public:
    void SetInfo(int index, const SeasonRankMyScoreInfo& fight) {
        // The index starts at 0, so the first fight is shown as "1번째".
        txt_num->text = LocalizeHelper::Format("{0}번째", index + 1);
        txt_score->text = UICommonMethod::GetResourceUnit(BigInteger(fight.point));
    }

private:
    Ref<Text> txt_num, txt_score;
};

class SeasonRankMyScoreSlotListAdapter : public ListAdapter<Shared<SeasonRankMyScoreInfo>, SeasonRankMyScoreSlot> {
    COMPONENT(SeasonRankMyScoreSlotListAdapter)

private:
    void Fill(SeasonRankMyScoreSlot& slot, const Shared<SeasonRankMyScoreInfo>& fight, int index) override {
        slot.SetInfo(index, *fight);
    }
};

// Lists the scores of the player's fights in the current round.
class SeasonRankMyScoreInfoPopup : public UIBase {
    COMPONENT(SeasonRankMyScoreInfoPopup, listAdapter, txt_empty)

private:
    void OnShow() override;
    static Task<> Load(SeasonRankMyScoreInfoPopup* self);

    Ref<SeasonRankMyScoreSlotListAdapter> listAdapter;
    Ref<Object> txt_empty;
};

void SeasonRankMyScoreInfoPopup::OnShow() {
    UIBase::OnShow();
    listAdapter->SetItems({});
    // Hidden until the reply is there, or the popup would claim that there are no fights while it
    // is still loading.
    txt_empty->SetActive(false);

    shown.Run(Load(this));
}

Task<> SeasonRankMyScoreInfoPopup::Load(SeasonRankMyScoreInfoPopup* self) {
    // A local of the coroutine, so it lasts through the wait and ends on either way out.
    LoadingCover cover(LoadingUIChecker::ActiveLoadingGlobalUIEvent);
    auto scores = co_await Network::SendGetMySeasonRankScoreInGroup();
    // Without a reply, the list and the notice both stay hidden or empty, since nothing is known
    // about the scores.
    if (!scores) co_return;
    self->listAdapter->SetItems(scores->myScoreInfos);
    self->txt_empty->SetActive(scores->myScoreInfos.empty());
}

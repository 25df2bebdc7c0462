/*
 * Displays the figures that StageTotals holds and keeps no copy of its own. Two GlobalEvent
 * signals redraw everything, while OnLateUpdate rewrites only the play time, which moves on
 * without a signal.
 */
#include "game/battle/scene/StageTotals.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/ui/UIBase.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/util/TextPattern.h"

// Shows the time, the cleared stages and the rewards since the last reset, and has a button to reset them.
class TotalStageRewardPopup : public UIBase {
    COMPONENT(TotalStageRewardPopup, txt_timer, txt_clear_stage, mRewardScroll, txt_empty)
    ACTIONS(TotalStageRewardPopup, OnClickReset)

public:
    void OnClickReset();

private:
    void OnShow() override;
    void OnLateUpdate() override { RefreshTimer(); }
    void RefreshTimer();
    void Refresh();

    Ref<Text> txt_timer, txt_clear_stage, txt_empty;
    Ref<RewardGrid> mRewardScroll;
};

void TotalStageRewardPopup::OnShow() {
    UIBase::OnShow();
    GlobalEvent::RefreshTotalReward.Add(shown, [this] { Refresh(); });
    GlobalEvent::RefreshTotalClearStage.Add(shown, [this] { Refresh(); });
    Refresh();
}

void TotalStageRewardPopup::RefreshTimer() {
    if (auto* totals = StageTotals::Find()) txt_timer->text = totals->PlayTime.Text();
}

void TotalStageRewardPopup::Refresh() {
    auto* totals = StageTotals::Find();
    // Without totals the popup stays as it is; RefreshTimer and OnClickReset make the same check
    // for themselves.
    if (!totals) return;
    RefreshTimer();
    txt_clear_stage->text = TextPattern::Format("{0}", totals->ClearStage);
    mRewardScroll->SetItems(totals->TotalRewardInfos.Entries());
    // Count() is read after SetItems, so it describes the new list.
    txt_empty->SetActive(mRewardScroll->Count() == 0);
}

void TotalStageRewardPopup::OnClickReset() {
    if (auto* totals = StageTotals::Find()) totals->Reset();
    // Redraws directly, so the result of the reset shows without waiting for either event.
    Refresh();
}

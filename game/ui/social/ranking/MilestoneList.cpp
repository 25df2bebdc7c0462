/*
 * Sets each part of the row anew, so nothing remains of a milestone it showed before.
 */
#include "game/ui/social/ranking/MilestoneList.h"

void MilestoneSlot::SetInfo(const Milestone& milestone) {
    Host().name = fmt::format("milestone_{}", milestone.step);
    img_rank_name->SetActive(milestone.icon != nullptr);
    img_rank_name->sprite = milestone.icon;
    txt_rank_name->text = milestone.name;
    listAdapter->SetItems(milestone.rewards);

    bool isClaimable = milestone.state == StepState::Claimable;
    obj_active->SetActive(isClaimable);
    obj_complete->SetActive(milestone.state == StepState::Claimed);
    // Tied to the callback as well, so that a press has something to call.
    btn_claim->SetActive(isClaimable && milestone.claim);
    mClaim = milestone.claim;
}

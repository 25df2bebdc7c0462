/*
 * Translates the state of a step into marks on the slot, and keeps the claim only while the step
 * is claimable, so that other taps explain the reward.
 */
#include "game/ui/widgets/StepRewardSlot.h"

void StepRewardSlot::SetStep(const Reward& reward, StepState state, Callback<> claim) {
    OwnedItem item{reward};
    ItemLook look = item.Look();
    look.isLocked = state == StepState::Locked;
    look.isChosen = look.isReady = state == StepState::Claimable;
    look.isWorn = state == StepState::Claimed;
    look.isOwned = state != StepState::Claimed;
    SetInfo(item, look);
    mClaim = state == StepState::Claimable ? std::move(claim) : nullptr;
}

void StepRewardSlot::OnClickStep() {
    mClaim ? mClaim() : OnClickSlot();
}

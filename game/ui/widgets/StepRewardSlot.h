// One reward of a track that is claimed step by step: a level of a pass, a day of attendance, a tier of a ranking.
// A tap claims the reward if it is claimable, and otherwise shows what the reward is.
//
//     <StepRewardSlot id="slot"/>
//     slot->SetStep(Reward::Of(*row), StepStateOf(level >= row->LEVEL, claimed), [tid] { Network::SendClaim(tid); });
#pragma once

#include "engine/observe/Callback.h"
#include "game/ui/widgets/RewardSlot.h"

enum class StepState {
    Ahead,      // not reached yet
    Locked,     // needs something else first, such as a paid pass
    Claimable,  // framed, with a red dot
    Claimed     // grey, with a tick
};

inline StepState StepStateOf(bool isReached, bool isClaimed) {
    return isClaimed ? StepState::Claimed : isReached ? StepState::Claimable : StepState::Ahead;
}

class StepRewardSlot : public RewardSlot {
    COMPONENT(StepRewardSlot)
    ACTIONS(StepRewardSlot, OnClickStep)

public:
    // Without `claim` the slot only shows its state, for tracks that are claimed with a separate button.
    void SetStep(const Reward& reward, StepState state, Callback<> claim = {});
    void OnClickStep();

private:
    Callback<> mClaim;
};

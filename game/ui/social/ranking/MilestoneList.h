// A list of rewards that are paid once for reaching a goal: the tiers of the arena and the season, and the season's
// fights.
//
//     <MilestoneList id="tiers" template="01_Contents/UI/Ranking/RES/Bundle/MilestoneList"/>
#pragma once

#include "engine/ui/ListAdapter.h"
#include "game/ui/widgets/StepRewardSlot.h"

struct Milestone {
    int step = 0;
    SpritePtr icon;
    std::string name;
    std::vector<RewardInfo> rewards;
    StepState state{};
    // Called by the row's button while it is claimable. Without it the row is only highlighted.
    Callback<> claim = {};

    // The same milestone, whatever its state: a redraw doesn't take back a press on its row.
    bool operator==(const Milestone& other) const { return step == other.step; }
};

class MilestoneSlot : public Component {
    COMPONENT(MilestoneSlot, img_rank_name, txt_rank_name, listAdapter, obj_active, obj_complete, btn_claim)
    ACTIONS(MilestoneSlot, OnClickClaim)

public:
    void SetInfo(const Milestone& milestone);
    void OnClickClaim() { mClaim(); }

private:
    Ref<Image> img_rank_name;
    Ref<Text> txt_rank_name;
    Ref<RewardRow> listAdapter;
    Ref<Object> obj_active, obj_complete, btn_claim;
    Callback<> mClaim;
};

LIST_ADAPTER(MilestoneList, Milestone, MilestoneSlot);

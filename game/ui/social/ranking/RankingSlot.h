// A player's row on a RankingBoard: rank, face, name and score. A tap opens the player's profile.
#pragma once

#include "game/records/Ranks.h"
#include "game/ui/social/ranking/RankMark.h"
#include "game/ui/widgets/PlayerIcon.h"
#include "game/ui/widgets/RewardSlot.h"

class RankingSlot : public Component {
    COMPONENT(RankingSlot, rankMark, playerIcon, txt_name, txt_score, slot, img_tier)
    ACTIONS(RankingSlot, OnClickRankingSlot)

public:
    using Needs = RectTransform;

    // Arena entries also show their tier's trophy, and entries of the special ranking the event's currency.
    void SetInfo(const Shared<RankInfo>& entry);
    void SetInfo(const Shared<SeasonRankInfo>& entry);
    void OnClickRankingSlot();

private:
    Ref<RankMark> rankMark;
    Ref<PlayerIcon> playerIcon;
    Ref<Text> txt_name, txt_score;
    Ref<RewardSlot> slot;
    Ref<Image> img_tier;
    Shared<RankInfo> info;
};

// The page of one season pass: its banner, the button that opens its paid side, and its levels with a free and a paid
// reward each.
#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"

class BuyButton;
class SeasonPassSlotListAdapter;
class StepRewardSlot;
struct SeasonPassInfo;
struct tc_season_pass;

class SeasonPassSubPopup : public Component {
    COMPONENT(SeasonPassSubPopup, txt_name, txt_desc, txt_date, txt_point_name, txt_my_point, txt_worth, obj_worth,
              obj_buy, obj_bought, obj_paid_lock, rewardSlot, img_banner, btn_rewardall, scrollView)
    ACTIONS(SeasonPassSubPopup, OnClickSeasonPassRewardAll, OnClickBuySeasonPass)

public:
    using Needs = RectTransform;

    // Draws the pass as the player stands in it. `running` is its period, or null for a permanent pass. The levels keep
    // their scroll position unless it is another pass than before.
    void ChangePassInfo(const Shared<const tc_season_pass>& pass, const Shared<SeasonPassInfo>& running);

    void OnClickSeasonPassRewardAll();
    void OnClickBuySeasonPass();

private:
    void OnHide() override { tc = nullptr; }
    void RefreshBanner(const Shared<SeasonPassInfo>& running);
    void RefreshBuyObj();
    void RefreshLevels(bool isNewPass);

    Ref<Text> txt_name, txt_desc, txt_date, txt_point_name, txt_my_point, txt_worth;
    Ref<Image> img_banner;
    Ref<BuyButton> obj_buy;
    Ref<Object> obj_worth, obj_bought, obj_paid_lock;
    // Shows off the last paid reward.
    Ref<StepRewardSlot> rewardSlot;
    Ref<Button> btn_rewardall;
    Ref<SeasonPassSlotListAdapter> scrollView;

    Shared<const tc_season_pass> tc;
};

#include "game/core/app/AppManager.h"
#include "game/core/assets/SoundManager.h"
#include "game/core/ui/UIBase.h"
#include "game/net/NetLinks.h"
#include "game/ui/widgets/AdButton.h"
#include "game/ui/widgets/RewardSlot.h"

// Shows the rewards that a reply has brought, above all other screens. It is created together with the UI scene and
// stays hidden until there are rewards. If an advertisement can grant the same rewards again, the popup offers that and
// only closes by its buttons.
class RewardResultPopup : public UIBase {
    COMPONENT(RewardResultPopup, _rewardScrollView, btn_adReward, obj_adReward, obj_close)

private:
    void OnCreate() override { NetLinks::ShowRewardResultPopup.Add(this, &RewardResultPopup::OnRewardResult); }
    void OnRewardResult(Shared<RewardResult> result, eAdRewardType type, int tid);

    Ref<RewardGrid> _rewardScrollView;
    Ref<AdButton> btn_adReward;
    Ref<Object> obj_adReward, obj_close;
};

void RewardResultPopup::OnRewardResult(Shared<RewardResult> result, eAdRewardType type, int tid) {
    if (!result) return;
    SetAsLastSibling();
    SetActive(true);
    AppManager::I().PushOpenStack(*this);
    SoundManager::I().PlayUIOneShot(SOUND::reward_result);
    _rewardScrollView->SetItems(RewardsToShow(*result));
    _rewardScrollView->ScrollToItem(0);
    _rewardScrollView->FitToItems(7, 3);

    bool isOffered = btn_adReward->SetOffer(type, tid);
    obj_adReward->SetActive(isOffered);
    obj_close->SetActive(!isOffered);
    isPossibleBackBtnEvent = !isOffered;
}

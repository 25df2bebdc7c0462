#include "game/core/app/AppManager.h"
#include "game/core/assets/SoundManager.h"
#include "game/core/ui/UIBase.h"
#include "game/net/NetLinks.h"
#include "game/ui/widgets/AdButton.h"
#include "game/ui/widgets/RewardSlot.h"

// Shows what a call has brought, above every screen. It is made with the interface and waits hidden for the replies.
// Where an advertisement would bring the same once more, it offers that, and only its buttons close it.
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

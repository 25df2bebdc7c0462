#include "game/core/app/AppManager.h"
#include "game/core/assets/SoundManager.h"
#include "game/core/ui/UIBase.h"
#include "game/net/NetLinks.h"
#include "game/ui/widgets/AdButton.h"
#include "game/ui/widgets/RewardSlot.h"

// Shows the rewards that a reply has brought, above all other screens, and those of the next reply once it is closed. If
// an advertisement can grant the same rewards again, the popup offers that and only closes by its buttons. Otherwise a tap
// beside the window closes it too.
class RewardResultPopup : public UIBase {
    COMPONENT(RewardResultPopup, _rewardScrollView, btn_adReward, obj_adReward, obj_close, btn_bg_close)

public:
    static void OnRewardResult(Shared<RewardResult> result, eAdRewardType type, int tid);

private:
    void SetInfo(const RewardResult& result, eAdRewardType type, int tid);

    Ref<RewardGrid> _rewardScrollView;
    Ref<AdButton> btn_adReward;
    Ref<Object> obj_adReward, obj_close;
    Ref<Button> btn_bg_close;
};

void RewardResultPopup::OnRewardResult(Shared<RewardResult> result, eAdRewardType type, int tid) {
    if (!result) return;
    static constexpr const char* path = "01_Contents/UI/Reward/RES/Bundle/RewardResultPopup";
    AppManager::I().OpenResult(path, [=] {
        auto* popup = AppManager::I().OpenUI<RewardResultPopup>(path, false, UIRootLayer::Top);
        if (popup) popup->SetInfo(*result, type, tid);
    });
}

void RewardResultPopup::SetInfo(const RewardResult& result, eAdRewardType type, int tid) {
    SoundManager::I().PlayUIOneShot(SOUND::reward_result);
    _rewardScrollView->SetItems(RewardsToShow(result));
    _rewardScrollView->ScrollToItem(0);
    _rewardScrollView->FitToItems(7, 3);

    bool isOffered = btn_adReward->SetOffer(type, tid);
    obj_adReward->SetActive(isOffered);
    obj_close->SetActive(!isOffered);
    btn_bg_close->SetInteractable(!isOffered);
    isPossibleBackBtnEvent = !isOffered;
}

[[maybe_unused]] static const bool joined = [] {
    static Scope always;
    NetLinks::ShowRewardResultPopup.Add(always, &RewardResultPopup::OnRewardResult);
    return true;
}();

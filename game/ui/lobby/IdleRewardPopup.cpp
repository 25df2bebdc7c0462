#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UIBase.h"
#include "game/net/NetLinks.h"
#include "game/ui/widgets/AdButton.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"

// Shows what the heroes earned while the player was away. The login has already granted these rewards. An advertisement
// grants them once more, and then the popup closes.
class IdleRewardPopup : public UIBase {
    COMPONENT(IdleRewardPopup, txt_acc_time, scrollView, obj_ad)

private:
    void OnShow() override;
    void ShowEarnings();
    void Refresh();

    Ref<Text> txt_acc_time;
    Ref<RewardGrid> scrollView;
    Ref<AdButton> obj_ad;
    bool mHasEarnings = false;
    // How many of today's advertisements the player had watched at the last refresh.
    int mViews = 0;
};

static int Views() {
    auto watched = FindHeld<AdInfo>(User(), eAdRewardType::idle_reward);
    return watched ? watched->count : 0;
}

void IdleRewardPopup::OnShow() {
    UIBase::OnShow();
    ShowEarnings();
    UserState::Changed.Add(shown, [this] { Refresh(); });
    // The client may sign in again after a lost reply. Then the popup only changes if that login brought new rewards.
    NetLinks::CaughtUp.Add(shown, [this] {
        if (UserDataManager::I().idle_acc_second > 0) ShowEarnings();
    });
}

void IdleRewardPopup::ShowEarnings() {
    auto& data = UserDataManager::I();
    txt_acc_time->text = LocalizeHelper::Format(
        "누적시간 {0}", TextPattern::Format("{0:HH:mm:ss}", std::chrono::seconds(data.idle_acc_second)));
    scrollView->SetItems(data.idleRewardResult ? RewardsToShow(*data.idleRewardResult) : std::vector<Reward>());
    scrollView->FitToItems(5, 1);
    mHasEarnings = data.idleRewardResult != nullptr;
    mViews = Views();
    Refresh();
}

void IdleRewardPopup::Refresh() {
    // Also when the reply to the claim was lost, nothing is left to be had.
    if (int before = std::exchange(mViews, Views()); mViews > before) return CloseUI();
    obj_ad->SetActive(mHasEarnings && obj_ad->SetOffer(eAdRewardType::idle_reward));
}

#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UIBase.h"
#include "game/net/NetLinks.h"
#include "game/ui/widgets/AdButton.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"

// Shows what the heroes earned while the player was away. The login has already granted these rewards. An advertisement
// grants them again.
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
};

void IdleRewardPopup::OnShow() {
    UIBase::OnShow();
    ShowEarnings();
    UserState::Changed.Add(shown, [this] { Refresh(); });
    // The client may sign in again after a lost reply. Then the popup only changes if that login brought new rewards.
    NetLinks::CaughtUp.Add(shown, [this] {
        if (UserDataManager::I().idle_acc_second > 0) ShowEarnings();
    });
    NetLinks::CloseIdleReward.Add(shown, [this] { CloseUI(); });
}

void IdleRewardPopup::ShowEarnings() {
    auto& data = UserDataManager::I();
    txt_acc_time->text = LocalizeHelper::Format(
        "누적시간 {0}", TextPattern::Format("{0:HH:mm:ss}", std::chrono::seconds(data.idle_acc_second)));
    scrollView->SetItems(data.idleRewardResult ? RewardsToShow(*data.idleRewardResult) : std::vector<Reward>());
    scrollView->FitToItems(5, 1);
    mHasEarnings = data.idleRewardResult != nullptr;
    Refresh();
}

void IdleRewardPopup::Refresh() {
    obj_ad->SetActive(mHasEarnings && obj_ad->SetOffer(eAdRewardType::idle_reward));
}

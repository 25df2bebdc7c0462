#include "game/core/app/AppManager.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UIBase.h"
#include "game/core/ui/UILinks.h"
#include "game/ui/widgets/AdButton.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"

// Shows what the heroes earned while the player was away. The login has already granted these rewards. An advertisement
// grants them once more, and then the popup closes.
class IdleRewardPopup : public UIBase {
    COMPONENT(IdleRewardPopup, txt_acc_time, scrollView, obj_ad)

public:
    static void OpenLater();

private:
    void SetInfo(int seconds, const Shared<RewardResult>& earnings);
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

// Another sign-in may come before the popup opens, and knows nothing of these earnings.
void IdleRewardPopup::OpenLater() {
    auto& data = UserDataManager::I();
    if (data.idle_acc_second <= 0) return;
    static constexpr const char* path = "01_Contents/UI/IdleReward/RES/Bundle/IdleRewardPopup";
    AppManager::I().OpenLater(path, [seconds = data.idle_acc_second, earnings = data.idleRewardResult] {
        if (auto* popup = AppManager::I().OpenUI<IdleRewardPopup>(path)) popup->SetInfo(seconds, earnings);
    });
}

void IdleRewardPopup::SetInfo(int seconds, const Shared<RewardResult>& earnings) {
    txt_acc_time->text =
        LocalizeHelper::Format("누적시간 {0}", TextPattern::Format("{0:HH:mm:ss}", std::chrono::seconds(seconds)));
    scrollView->SetItems(earnings ? RewardsToShow(*earnings) : std::vector<Reward>());
    scrollView->FitToItems(5, 1);
    mHasEarnings = earnings != nullptr;
    mViews = Views();
    UserState::Changed.Add(shown, [this] { Refresh(); });
    Refresh();
}

void IdleRewardPopup::Refresh() {
    // Also when the reply to the claim was lost, nothing is left to be had.
    if (int before = std::exchange(mViews, Views()); mViews > before) return CloseUI();
    obj_ad->SetActive(mHasEarnings && obj_ad->SetOffer(eAdRewardType::idle_reward));
}

[[maybe_unused]] static const bool joined = UILinks::ShowIdleReward.Answer(IdleRewardPopup::OpenLater);

#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UIBase.h"
#include "game/net/NetLinks.h"
#include "game/ui/widgets/AdButton.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"

// Greets the player with what the heroes earned while he was away. The login has granted that already; an
// advertisement brings it once more.
class IdleRewardPopup : public UIBase {
    COMPONENT(IdleRewardPopup, txt_acc_time, scrollView, obj_ad)

private:
    void OnShow() override;
    void Refresh();

    Ref<Text> txt_acc_time;
    Ref<RewardGrid> scrollView;
    Ref<AdButton> obj_ad;
};

void IdleRewardPopup::OnShow() {
    UIBase::OnShow();
    Refresh();
    UserState::Changed.Add(shown, [this] { Refresh(); });
    NetLinks::CloseIdleReward.Add(shown, [this] { CloseUI(); });
}

void IdleRewardPopup::Refresh() {
    auto& data = UserDataManager::I();
    txt_acc_time->text = LocalizeHelper::Format(
        "누적시간 {0}", TextPattern::Format("{0:HH:mm:ss}", std::chrono::seconds(data.idle_acc_second)));
    scrollView->SetItems(data.idleRewardResult ? RewardsToShow(*data.idleRewardResult) : std::vector<Reward>());
    scrollView->FitToItems(5, 1);
    obj_ad->SetActive(data.idleRewardResult && obj_ad->SetOffer(eAdRewardType::idle_reward));
}

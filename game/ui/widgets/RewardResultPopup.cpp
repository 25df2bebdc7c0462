#include "game/core/app/AppManager.h"
#include "game/core/assets/SoundManager.h"
#include "game/core/tables/TableMgr.h"
#include "game/core/ui/UIBase.h"
#include "game/net/NetLinks.h"
#include "game/tables/AdTables.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/userdata/client/UserDataManager.h"

// Shows what a call has brought, above every screen. It is made with the interface and waits hidden for the replies.
// Where an advertisement would bring the same once more, it offers that, and only its buttons close it.
class RewardResultPopup : public UIBase {
    COMPONENT(RewardResultPopup, _rewardScrollView, text_adReward, obj_adReward, obj_close)
    ACTIONS(RewardResultPopup, OnClickAdReward)

public:
    void OnClickAdReward() { AppManager::I().RewardAd(adRewardType, tid); }

private:
    void OnCreate() override { NetLinks::ShowRewardResultPopup.Add(this, &RewardResultPopup::OnRewardResult); }
    void OnRewardResult(Shared<RewardResult> result, eAdRewardType type, int id);
    void SetAdReward(eAdRewardType type, int id);
    void FitGrid();

    Ref<RewardGrid> _rewardScrollView;
    Ref<Text> text_adReward;
    Ref<Object> obj_adReward, obj_close;

    eAdRewardType adRewardType{};
    int tid = 0;
};

void RewardResultPopup::OnRewardResult(Shared<RewardResult> result, eAdRewardType type, int id) {
    if (!result) return;
    SetAsLastSibling();
    SetActive(true);
    SetAdReward(type, id);
    SoundManager::I().PlaySFXOneShot(SOUND::reward_result);
    _rewardScrollView->SetItems(RewardsToShow(*result));
    _rewardScrollView->ScrollToItem(0);
    FitGrid();
}

void RewardResultPopup::SetAdReward(eAdRewardType type, int id) {
    adRewardType = type;
    tid = id;
    auto row = TableMgr::Get<tc_ad_reward>(type);
    auto user = UserDataManager::I().userInfo;
    bool isOffered = row && user && row->ViewsLeft(user->adInfos) > 0;
    if (isOffered) text_adReward->text = fmt::format("{} / {}", row->Views(user->adInfos), row->DAILY_COUNT);
    obj_adReward->SetActive(isOffered);
    obj_close->SetActive(!isOffered);
    isPossibleBackBtnEvent = !isOffered;
}

// Few rewards stand in the middle. Of many, half a line more shows that the grid goes on.
void RewardResultPopup::FitGrid() {
    constexpr int mostColumns = 7;
    constexpr float slotSize = 96, mostLines = 3.5f, barWidth = 20;
    RewardGrid& grid = *_rewardScrollView;
    grid.columns = std::clamp(grid.Count(), 1, mostColumns);
    float lines = std::max(1, (grid.Count() + mostColumns - 1) / mostColumns), step = slotSize + grid.spacing;
    grid.Host().Get<RectTransform>()->SetSize(
        {grid.columns * step - grid.spacing + grid.padding.Width() + (lines > mostLines ? barWidth : 0),
         std::min(lines, mostLines) * step - grid.spacing + grid.padding.Height()});
}

#include "game/ui/widgets/AdButton.h"

#include "game/core/app/AppManager.h"
#include "game/core/app/IAdsManager.h"
#include "game/core/tables/TableMgr.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UIBase.h"
#include "game/tables/AdTables.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

bool AdButton::SetOffer(eAdRewardType type, int tid) {
    mType = type;
    mTid = tid;
    auto row = TableMgr::Get<tc_ad_reward>(type);
    auto& user = UserDataManager::I().userInfo;
    if (!row || !user) return false;
    txt_views->text = fmt::format("{} / {}", row->Views(user->adInfos), row->DAILY_COUNT);
    return row->ViewsLeft(user->adInfos) > 0;
}

void AdButton::WatchAd() {
    AppManager::I().RewardAd(mType, mTid);
}

// Asks a player who has tickets whether to spend one in place of watching. Leaving it counts as choosing to watch.
class AdRewardPopup : public UIBase {
    COMPONENT(AdRewardPopup, txt_count)
    ACTIONS(AdRewardPopup, OnClickAds, OnClickUseTicket)

public:
    static void Ask(eAdRewardType, Callback<bool> choose) {
        auto* popup = AppManager::I().OpenUI<AdRewardPopup>("01_Contents/UI/AdReward/RES/Bundle/AdRewardPopup", false,
                                                            UIRootLayer::Top);
        if (!popup) return choose(false);
        popup->txt_count->text = LocalizeHelper::Format("보유한 광고제거 티켓 : {0}",
                                                        ResourceInfoExtension::GetAmount(eSubTypeResource::ad_ticket));
        popup->mCallback = std::move(choose);
    }

    void OnClickAds() { Choose(false); }
    void OnClickUseTicket() { Choose(true); }
    void CloseUI() override { OnClickAds(); }

private:
    void Choose(bool useTicket) {
        UIBase::CloseUI();
        std::exchange(mCallback, {})(useTicket);
    }

    Ref<Text> txt_count;
    Callback<bool> mCallback;
};

[[maybe_unused]] static const bool joined = IAdsManager::AskForTicket.Answer(AdRewardPopup::Ask);

/*
 * Puts a question before a rewarded advertisement and returns the answer through a callback. Ask
 * is registered with IAdsManager::AskForTicket at start-up; it opens the popup, shows the number
 * of tickets and keeps the callback until Choose passes on true for a ticket or false for the
 * advertisement.
 */
#include "engine/ui/Text.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/IAdsManager.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UIBase.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

// Asks a player who owns ad tickets whether to use one instead of watching the advertisement. Closing the popup counts
// as choosing to watch.
class AdRewardPopup : public UIBase {
    COMPONENT(AdRewardPopup, txt_count)
    ACTIONS(AdRewardPopup, OnClickAds, OnClickUseTicket)

public:
    static void Ask(eAdRewardType, Callback<bool> choose) {
        auto* popup = AppManager::I().OpenUI<AdRewardPopup>("01_Contents/UI/AdReward/RES/Bundle/AdRewardPopup", false,
                                                            UIRootLayer::Top);
        // Without a popup nobody could answer, so the caller gets its answer at once.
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
        // Names the base class, because this class's own CloseUI would lead back here through
        // OnClickAds.
        UIBase::CloseUI();
        // The member is emptied before the call, so the popup no longer holds the callback while
        // it runs.
        std::exchange(mCallback, {})(useTicket);
    }

    Ref<Text> txt_count;
    Callback<bool> mCallback;
};

[[maybe_unused]] static const bool joined = IAdsManager::AskForTicket.Answer(AdRewardPopup::Ask);

/*
 * Shows how many entries the player has left and offers two ways into the card stage, by coin or
 * by advertisement. Both clicks pass through CanEnter first, so neither the request nor the
 * advertisement starts while the game cannot change its content.
 */
#include "game/battle/scene/GameSceneManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/net/EventCalls.h"
#include "game/net/PaidFight.h"
#include "game/ui/shop/events/FixedTimeEventGroup.h"
#include "game/ui/widgets/AdButton.h"
#include "game/ui/widgets/Refuse.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

// The entry to the card stage, for a coin or an advertisement, and the shop that takes the collected cards.
class FixedTimeEventGroupZedadaCard : public FixedTimeEventGroup {
    COMPONENT(FixedTimeEventGroupZedadaCard, txt_count, obj_ads)
    ACTIONS(FixedTimeEventGroupZedadaCard, OnClickStart, OnClickAds)

public:
    void OnClickStart() {
        if (CanEnter()) Network::SendEnterEventZedada(false);
    }
    void OnClickAds() {
        if (CanEnter()) obj_ads->WatchAd();
    }

private:
    void RefreshGroup(const FixedTimeEventInfo& event) override;
    static bool CanEnter();

    Ref<Text> txt_count;
    Ref<AdButton> obj_ads;
};

void FixedTimeEventGroupZedadaCard::RefreshGroup(const FixedTimeEventInfo& event) {
    using enum eSubTypeResource;
    ShowCurrencies({fixed_time_event_zedada_card_normal, fixed_time_event_zedada_card_flex});
    BigInteger coins = ResourceInfoExtension::GetAmount(event.GetResourceTypeByEventType());
    txt_count->text = LocalizeHelper::Format("남은 입장 횟수 {0}", coins);
    // SetOffer stands first so that it runs on each refresh, even while coins remain and the
    // button stays hidden. The advertisement appears only once the coins are used up.
    obj_ads->SetActive(obj_ads->SetOffer(eAdRewardType::event_zedada) && coins <= 0);
}

// Checked before the player pays. Returns false after telling the player the reason.
bool FixedTimeEventGroupZedadaCard::CanEnter() {
    if (MustWaitForLostEntry()) return false;
    // Without a scene manager no change can be in progress, and GlobalEvent alone decides. A
    // change in progress refuses entry whatever GlobalEvent says, and has its own message.
    auto* scene = GameSceneManager::Find();
    bool isChanging = scene && scene->IsChangeContent();
    if (!isChanging && GlobalEvent::IsPossibleChangeContent()) return true;
    Refuse(isChanging ? "콘텐츠 전환중입니다." : "콘텐츠 진행중에는 불가능합니다.");
    return false;
}

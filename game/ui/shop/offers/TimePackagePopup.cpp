// Offers that last some hours: the list of them, and a popup that announces each new one. Both popups belong to the
// lobby and aren't on the stack of screens.
#include "engine/ui/Input.h"
#include "game/core/app/AppLinks.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/assets/SoundManager.h"
#include "game/tables/TableMgr.h"
#include "game/ui/shop/ShopCards.h"
#include "game/ui/shop/offers/OpenOffers.h"
#include "game/ui/widgets/Countdown.h"
#include "game/userdata/Merge.h"
#include "game/userdata/client/UserDataManager.h"

// The product with its remaining time.
class TimePackageSlot : public Component {
    COMPONENT(TimePackageSlot, packageSlot, txt_remain_time)

public:
    void SetInfo(const Shared<BillingView>& view) {
        packageSlot->SetInfo(TableMgr::Get<tc_shop_billing>(view->product_id));
        txt_remain_time->SetEnd(view->view_end_date);
    }

private:
    Ref<PackageSlot> packageSlot;
    Ref<Countdown> txt_remain_time;
};

LIST_ADAPTER(TimePackageSlotListAdapter, Shared<BillingView>, TimePackageSlot);

// ---- The list ----

// Lists all current offers.
class TimePackagePopup : public Component {
    COMPONENT(TimePackagePopup, popup, listAdapter, obj_empty)
    ACTIONS(TimePackagePopup, CloseUI, Refresh)

public:
    using Needs = RectTransform;
    static inline Event<void()> OnTimePackageViewPopup;

    void CloseUI() { popup->SetActive(false); }
    void Refresh();

private:
    void OnCreate() override;
    void ShowTimePackagePopup();

    Ref<Object> popup, obj_empty;
    Ref<TimePackageSlotListAdapter> listAdapter;
};

void TimePackagePopup::OnCreate() {
    OnTimePackageViewPopup.Add(this, &TimePackagePopup::ShowTimePackagePopup);
    AppLinks::IsTimePackageShown.Add(this, [this] { return popup->IsActive(); });
    GlobalEvent::MoveContentPlay.Add(this, [this](bool isBasic, int) {
        if (!isBasic) CloseUI();
    });
    UserState::Changed.Add(this, &TimePackagePopup::Refresh);
}

void TimePackagePopup::ShowTimePackagePopup() {
    popup->SetActive(true);
    Refresh();
    listAdapter->ScrollToItem(0);
}

void TimePackagePopup::Refresh() {
    if (!popup->IsActive() || !UserDataManager::I().userInfo) return;
    auto offers = OpenOffers::TimePackages();
    obj_empty->SetActive(offers.empty());
    listAdapter->SetItems(std::move(offers));
}

// Opens the list from the offer button in the lobby.
class TimePackageButton : public Component {
    COMPONENT(TimePackageButton)
    ACTIONS(TimePackageButton, ShowTimePackagePopup)

public:
    void ShowTimePackagePopup() { TimePackagePopup::OnTimePackageViewPopup(); }
};

// ---- The announcement ----

// Announces a new offer until it is closed, bought or over.
class TimePackageViewPopup : public Component {
    COMPONENT(TimePackageViewPopup, popup, slot)
    ACTIONS(TimePackageViewPopup, CloseUI, Refresh)

public:
    using Needs = RectTransform;

    void CloseUI();
    void Refresh();

private:
    void OnCreate() override;
    void OnUpdate() override;
    void Announce(const Shared<BillingView>& offer);
    void Appear();
    int Purchases() const;

    Ref<Object> popup;
    Ref<TimePackageSlot> slot;

    // The offer being announced, and how often it had been bought when it appeared. A higher count closes the
    // announcement.
    Shared<BillingView> mAnnounced;
    int mPurchases = 0;
};

void TimePackageViewPopup::OnCreate() {
    Merged<BillingView>.Add(this, [](auto& offer, auto&) {
        AppManager::I().OpenLater("offer " + offer->product_id, [offer] {
            // The lobby may be another one by then.
            if (auto* lobby = World::I().Find<TimePackageViewPopup>()) lobby->Announce(offer);
        });
    });
    AppLinks::IsTimePackageAnnounced.Add(this, [this] { return mAnnounced != nullptr; });
    AppLinks::CloseAnnouncement.Add(this, [this] {
        if (popup->IsActive()) CloseUI();
    });
    UserState::Changed.Add(this, &TimePackageViewPopup::Refresh);
}

void TimePackageViewPopup::OnUpdate() {
    if (!mAnnounced) return;
    // A fight can begin below the announcement, when its entry was paid for before.
    AppLinks::IsBattlefieldBusy() ? popup->SetActive(false) : Appear();
}

void TimePackageViewPopup::Appear() {
    if (popup->IsActive()) return;
    popup->SetActive(true);
    Input::I().OnScreenOpened();
}

void TimePackageViewPopup::Announce(const Shared<BillingView>& offer) {
    if (!OpenOffers::IsLive(*offer)) return;
    mAnnounced = offer;
    mPurchases = Purchases();
    Appear();
    slot->SetInfo(mAnnounced);
    SoundManager::I().PlaySFXOneShot(SOUND::inapp_billing);
}

void TimePackageViewPopup::CloseUI() {
    mAnnounced = nullptr;
    popup->SetActive(false);
}

void TimePackageViewPopup::Refresh() {
    if (!mAnnounced || !UserDataManager::I().userInfo) return;
    OpenOffers::IsLive(*mAnnounced) && Purchases() <= mPurchases ? slot->SetInfo(mAnnounced) : CloseUI();
}

int TimePackageViewPopup::Purchases() const {
    auto product = TableMgr::Get<tc_shop_billing>(mAnnounced->product_id);
    return product->Bought(User().buyLimitInfos);
}

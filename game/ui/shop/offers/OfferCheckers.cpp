// The lobby's buttons for offers. Each is only shown while its offer is available.
#include "engine/ui/Image.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/TimeManager.h"
#include "game/tables/ConstTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/shop/offers/OpenOffers.h"
#include "game/ui/widgets/Badge.h"
#include "game/ui/widgets/Countdown.h"
#include "game/ui/widgets/LobbyButton.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/UserInfoExtension.h"

// The base class. The checker itself is always active and shows or hides its button. It checks the offer whenever the
// player's state changes, and when the button's countdown ends.
class OfferChecker : public Component {
    COMPONENT(OfferChecker, obj_package, txt_remain_time)
    ACTIONS(OfferChecker, CheckPackage)

public:
    void CheckPackage() {
        if (auto& user = UserDataManager::I().userInfo) Check(*user);
    }

protected:
    virtual void Check(const UserInfoClient& user) = 0;

    // Shows the button with a countdown if the offer is open and has not ended.
    void OfferUntil(bool isOpen, int64_t unixEndDate) {
        isOpen = isOpen && TimeManager::I().GetUnixServerTime() < unixEndDate;
        obj_package->SetOffered(isOpen);
        if (isOpen) (*txt_remain_time)->SetEnd(unixEndDate);
    }
    // Whether the main quest has reached the step named by a constant; true if there is no such constant.
    static bool HasReachedStep(const UserInfoClient& user, const char* constant) {
        auto step = TableMgr::Get<tc_const>(constant, 0);
        return !step || UserInfoExtension::GetMainQuestStep(user) >= step->VALUE;
    }

    Ref<LobbyButton> obj_package;

private:
    void OnShow() override {
        UserState::Changed.Add(shown, [this] { CheckPackage(); });
        CheckPackage();
    }

    std::optional<Ref<Countdown>> txt_remain_time;
};

// Time-limited offers: their number, and the time until the last one ends.
class TimePackageChecker : public OfferChecker {
    COMPONENT(TimePackageChecker, txt_count)

private:
    void Check(const UserInfoClient&) override {
        auto offers = OpenOffers::TimePackages();
        txt_count->SetCount(std::ssize(offers));
        OfferUntil(!offers.empty(), offers.empty() ? 0 : offers.front()->view_end_date);
    }

    Ref<Badge> txt_count;
};

// Shown until all choice packages of the week have been bought.
class ChoicePackageChecker : public OfferChecker {
    COMPONENT(ChoicePackageChecker)

private:
    void Check(const UserInfoClient& user) override {
        bool isLeft =
            Exists(TableMgr::GetAllList<tc_choice_package>(), [](auto& row) { return !OpenOffers::IsBought(*row); });
        OfferUntil(isLeft && HasReachedStep(user, "choice_package_open_mainquest_step"),
                   user.billingInfo.choicePackageInfo.buy_end_date);
    }
};

// Shown until the last step of the relay has been taken.
class RelayPackageChecker : public OfferChecker {
    COMPONENT(RelayPackageChecker)

private:
    void Check(const UserInfoClient& user) override {
        auto& relay = user.relayPackageInfo;
        bool isLeft = relay.step >= 0 && relay.step < std::ssize(relay.packages);
        OfferUntil(isLeft && HasReachedStep(user, "relay_package_open_mainquest_step"), relay.buy_end_date);
    }
};

// Shown until the player has all retention packages, with a badge if one can be taken for free.
class RetentionPackageChecker : public OfferChecker {
    COMPONENT(RetentionPackageChecker, obj_pipmark)

private:
    void Check(const UserInfoClient&) override {
        auto left = OpenOffers::RetentionPackages();
        obj_package->SetOffered(!left.empty());
        obj_pipmark->SetActive(Exists(left, [](auto& package) { return OpenOffers::IsFree(*package); }));
    }

    Ref<Object> obj_pipmark;
};

// The piggy bank, with a badge when it is full. When it becomes available again, its popup opens.
class HiddenPackageChecker : public OfferChecker {
    COMPONENT(HiddenPackageChecker, img_icon, icons, obj_pipmark, popup_on_active)

private:
    void Check(const UserInfoClient& user) override;

    Ref<Image> img_icon;
    // One for each level.
    std::vector<SpritePtr> icons;
    Ref<Object> obj_pipmark;
    bool popup_on_active = true;
    // No value before the first check. So a piggy bank that was available from the start doesn't open the popup.
    std::optional<bool> mWasOffered;
};

void HiddenPackageChecker::Check(const UserInfoClient& user) {
    auto& bank = user.billingInfo.hiddenBMInfo;
    auto level = OpenOffers::PiggyBank();
    bool wasAway = std::exchange(mWasOffered, level != nullptr) == false;
    OfferUntil(level != nullptr, bank.end_date);
    if (!level) return;
    img_icon->sprite = icons.at(OpenOffers::IconIndex(*level, icons.size()));
    obj_pipmark->SetActive(level->IsFull(bank));
    if (wasAway && popup_on_active && bank.active_count > 1) AppManager::I().OpenLater(obj_package->ScreenPath());
}

// Before the first purchase, the button for its rewards; after that, the button for subscriptions.
class LobbyBillingChecker : public OfferChecker {
    COMPONENT(LobbyBillingChecker, btn_subscription)

private:
    void Check(const UserInfoClient& user) override {
        obj_package->SetOffered(!user.billingInfo.first_billing);
        btn_subscription->SetOffered(user.billingInfo.first_billing);
    }

    Ref<LobbyButton> btn_subscription;
};

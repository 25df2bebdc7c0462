// Two pages as the game will have them, a hero's and a shop's, with made-up contents. They show what the theme and the
// widgets give to a screen that has little code of its own; their templates lie in pages/.
#pragma once

#include "engine/ui/ListAdapter.h"
#include "engine/ui/Repeater.h"
#include "game/core/app/TimeManager.h"
#include "game/core/assets/ResourceMgr.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UIBase.h"
#include "game/ui/widgets/Badge.h"
#include "game/ui/widgets/Countdown.h"
#include "game/ui/widgets/ItemSlot.h"
#include "game/ui/widgets/PriceButton.h"
#include "game/ui/widgets/ProgressBar.h"
#include "game/ui/widgets/RollingNumber.h"
#include "game/ui/widgets/Tooltip.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

// The name may begin with a folder, as in "stat/icon_stat_1".
inline SpritePtr SamplePicture(const std::string& name) {
    return ResourceMgr::I().Load<Sprite>("01_Contents/Global/Icons/RES/Bundle/Textures/" + name);
}
// The number is taken for a type of resource as it is, without a check that there is such a type.
inline SpritePtr SampleIcon(int number) {
    return ResourceInfoExtension::GetResourceSprite(eSubTypeResource(number));
}

// ---- The hero ----

class SampleGrid : public ListAdapter<int, ItemSlot> {
    COMPONENT(SampleGrid)
    ACTIONS(SampleGrid, OnClickThing)

public:
    // One thing is marked from the beginning, before any tap.
    int chosen = 2;
    // The number comes from the argument that Fill wrote on the button. All shown slots are filled
    // again, so the mark leaves the old thing as it reaches the new one.
    void OnClickThing(int thing) {
        chosen = thing;
        Refill();
    }

private:
    void Fill(ItemSlot& slot, const int& thing, int) override {
        // Everything is worked out from the number alone, so a thing looks the same whenever it
        // scrolls back. The kind runs from 0 to 2, the tier from 7 down to 1, the form from 1 to
        // 4. Thing 23 has kind 2, tier 7 - 4 = 3 and form 3 + 1 = 4.
        int kind = thing % 3, tier = 7 - thing / 5 % 7, form = thing / 3 % 4 + 1;
        // Thing 23 gives icon_ruzaz_equipment_3004. Thing 0, with form 1, kind 0 and tier 7, gives
        // icon_equipment_1014; the doubled tier is padded to two digits.
        std::string icon = kind == 2 ? fmt::format("ruzazEquipment/icon_ruzaz_equipment_{}00{}", tier, form)
                                     : fmt::format("equipment/icon_equipment_{}{}{:02}", form, kind, 2 * tier);
        // A new look for each call, so what isn't set below is blank and doesn't remain from the
        // thing the slot showed before.
        ItemLook look{.icon = SamplePicture(icon), .tier = tier};
        look.isOwned = thing % 9 != 7;
        look.isChosen = thing == chosen;
        // A thing that isn't owned, such as 7 or 16, shows only its picture and tier.
        if (look.isOwned) {
            look.stars = kind == 2 ? 8 - thing / 3 % 8 : 0;
            look.grade = kind == 2 ? 0 : 5 - thing % 5;
            // The levels fall along the list: +121 for thing 0, +61 for thing 1, and +1 from thing
            // 120 on. One thing in four has none.
            look.label = thing % 4 == 3 ? "" : fmt::format("+{}", 120 / (thing + 1) + 1);
            look.countText = kind == 2 ? "" : fmt::format("{}/5", thing * 7 % 13);
            look.isWorn = thing < 2, look.isNew = thing % 23 == 9, look.isLocked = thing % 17 == 4;
        }
        slot.Show(look);
        slot.Host().Get<Button>()->argument = std::to_string(thing);
    }
};

struct Stat {
    std::string name;
    // The gain is per level, so a stat's value is its gain times the level.
    int icon, gain;
    bool operator==(const Stat&) const = default;
};

class StatLine : public Component {
    COMPONENT(StatLine, img_icon, txt_name, txt_value, txt_gain)

public:
    void Show(const Stat& stat, int level) {
        img_icon->sprite = SamplePicture(fmt::format("stat/icon_stat_{}", stat.icon));
        // One name serves both the line and its tooltip, so the object of the line must carry a
        // Tooltip too.
        txt_name->text = Host().Get<Tooltip>()->tipTitleText = stat.name;
        Host().Get<Tooltip>()->tipText = "레벨마다 오릅니다. 장비와 수련의 효과는 여기에 더해집니다.";
        // At level 42 a gain of 315 shows 13,230.
        txt_value->SetValue(stat.gain * level);
        txt_gain->text = LocalizeHelper::Format("+{0:N0}", stat.gain);
    }

private:
    Ref<Image> img_icon;
    Ref<Text> txt_name, txt_gain;
    Ref<RollingNumber> txt_value;
};

// Buying levels has two halves. PreviewLevel adds one level at a time to mSteps and mSum and shows
// the page as if they were bought; PayLevels hands the whole lot to send. The page never raises
// level itself: whoever receives send has to do so, or the next Refresh falls back to the old
// numbers.
class HeroPage : public UIBase {
    COMPONENT(HeroPage, stars, txt_level, txt_power, levels, stats, btn_levelup, badge, things)
    ACTIONS(HeroPage, ShowKind, LevelUpOnce, PreviewLevel, PayLevels)

public:
    static constexpr auto gold = eSubTypeResource::gold;
    static constexpr int maxLevel = 60;
    int level = 42;
    // In place of the server: how many levels for how much.
    Callback<int, BigInteger> send;
    Ref<PriceButton> btn_levelup;
    Ref<SampleGrid> things;

    // Kind 0 shows all 200 things, and 1 to 3 pick those whose number leaves 0 to 2 when divided
    // by three. The list goes back to its top, because the old position means nothing among other
    // things.
    void ShowKind(int kind) {
        std::vector<int> shown;
        for (int thing = 0; thing < 200; ++thing) {
            if (kind == 0 || thing % 3 == kind - 1) shown.push_back(thing);
        }
        things->SetItems(shown);
        things->ScrollToItem(0);
    }
    // A single tap takes the same way as a longer press, with one step. If the gold doesn't
    // suffice, no step is added and nothing is sent.
    void LevelUpOnce() {
        PreviewLevel();
        PayLevels();
    }
    void PreviewLevel() {
        BigInteger sum = mSum + Cost(level + mSteps);
        // The whole sum is compared, not just the next level, because the gold of the earlier
        // steps hasn't been taken yet. From level 42 the first step costs 12,600 and the second
        // 12,900, so two need 25,500. A step that is too dear leaves the sum and the count as they
        // were.
        if (sum > ResourceInfoExtension::GetAmount(gold)) return btn_levelup->LetGo();
        mSum = sum, ++mSteps;
        Refresh();
    }
    void PayLevels() {
        // Both are set back to zero before send runs, so the same levels can't be sent twice, even
        // if the receiver calls back into the page.
        if (mSteps > 0) send(std::exchange(mSteps, 0), std::exchange(mSum, 0));
        Refresh();
    }

private:
    // Takes the level that is left behind, so going from 42 to 43 costs 300 x 42.
    static BigInteger Cost(int from) { return 300 * from; }
    void OnShow() override {
        UIBase::OnShow();
        stars->SetCount(4);
        badge->SetCount(3);
        Refresh();
    }
    void Refresh() {
        // Steps that aren't paid yet count as reached. With two of them at level 42 the page shows
        // Lv.44, a power of 824,164 and the price of the next level, 13,200.
        int shown = level + mSteps;
        const Stat all[] = {{"공격력", 1, 315}, {"체력", 5, 2840}, {"방어", 6, 96}, {"관통", 7, 12}};
        txt_level->text = fmt::format("Lv.{}", shown);
        txt_power->SetValue(shown * 18'731);
        levels->SetValue(shown, maxLevel);
        stats->Show<StatLine>(all, [&](StatLine& line, const Stat& stat) { line.Show(stat, shown); });
        // At level 60 there is no next price, so the button shows that the end is reached.
        shown < maxLevel ? btn_levelup->SetCost(gold, Cost(shown)) : btn_levelup->SetMax();
    }

    Ref<Repeater> stars, stats;
    Ref<Text> txt_level;
    Ref<RollingNumber> txt_power;
    Ref<ProgressBar> levels;
    Ref<Badge> badge;
    int mSteps = 0;
    // Always the cost of the mSteps levels that follow level. The two change together, or send
    // would ask a wrong price for its levels.
    BigInteger mSum;
};

// ---- The shop ----

struct Offer {
    struct Reward {
        int icon, tier;
        int64_t count;
        bool operator==(const Reward&) const = default;
    };
    std::string name;
    int art;
    std::vector<Reward> rewards;
    eSubTypeResource currency = eSubTypeResource::diamond;
    int cost = 0;
    // When this is set, it takes the place of currency and cost.
    std::string priceText;
    // A worth or a time of 0 means that there is none, and the card then shows no badge or clock.
    int bought = 0, limit = 1, worth = 0, secondsLeft = 0;
};

class OfferCard : public Component {
    COMPONENT(OfferCard, goods, txt_name, img_art, txt_left, rewards, txt_limit, btn_buy, obj_worth, txt_worth)
    ACTIONS(OfferCard, OnClickBuy)

public:
    // Sets or clears every part, since a card may have shown another offer before. It keeps the
    // offer itself, so that a purchase is counted there and not in the card.
    void Show(Shared<Offer> offer) {
        mOffer = offer;
        bool isSoldOut = offer->bought >= offer->limit;
        goods->grey = isSoldOut;
        txt_name->text = offer->name;
        img_art->sprite = SampleIcon(offer->art);
        rewards->Show<ItemSlot>(offer->rewards, [](ItemSlot& slot, const Offer::Reward& reward) {
            slot.Show({.icon = SampleIcon(reward.icon), .tier = reward.tier, .count = reward.count});
        });
        txt_limit->text = fmt::format("{} <color=yellow>{}/{}</color>", LocalizeHelper::GetText("구매 제한"),
                                      offer->bought, offer->limit);
        // A sold out offer doesn't boast of its worth any more.
        obj_worth->SetActive(offer->worth > 0 && !isSoldOut);
        txt_worth->text = LocalizeHelper::Format("{0}%<br>가치", offer->worth);
        // The seconds count from the moment of showing; the countdown itself wants a point in
        // time.
        offer->secondsLeft > 0 ? txt_left->SetEnd(TimeManager::I().GetUnixServerTime() + offer->secondsLeft)
                               : txt_left->Clear();
        // Leaves before a price is set, which would otherwise replace the sold out look of the
        // button.
        if (isSoldOut) return btn_buy->SetMax();
        offer->priceText.empty() ? btn_buy->SetCost(offer->currency, offer->cost)
                                 : btn_buy->SetPriceText(offer->priceText);
    }
    void OnClickBuy() {
        // Only the count goes up; nothing is taken from the player. Showing the offer again
        // updates the limit and greys the card when the last one is gone.
        if (btn_buy->IsAffordable()) ++mOffer->bought;
        Show(mOffer);
    }

private:
    Ref<CanvasGroup> goods;
    Ref<Text> txt_name, txt_limit, txt_worth;
    Ref<Image> img_art;
    Ref<Countdown> txt_left;
    Ref<Repeater> rewards;
    Ref<PriceButton> btn_buy;
    Ref<Object> obj_worth;
    Shared<Offer> mOffer;
};

// The items are shared offers, so what was bought is remembered when a card is filled anew.
class OfferGrid : public ListAdapter<Shared<Offer>, OfferCard> {
    COMPONENT(OfferGrid)
    void Fill(OfferCard& card, const Shared<Offer>& offer, int) override { card.Show(offer); }
};

class ShopPage : public UIBase {
    COMPONENT(ShopPage, badge, txt_reset, offers)
    ACTIONS(ShopPage, ShowShelf)

public:
    void ShowShelf(int shelf) {
        using enum eSubTypeResource;
        // Chosen to bring out the different cards: free, with a deadline, priced in money, paid by
        // an advertisement, and sold out at 5 of 5.
        const Offer all[] = {
            {"오늘의 선물", 401, {{1, 4, 100}, {2, 2, 50'000}}},
            {"소환권 꾸러미", 205, {{205, 5, 10}, {200, 3, 30}, {203, 4, 5}}, diamond, 1500, "", 1, 3, 500, 13'507},
            {"집사의 비밀 금고",
             811,
             {{1, 6, 12'000}, {11, 4, 800}, {2, 5, 25'000'000}},
             none,
             0,
             "₩33,000",
             0,
             1,
             1200,
             190'000},
            {"성장 지원 꾸러미", 404, {{6, 5, 120}, {10, 3, 4500}}, diamond, 9800, "", 0, 5},
            {"모험가의 가방", 356, {{101, 2, 2}, {102, 2, 2}, {103, 2, 2}}, none, 0, "광고보기", 2, 3},
            {"골드 상자", 400, {{2, 3, 1'200'000}}, diamond, 300, "", 5, 5},
            {"보물 상자", 402, {{810, 4, 3}, {9, 3, 20}}, gold, 250'000, "", 0, 2, 300},
        };
        std::vector<Shared<Offer>> shown;
        // Shelf 0 shows 14 offers, shelf 1 shows 9 and shelf 2 shows 4, each beginning one offer
        // later and starting over after the seventh. Every entry is a copy of its own, so buying
        // one leaves its double untouched, and opening a shelf again forgets what was bought.
        for (int i = 0; i < 14 - 5 * shelf; ++i)
            shown.push_back(std::make_shared<Offer>(all[(i + shelf) % std::size(all)]));
        offers->SetItems(shown);
        badge->SetCount(1);
        // Counted from the start of the server's day: shelf 0 ends at the next midnight, shelf 1
        // after 7 days and shelf 2 after 13.
        txt_reset->SetEnd(TimeManager::I().GetServerTime().Date() + std::chrono::days(1 + 6 * shelf));
    }

private:
    Ref<Badge> badge;
    Ref<Countdown> txt_reset;
    Ref<OfferGrid> offers;
};

/*
 * Draws the training page from the user data and sends its purchases. A change event reaches the
 * page's Refresh, which offers the batch sizes and hands each hero to a slot; the slot then looks
 * up its own level and price. The batch size is shared by all slots through
 * player_enchant_count_type in the user data. A purchase runs from the button through the slot's
 * callback to the network, and nothing here alters the stored level.
 */
#include "game/battle/stats/AttributeController.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/net/HeroCalls.h"
#include "game/tables/StatTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/growth/GainLine.h"
#include "game/ui/widgets/LevelUpButton.h"
#include "game/ui/widgets/PresetBar.h"
#include "game/ui/widgets/ProgressBar.h"
#include "game/ui/widgets/TabbedScreen.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/Pictures.h"
#include "game/userdata/queries/UserInfoExtension.h"

// The screen for the growth of the whole account. Its pages are training, account level, promotion, titles, fitness,
// limit stats and the space police. Shortcuts use the numbers of the tabs in this order.
class GrowthPopup : public TabbedScreen {
    COMPONENT(GrowthPopup)
};

// The training of one hero. Each level costs gold and raises attack and hit points.
class PlayerEnchantInfoSlot : public Component {
    COMPONENT(PlayerEnchantInfoSlot, img_hero, txt_name, txt_lv, txt_max_lv, levels, gains, btn_train, obj_pipmark)
    ACTIONS(PlayerEnchantInfoSlot, Refresh)

public:
    void SetInfo(ePlayerType hero);
    void Refresh();

private:
    Network::SentCall SendPlayerEnchant(int count);

    Ref<Image> img_hero;
    Ref<Text> txt_name, txt_lv, txt_max_lv;
    Ref<ProgressBar> levels;
    Ref<GainList> gains;
    Ref<LevelUpButton> btn_train;
    Ref<Object> obj_pipmark;

    // Refresh and the purchase callback both read this, so SetInfo must store it before anything
    // else is drawn.
    ePlayerType playerType{};
};

// The training page: all four heroes, and a choice of how many levels one press buys.
class PlayerStatEnchantInfoPopup : public Component {
    COMPONENT(PlayerStatEnchantInfoPopup, playerEnchantInfos, selectCountType)

private:
    void OnShow() override;
    void Refresh();

    Ref<Repeater> playerEnchantInfos;
    Ref<PresetBar> selectCountType;
};

// ---- A hero ----

// The total attack and hit points for a training level.
static std::array<int64_t, 2> GetStatEnchant(ePlayerType hero, int level) {
    std::array<int64_t, 2> sums{};
    // Each band adds its share for the same level: bands giving {100, 50} and {30, 20} sum to
    // {130, 70}. The order is attack, then hit points, as Refresh labels them.
    for (auto& band : TableMgr::GetList<tc_stat_enchant>(hero)) {
        StatGains gains = band->Stats(level);
        // Takes the shorter of the two sizes, so a band with one stat is not read past its end and
        // a third stat is ignored.
        for (size_t i = 0; i < std::min(sums.size(), gains.size()); ++i) sums[i] += int64_t(gains[i].value);
    }
    return sums;
}

// Works on summed totals instead of a StatGain, so it follows the rule of Gain::Of by hand: equal
// totals leave the next value empty, which hides it.
static Gain TrainingGain(std::string name, int64_t now, int64_t next) {
    return {.name = std::move(name),
            .now = "+" + UICommonMethod::GetResourceUnit(now),
            .next = next == now ? "" : UICommonMethod::GetResourceUnit(next)};
}

void PlayerEnchantInfoSlot::SetInfo(ePlayerType hero) {
    playerType = hero;
    // The slots come from one template, so hero names are added to tell the objects and their
    // buttons apart.
    Host().name = fmt::format("training_{}", NameOf(hero));
    btn_train->Host().name = fmt::format("btn_train_{}", NameOf(hero));
    img_hero->sprite = LoadIcon("icon_player_", int(hero) * 1000);
    txt_name->text = UserInfoExtension::GetPlayerName(hero);
    Refresh();
}

void PlayerEnchantInfoSlot::Refresh() {
    auto& user = User();
    auto training = FindHeld<PlayerEnchantInfo>(user, playerType);
    auto price = tc_stat_enchant::Price(playerType);
    int batch = tc_stat_enchant::Batch(user.player_enchant_count_type);
    // A hero without a training record starts at level 0. The texts, bar and gains below use the
    // level that Offer returns, not the stored one, so they agree with each other.
    int level = btn_train->Offer({.key = int(playerType),
                                  .price = price,
                                  .level = training ? training->lv : 0,
                                  .batch = batch,
                                  .buy = [this](int count) { return SendPlayerEnchant(count); }});

    txt_lv->text = "Lv." + UICommonMethod::GetThousandCommaText(level);
    txt_max_lv->text = "Max Lv." + UICommonMethod::GetThousandCommaText(price.Top());
    levels->SetValue(level, price.Top());
    // The preview covers the whole batch: at level 20 with a batch of 10 it compares 20 with 30.
    auto now = GetStatEnchant(playerType, level), next = GetStatEnchant(playerType, level + batch);
    gains->SetItems({TrainingGain("공격력", now[0], next[0]), TrainingGain("체력", now[1], next[1])});
    obj_pipmark->SetActive(btn_train->IsAffordable());
}

Network::SentCall PlayerEnchantInfoSlot::SendPlayerEnchant(int count) {
    auto celebrate = [this] { PlayEffect(GrowthEffect::FxStatLevelUp, img_hero->Host(), SOUND::None, 1.5f); };
    return Network::SendEnchantPlayerStat(playerType, count).Then({shown, celebrate});
}

// ---- The page ----

void PlayerStatEnchantInfoPopup::OnShow() {
    UserState::Changed.Add(shown, [this] { Refresh(); });
    Refresh();
}

void PlayerStatEnchantInfoPopup::Refresh() {
    // The batch size comes before the slots, which read the same field themselves when they are
    // drawn.
    selectCountType->OfferBatches(tc_stat_enchant::batches, User().player_enchant_count_type,
                                  Network::SendPlayerEnchantCountType);
    playerEnchantInfos->Show<PlayerEnchantInfoSlot>(AttributeController::heroes,
                                                    [](auto& slot, ePlayerType hero) { slot.SetInfo(hero); });
}

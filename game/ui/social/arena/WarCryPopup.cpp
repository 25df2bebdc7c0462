/*
 * Lists the levels of the war cry with their bonuses and lets the player buy the next one. The
 * popup holds a single gauge value and hands it to the rows, and each row works out its own part
 * of it. Refresh derives the rest from the player's current level. After a purchase AnimateEnchant
 * raises the gauge itself, and Refresh stands back until it has finished.
 */
#include "engine/time/Clock.h"
#include "engine/ui/ListAdapter.h"
#include "game/core/assets/SoundManager.h"
#include "game/core/ui/UIBase.h"
#include "game/net/ArenaCalls.h"
#include "game/tables/ArenaTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/widgets/AbilitySlot.h"
#include "game/ui/widgets/NeedResourceSlot.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/Pictures.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

using WarCryLevel = Shared<const tc_pvp_war_cry>;

static int OwnLevel() {
    return User().war_cry_lv;
}

static std::vector<Ability> BonusesOf(const tc_pvp_war_cry& level) {
    std::vector<Ability> bonuses;
    // Types and values are paired by index, so a surplus entry in the longer of the two columns is
    // ignored.
    for (size_t i = 0; i < std::min(level.STAT_TYPE.size(), level.STAT_VALUE.size()); ++i)
        bonuses.emplace_back(eUserStatType(level.STAT_TYPE[i]), level.STAT_VALUE[i]);
    return bonuses;
}

// One level with its bonuses. The gauges of all rows form one long gauge, which is filled up to the player's level.
class WarCryBuffSlot : public Component {
    COMPONENT(WarCryBuffSlot, img_state, img_arrow, img_gauge_bg, img_gauge, txt_lv, ablilitySlots, img_fade_bg)

public:
    void SetInfo(const WarCryLevel& row);
    // `gauge` is the player's level. It has a fraction while it rises to the next level.
    void ShowGauge(float gauge);

private:
    Ref<Image> img_state, img_arrow, img_gauge;
    Ref<RectTransform> img_gauge_bg;
    Ref<Text> txt_lv;
    Ref<AbilityList> ablilitySlots;
    Ref<Object> img_fade_bg;
    int mLevel = 0;
};

LIST_ADAPTER(WarCryListAdapter, WarCryLevel, WarCryBuffSlot);

void WarCryBuffSlot::SetInfo(const WarCryLevel& row) {
    mLevel = row->LEVEL;
    Host().name = fmt::format("war_cry_{}", mLevel);
    txt_lv->text = fmt::format("Lv.{}", mLevel);
    auto bonuses = BonusesOf(*row);
    ablilitySlots->SetItems(bonuses);
    // Grows by 60 for each bonus: a level with two of them gets 86 + 120 = 206.
    img_gauge_bg->height = 86 + 60 * float(bonuses.size());
}

void WarCryBuffSlot::ShowGauge(float gauge) {
    // The fraction is cut off, so while the gauge rises from 4 to 5, level 4 stays the yellow one
    // until 5 is reached.
    bool isCurrent = int(gauge) == mLevel;
    auto frames = fmt::format("01_Contents/UI/Pvp/RES/Bundle/Textures/gauge_frame_{}_0", isCurrent ? "yellow" : "blue");
    img_state->sprite = LoadPicture(frames, 1);
    img_arrow->sprite = LoadPicture(frames, 2);
    // A row covers the half level below its own and the half above. For level 5 a gauge of 4.5
    // leaves it empty, 5 fills half of it and 5.5 fills it up.
    img_gauge->amount = std::clamp(gauge - float(mLevel) + 0.5f, 0.f, 1.f);
    // A whole gauge value never passes this test, so the object shows only during the rise to the
    // next level.
    img_fade_bg->SetActive(isCurrent && gauge > float(mLevel));
}

// The levels of the war cry, the highest at the top, and the button to buy the next one with arena stones.
class WarCryPopup : public UIBase {
    COMPONENT(WarCryPopup, scrollRect, txt_level, obj_clear, obj_next, needResourceSlot, obj_click_lock)
    ACTIONS(WarCryPopup, OnClickEnchant)

public:
    void OnClickEnchant() {
        // The animation waits for the reply, because it takes OwnLevel() to be the level just
        // bought.
        Network::SendWarCryLevelUp().Then({shown, [this] { shown.Run(AnimateEnchant()); }});
    }

private:
    void OnCreate() override;
    void OnShow() override;
    void Refresh();
    void SetGauge(float gauge);
    // Scrolls until this level is at the top of the list.
    void ScrollToLevel(int level, float seconds = 0);
    Task<> AnimateEnchant();

    Ref<WarCryListAdapter> scrollRect;
    Ref<Text> txt_level;
    Ref<Object> obj_clear, obj_next, obj_click_lock;
    Ref<NeedResourceSlot> needResourceSlot;
    float mGauge = 0;
};

void WarCryPopup::OnCreate() {
    UIBase::OnCreate();
    // SetGauge reaches only the rows that exist at that moment. A row filled later gets the
    // current value here.
    scrollRect->onFill = [this](WarCryBuffSlot& slot, auto&, int) { slot.ShowGauge(mGauge); };
}

void WarCryPopup::OnShow() {
    UIBase::OnShow();
    // An animation cut short could leave the lock on, and Refresh below would then return without
    // doing anything.
    obj_click_lock->SetActive(false);
    auto levels = TableMgr::GetAllList<tc_pvp_war_cry>();
    scrollRect->SetItems({levels.rbegin(), levels.rend()});
    Refresh();
    ScrollToLevel(OwnLevel() + 2);
    UserState::Changed.Add(shown, [this] { Refresh(); });
}

void WarCryPopup::Refresh() {
    // The lock is on while AnimateEnchant runs. Without this check a change of the user's state
    // would make the gauge jump to its end.
    if (obj_click_lock->IsActive()) return;
    SetGauge(float(OwnLevel()));
    txt_level->text = fmt::format("Lv.{}", OwnLevel());
    // Null above the highest level. There is then no price to show, and obj_clear takes the place
    // of obj_next.
    auto next = TableMgr::Get<tc_pvp_war_cry>(OwnLevel() + 1);
    obj_clear->SetActive(!next);
    obj_next->SetActive(next != nullptr);
    if (next)
        needResourceSlot->SetNeedResourceSlot(ResourceInfoExtension::GetAmount(eSubTypeResource::pvp_stone),
                                              next->COST);
}

void WarCryPopup::SetGauge(float gauge) {
    mGauge = gauge;
    for (auto* slot : scrollRect->Host().GetAllBelow<WarCryBuffSlot>()) slot->ShowGauge(gauge);
}

void WarCryPopup::ScrollToLevel(int level, float seconds) {
    // The list runs from the highest level down: of 30 levels, level 12 has index 18. Levels above
    // the last would give a negative index, so they lead to the top row.
    scrollRect->ScrollToItem(std::max(scrollRect->Count() - level, 0), seconds);
}

Task<> WarCryPopup::AnimateEnchant() {
    obj_click_lock->SetActive(true);
    ScrollToLevel(OwnLevel() + 1, 0.5f);
    // The level has already gone up, so the gauge starts one below it and gains one level in one
    // second.
    float from = float(OwnLevel() - 1);
    for (float seconds = 0; seconds < 1; seconds += Clock::I().Delta()) {
        SetGauge(from + seconds);
        co_await NextFrame();
    }
    SoundManager::I().PlaySFXOneShot(SOUND::enchant_success);
    // The lock must go before Refresh, which also sets the gauge to the exact level, as the loop
    // stops just short of it.
    obj_click_lock->SetActive(false);
    Refresh();
}

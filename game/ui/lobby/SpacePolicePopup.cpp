/*
 * Lets the player raise stats that are grouped in steps, and reset them all. The page lists one
 * slot per table row, each with a smaller slot per stat, and a click on a stat opens the popup
 * that buys its levels. A PoliceStat, which is a table row and an index, is passed along this path
 * and reads the levels from the user's data whenever it is asked. Purchases and resets are only
 * sent to the server, and the views redraw when the user's state changes.
 */
#include "engine/ui/ListAdapter.h"
#include "game/battle/stats/StatSources.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UIBase.h"
#include "game/net/CollectionCalls.h"
#include "game/tables/ConstTables.h"
#include "game/tables/StatTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/growth/StickerStatPopup.h"
#include "game/ui/widgets/GrowthEffect.h"
#include "game/ui/widgets/PriceButton.h"
#include "game/ui/widgets/ProgressBar.h"
#include "game/ui/widgets/Refuse.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/ResourceInfoExtension.h"
#include "game/userdata/queries/Reward.h"
#include "game/userdata/queries/UserInfoExtension.h"

using UserInfoExtension::IsOpenSpacePoliceStat;

namespace {

constexpr auto points = eSubTypeResource::space_police_point;

// A step for which the player holds no record yet counts as level 0.
int StepLevel(int step) {
    auto info = FindHeld<SpacePoliceStepInfo>(User(), step);
    return info ? info->level : 0;
}

// A stat of one step, with the player's level.
struct PoliceStat {
    Shared<const tc_space_police_stat> row;
    // The position in the row's parallel lists STAT_TYPE and STAT_MAX_LEVEL, and also part of the
    // key of the player's record. An index outside the lists makes at() throw.
    int index = 0;

    bool operator==(const PoliceStat&) const = default;

    eUserStatType Type() const { return eUserStatType(row->STAT_TYPE.at(size_t(index))); }
    int MaxLevel() const { return row->STAT_MAX_LEVEL.at(size_t(index)); }
    int Level() const {
        // Looked up at each call and not stored, so a copy of this struct held by a slot or popup
        // still gives the current level after a purchase. Without a record the level is 0.
        auto info = FindHeld<SpacePoliceStatInfo>(User(), row->STEP, index);
        return info ? info->level : 0;
    }
    // Also true for a level above the maximum, for instance if the table's limit is lower than
    // what the player already has.
    bool IsMax() const { return Level() >= MaxLevel(); }
    // The price of the next level; none at the highest level.
    std::optional<BigInteger> Cost() const { return IsMax() ? std::nullopt : row->Cost(StepLevel(row->STEP)); }
    std::string LevelText() const { return fmt::format("Lv.{}/{}", Level(), MaxLevel()); }
    // Takes the level as a parameter so that the popup can also preview the next one. It doesn't
    // compare it with the maximum, so the caller has to.
    std::string EffectText(int level) const {
        return UserInfoExtension::GetStatNameValue(Type(), row->Stat(size_t(index), level).value);
    }
};

// The condition for opening a step.
std::string LockText(int step) {
    // The condition is in the row of the step before: for step 3 the text names step 2 and its
    // NEED_LEVEL. A step without a predecessor gets an empty text.
    auto before = TableMgr::Get<tc_space_police_stat>(step - 1);
    return before ? LocalizeHelper::Format("{0}단계 레벨 {1} 달성 시 해금", before->STEP, before->NEED_LEVEL) : "";
}

}  // namespace

// ---- Raising a stat ----

// Buys levels of one stat, one at a time. Closes when the highest level is reached.
class SpacePoliceLevelUpPopup : public UIBase {
    COMPONENT(SpacePoliceLevelUpPopup, img_stat_icon, txt_stat_name, txt_stat_lv, txt_stat_cur_lv, txt_stat_cur_desc,
              txt_stat_next_lv, txt_stat_next_desc, btn_levelup)
    ACTIONS(SpacePoliceLevelUpPopup, OnClickLevelUp)

public:
    void SetInfo(PoliceStat stat, Callback<> onMaxLevel);
    void OnClickLevelUp();

private:
    void OnShow() override;
    void Refresh();
    void Celebrate();

    Ref<Image> img_stat_icon;
    Ref<Text> txt_stat_name, txt_stat_lv, txt_stat_cur_lv, txt_stat_cur_desc, txt_stat_next_lv, txt_stat_next_desc;
    Ref<PriceButton> btn_levelup;

    PoliceStat mStat;
    Callback<> mOnMaxLevel;
};

void SpacePoliceLevelUpPopup::OnShow() {
    UIBase::OnShow();
    // The popup is opened before SetInfo gives it a stat, so Refresh has to cope with an empty row
    // until then.
    UserState::Changed.Add(shown, [this] { Refresh(); });
}

void SpacePoliceLevelUpPopup::SetInfo(PoliceStat stat, Callback<> onMaxLevel) {
    mStat = std::move(stat);
    mOnMaxLevel = std::move(onMaxLevel);
    Refresh();
}

void SpacePoliceLevelUpPopup::Refresh() {
    if (!mStat.row) return;
    int level = mStat.Level();
    img_stat_icon->sprite = UserInfoExtension::GetStatIcon(mStat.Type());
    txt_stat_name->text = UserInfoExtension::GetStatName(mStat.Type());
    txt_stat_lv->text = mStat.LevelText();
    txt_stat_cur_lv->text = fmt::format("Lv.{}", level);
    txt_stat_cur_desc->text = mStat.EffectText(level);
    // At level 4 of 5 this shows Lv.5 and its effect. At 5 of 5 it shows Lv.Max and a message
    // instead, so no effect is requested for a level beyond the maximum.
    txt_stat_next_lv->text = mStat.IsMax() ? "Lv.Max" : fmt::format("Lv.{}", level + 1);
    txt_stat_next_desc->text =
        mStat.IsMax() ? LocalizeHelper::GetText("최대 레벨입니다.") : mStat.EffectText(level + 1);
    // The price depends on the level of the whole step, not on that of this stat, so buying a
    // different stat of the step can change it too.
    auto cost = mStat.Cost();
    cost ? btn_levelup->SetCost(points, *cost) : btn_levelup->SetMax();
}

void SpacePoliceLevelUpPopup::OnClickLevelUp() {
    // Sends nothing without a stat, at the highest level or with too few points. Cost() is worked
    // out anew here, so the check uses the current levels and not the price last drawn.
    auto cost = mStat.row ? mStat.Cost() : std::nullopt;
    if (!cost || ResourceInfoExtension::IsNotEnoughResource(points, *cost)) return;
    Network::SendSpacePoliceLevelUp(mStat.row->STEP, mStat.index).Then({shown, [this] { Celebrate(); }});
}

void SpacePoliceLevelUpPopup::Celebrate() {
    // Relies on the user's data already containing the new level when the reply is handled. Below
    // the maximum the popup stays open for the next purchase.
    if (!mStat.IsMax()) return PlayEffect(GrowthEffect::FxEnchantSuccess, img_stat_icon->Host(), SOUND::level_up);
    CloseUI();
    // Called after closing, so the page plays its own effect once this popup is gone.
    mOnMaxLevel();
}

// ---- The steps ----

// One stat of a step, with a badge if the player can buy its next level.
class SpacePoliceStatSlot : public Component {
    COMPONENT(SpacePoliceStatSlot, img_stat_icon, txt_stat_name, txt_stat_lv, obj_pipmark)
    ACTIONS(SpacePoliceStatSlot, OnClickButton)

public:
    void SetInfo(const PoliceStat& stat);
    // Defined below SpacePolicePopup, because it takes the address of a method of that class and
    // so needs its full definition.
    void OnClickButton();

private:
    Ref<Image> img_stat_icon;
    Ref<Text> txt_stat_name, txt_stat_lv;
    Ref<Object> obj_pipmark;

    PoliceStat mStat;
};

void SpacePoliceStatSlot::SetInfo(const PoliceStat& stat) {
    mStat = stat;
    Host().name = fmt::format("police_{}_{}", stat.row->STEP, stat.index);
    // The selected look of the button marks a stat at its highest level.
    Host().Get<Button>()->selected = stat.IsMax();
    img_stat_icon->sprite = UserInfoExtension::GetStatIcon(stat.Type());
    txt_stat_name->text = UserInfoExtension::GetStatName(stat.Type());
    txt_stat_lv->text = stat.LevelText();
    auto cost = stat.Cost();
    // The badge needs an open step, a level left to buy and enough points. Exactly enough will do:
    // a price of 30 with 30 points shows it. `cost` is tested before it is read, as it is empty at
    // the highest level.
    obj_pipmark->SetActive(IsOpenSpacePoliceStat(stat.row->STEP) && cost &&
                           *cost <= ResourceInfoExtension::GetAmount(points));
}

// One step with its level and its stats. It is locked until the previous step has reached a certain level.
class SpacePoliceSlot : public Component {
    COMPONENT(SpacePoliceSlot, txt_step, step_level, slots, obj_lock, txt_lock)

public:
    void SetInfo(const Shared<const tc_space_police_stat>& row) {
        Host().name = fmt::format("police_step_{}", row->STEP);
        txt_step->text = LocalizeHelper::Format("{0}단계", row->STEP);
        // The bar is measured against NEED_LEVEL, the same value that the next step's lock text
        // names as its condition.
        step_level->SetValue(StepLevel(row->STEP), row->NEED_LEVEL, row->STEP);
        std::vector<PoliceStat> stats;
        // One entry per stat type of the row: four types give the indexes 0 to 3. Each entry
        // shares the row and doesn't copy it.
        for (int index = 0; index < std::ssize(row->STAT_TYPE); ++index) stats.push_back({row, index});
        slots->Show<SpacePoliceStatSlot>(stats, [](auto& slot, auto& stat) { slot.SetInfo(stat); });
        obj_lock->SetActive(!IsOpenSpacePoliceStat(row->STEP));
        txt_lock->text = LockText(row->STEP);
    }

private:
    Ref<Text> txt_step, txt_lock;
    Ref<ProgressBar> step_level;
    Ref<Repeater> slots;
    Ref<Object> obj_lock;
};

LIST_ADAPTER(SpacePoliceListAdapter, Shared<const tc_space_police_stat>, SpacePoliceSlot);

// ---- The page ----

// A page of the growth screen: stats that are bought with space police points, step by step. Diamonds pay for resetting
// them all.
class SpacePolicePopup : public Component {
    COMPONENT(SpacePolicePopup, scrollView)
    ACTIONS(SpacePolicePopup, OnClickShowStatList, OnClickResetStep)

public:
    void OnClickShowStatList();
    void OnClickResetStep();
    void EffectMaxLevel() { PlayEffect(GrowthEffect::FxCombineAll, Host(), SOUND::combine_all); }
    void EffectReset() { PlayEffect(GrowthEffect::FxPlayerBreakLimit, Host(), SOUND::breaklimit); }

private:
    void OnShow() override {
        UserState::Changed.Add(shown, [this] { Refresh(); });
        Refresh();
    }
    void Refresh() {
        auto rows = TableMgr::GetAllList<tc_space_police_stat>();
        // Locked steps are listed too, and each slot shows its own lock.
        scrollView->SetItems({rows.begin(), rows.end()});
    }

    Ref<SpacePoliceListAdapter> scrollView;
};

void SpacePoliceStatSlot::OnClickButton() {
    // A stat of a locked step can still be clicked, but it only gives the reason, in the words
    // that the step's lock shows.
    if (!IsOpenSpacePoliceStat(mStat.row->STEP)) return Refuse(LockText(mStat.row->STEP));
    auto* popup = AppManager::I().OpenUI<SpacePoliceLevelUpPopup>(
        "01_Contents/UI/SpacePolice/RES/Bundle/SpacePoliceLevelUpPopup");
    // The slot finds the page among its parents and passes that page's effect as the callback, so
    // reaching the highest level is celebrated on the page and not on the slot.
    if (popup) popup->SetInfo(mStat, {Host().GetAbove<SpacePolicePopup>(), &SpacePolicePopup::EffectMaxLevel});
}

void SpacePolicePopup::OnClickShowStatList() {
    StickerStatPopup::Open("우주 경찰 지령 보유 효과", eStatSource::SpacePolice);
}

void SpacePolicePopup::OnClickResetStep() {
    // The reward is created without an amount, as only its name is needed. The number in the
    // question comes from the table of constants.
    auto question = LocalizeHelper::Format("{0} <color=green>{1}</color>개를 사용하여 스탯을 초기화 하시겠습니까?",
                                           Reward{eRewardMainType::resource, int(eSubTypeResource::diamond)}.Name(),
                                           tc_const::Value("space_police_reset"));
    // Only prepared here and handed to AskFirst together with the question. The effect is tied to
    // the reply, so it doesn't play when the request is merely sent.
    auto reset = [this] { Network::SendSpacePoliceReset().Then({this, &SpacePolicePopup::EffectReset}); };
    AskFirst(question, {this, reset});
}

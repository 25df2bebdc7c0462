/*
 * Raises the account level with experience, and the account's stats with the points earned that
 * way. The page sends the level-up request, plays an effect after it, and rebuilds the sorted list
 * of stats whenever the user state changes. A slot hands its price, level and batch size to its
 * button, which sends the purchase through the callback it was given. The batch size is part of
 * the user data and is shared by the slots. The page keeps its latest level-up request, so that
 * holding the button sends them one after another.
 */
#include "engine/ui/ListAdapter.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/net/HeroCalls.h"
#include "game/tables/ConstTables.h"
#include "game/tables/StatTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/growth/GainLine.h"
#include "game/ui/widgets/LevelUpButton.h"
#include "game/ui/widgets/PresetBar.h"
#include "game/ui/widgets/ProgressBar.h"
#include "game/ui/widgets/Refuse.h"
#include "game/ui/widgets/RollingNumber.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/Pictures.h"
#include "game/userdata/queries/ResourceInfoExtension.h"
#include "game/userdata/queries/RewardInfoExtension.h"
#include "game/userdata/queries/UserInfoExtension.h"

using namespace ResourceInfoExtension;

// A stat of the account. Each level costs one stat point. Some stats are locked until another one has reached a certain
// level.
class UserStatLevelUpInfoSlot : public Component {
    COMPONENT(UserStatLevelUpInfoSlot, img_icon, txt_stat_name, txt_stat_lv, txt_stat_max_lv, txt_stat_value, txt_next,
              btn_stat, obj_pipmark, obj_lock, txt_lock)
    ACTIONS(UserStatLevelUpInfoSlot, Refresh)

public:
    void SetInfo(const Shared<const tc_stat_levelup>& row);
    void Refresh();

private:
    Ref<Image> img_icon;
    Ref<Text> txt_stat_name, txt_stat_lv, txt_stat_max_lv, txt_stat_value, txt_next, txt_lock;
    Ref<LevelUpButton> btn_stat;
    Ref<Object> obj_pipmark, obj_lock;

    // Set by SetInfo before its call of Refresh, which reads the row without a check.
    Shared<const tc_stat_levelup> tc;
};

LIST_ADAPTER(UserStatLevelUpListAdapter, Shared<const tc_stat_levelup>, UserStatLevelUpInfoSlot);

// The page for the account's level. With enough experience the player can press a button for the next level. Each level
// gives a stat point, which is also spent here.
class UserStatLevelUpInfoPopup : public Component {
    COMPONENT(UserStatLevelUpInfoPopup, txt_user_lv, img_exp_gauge, txt_exp, txt_desc, btn_levelup, obj_pipmark_levelup,
              selectCountType, scrollView, fxUserLevelUp)
    ACTIONS(UserStatLevelUpInfoPopup, OnClickLevelUp, RepeatLevelUp, OnClickReset, OnClickStatPoint)

public:
    void OnClickLevelUp();
    // While the button is held: the next level as soon as the server has given the last one.
    void RepeatLevelUp();
    void OnClickReset();
    void OnClickStatPoint() { Refuse("스탯 포인트는 레벨업 시 획득할 수 있습니다."); }

private:
    void OnShow() override;
    void OnHide() override { mCelebration.End(); }
    void Refresh();
    void ShowExperience();
    Task<> FxLevelUp();

    Ref<RollingNumber> txt_user_lv;
    Ref<ProgressBar> img_exp_gauge;
    Ref<Text> txt_exp, txt_desc;
    Ref<Button> btn_levelup;
    Ref<Object> obj_pipmark_levelup, fxUserLevelUp;
    Ref<PresetBar> selectCountType;
    Ref<UserStatLevelUpListAdapter> scrollView;

    // Holds the running level-up effect, so that hiding the page or starting a new effect can end
    // it.
    Scope mCelebration;
    // The latest level-up request, empty until the first one is sent. RepeatLevelUp waits for it.
    std::optional<Network::SentCall> mLevelUp;
};

// ---- What the player has ----

static int LevelOf(int tid) {
    // A stat without a record hasn't been raised yet and counts as level 0.
    auto stat = FindHeld<UserStatInfo>(User(), tid);
    return stat ? stat->lv : 0;
}

// A row whose UNLOCK_TID is 0 depends on no other stat. With a required level of 10, the stat is
// locked while the other is at 9 and opens at 10.
static bool IsLocked(const tc_stat_levelup& row) {
    return row.UNLOCK_TID > 0 && LevelOf(row.UNLOCK_TID) < row.UNLOCK_LV;
}

// Stats that can be raised come first, then locked ones, then those at the highest level.
static std::vector<Shared<const tc_stat_levelup>> RowsInOrder() {
    auto table = TableMgr::GetAllList<tc_stat_levelup>();
    std::vector<Shared<const tc_stat_levelup>> rows(table.begin(), table.end());
    // False sorts before true, and the first part of the pair decides first. A stat that can be
    // raised gives (false, false), a locked one (false, true), and one at its highest level (true,
    // ...). The stable sort keeps the order of the table within each group.
    std::ranges::stable_sort(rows, {},
                             [](auto& row) { return std::pair(LevelOf(row->TID) >= row->MAX_LV, IsLocked(*row)); });
    return rows;
}

// At this step the main quest asks for a level of any stat, and the guide points at attack, which helps a beginner most.
// The first point may only go there.
static bool WouldWasteFirstPoint(const tc_stat_levelup& row) {
    constexpr int guidedStep = 7;
    return UserInfoExtension::GetMainQuestStep(User()) == guidedStep && row.STAT_TYPE != eUserStatType::attack_a &&
           GetAmount(eSubTypeResource::stat_point) > 0;
}

// ---- A stat ----

static std::string NameWithTier(const tc_stat_levelup& row) {
    return RewardInfoExtension::GetTierName(row.TIER, true) + " " + UserInfoExtension::GetStatName(row.STAT_TYPE);
}

void UserStatLevelUpInfoSlot::SetInfo(const Shared<const tc_stat_levelup>& row) {
    tc = row;
    Host().name = fmt::format("stat_{}", tc->TID);
    btn_stat->Host().name = fmt::format("btn_stat_{}", tc->TID);
    img_icon->sprite = LoadIcon("stat/icon_stat_", tc->ICON);
    txt_stat_name->text = NameWithTier(*tc);
    txt_stat_max_lv->text = fmt::format("Max Lv.{}", tc->MAX_LV);

    bool isLocked = IsLocked(*tc);
    obj_lock->SetActive(isLocked);
    btn_stat->SetActive(!isLocked);
    // Only a stat that depends on another has a row to name here. For the others the text keeps
    // its old content, which doesn't matter because the lock is hidden.
    if (auto opener = TableMgr::Get<tc_stat_levelup>(tc->UNLOCK_TID))
        txt_lock->text = LocalizeHelper::Format("{0} 레벨 {1} 달성 필요", NameWithTier(*opener), tc->UNLOCK_LV);
    Refresh();
}

void UserStatLevelUpInfoSlot::Refresh() {
    int tid = tc->TID, batch = tc_stat_levelup::Batch(User().user_stat_count_type);
    // The slot shows the level that Offer returns, not the one it passed in, so the texts below
    // must use this variable. The callback captures the number of the stat by value and so doesn't
    // depend on which row the slot shows later.
    int level = btn_stat->Offer({.key = tid,
                                 .price = tc->Price(),
                                 .level = LevelOf(tid),
                                 .batch = batch,
                                 .refusal = WouldWasteFirstPoint(*tc) ? "공격력을 올려야합니땅!" : "",
                                 .buy = [tid](int count) { return Network::SendLevelUpUserStat(tid, count); }});

    // Compares the current value with the one after the offered batch. If 10 levels are left to
    // buy at level 20, the stat at level 20 stands beside the stat at level 30.
    Gain gain = Gain::Of(tc->Stat(level), tc->Stat(level + tc->Price().Left(level, batch)));
    txt_stat_lv->text = fmt::format("Lv.{}", level);
    txt_stat_value->text = gain.now;
    txt_next->SetActive(!gain.next.empty() && !IsLocked(*tc));
    txt_next->text = "→ " + gain.next;
    obj_pipmark->SetActive(btn_stat->IsAffordable());
}

// ---- The page ----

void UserStatLevelUpInfoPopup::OnShow() {
    UserState::Changed.Add(shown, [this] { Refresh(); });
    // FxLevelUp switches this off itself at its end, but OnHide may end it halfway. Without this
    // line the effect could still be visible when the page is shown again.
    fxUserLevelUp->SetActive(false);
    txt_desc->text =
        LocalizeHelper::Format("레벨업시 {0} 1개를 획득합니다.", GetResourceName(eSubTypeResource::stat_point));
    Refresh();
    scrollView->ScrollToItem(0);
}

void UserStatLevelUpInfoPopup::Refresh() {
    txt_user_lv->SetValue(int(User().user_lv));
    ShowExperience();
    bool canLevelUp = UserInfoExtension::CanLevelUp(User());
    btn_levelup->selected = canLevelUp;
    obj_pipmark_levelup->SetActive(canLevelUp);
    selectCountType->OfferBatches(tc_stat_levelup::batches, User().user_stat_count_type,
                                  Network::SendUserStatCountType);
    // The order is worked out anew each time, since a purchase can bring a stat to its highest
    // level or unlock another one.
    scrollView->SetItems(RowsInOrder());
}

void UserStatLevelUpInfoPopup::ShowExperience() {
    auto percent = UserInfoExtension::GetExpPercent(User());
    // The gauge takes whole numbers, so the percentage is scaled by 100 to keep two decimals:
    // 45.5% becomes 4550 of 10000. Without a percentage the gauge is full and the text says MAX.
    img_exp_gauge->SetValue(int64_t(percent.value_or(100) * 100), 100 * 100);
    txt_exp->text = percent ? TextPattern::Format("{0:0.##}%", *percent) : "MAX";
}

void UserStatLevelUpInfoPopup::OnClickLevelUp() {
    // The highest level is the last one with a row in the table. This comes before the check of
    // the experience, so that a player at that level isn't told to collect more.
    if (!TableMgr::Get<tc_account_exp>(User().user_lv + 1)) return Refuse("최대 레벨입니다.");
    if (!UserInfoExtension::CanLevelUp(User())) return Refuse("경험치가 부족합니다.");
    auto report = [] { AppManager::I().SendAppsFlyerEvent("af_level", {{"level", std::to_string(User().user_lv)}}); };
    auto celebrate = [this] {
        // An earlier effect has to end first. Otherwise its last step would switch off the object
        // while the new effect is still using it.
        mCelebration.End();
        mCelebration.Run(FxLevelUp());
    };
    // The report isn't bound to the page, but the effect is bound to the time it is shown, because
    // it uses the page's own objects.
    mLevelUp = Network::SendLevelUpUser().Then(report).Then({shown, celebrate});
}

void UserStatLevelUpInfoPopup::RepeatLevelUp() {
    if (mLevelUp && !mLevelUp->IsOver()) return;
    OnClickLevelUp();
    // Once the experience isn't enough for another level, the button is let go, so that holding it
    // doesn't repeat the refusal.
    if (!UserInfoExtension::CanLevelUp(User())) btn_levelup->LetGo();
}

Task<> UserStatLevelUpInfoPopup::FxLevelUp() {
    PlayEffect(GrowthEffect::FxPlayerLevelUp, txt_user_lv->Host(), SOUND::level_up, 1.5f);
    fxUserLevelUp->SetActive(true);
    co_await RealDelay(2000);
    fxUserLevelUp->SetActive(false);
}

void UserStatLevelUpInfoPopup::OnClickReset() {
    using enum eSubTypeResource;
    // Without a raised stat a reset would cost diamonds and give nothing back.
    if (std::ranges::none_of(User().userStatInfos, [](auto& stat) { return stat->lv > 0; }))
        return Refuse(LocalizeHelper::Format("사용한 {0}가 없습니다.", GetResourceName(stat_point)));
    int price = tc_const::Value("user_stat_level_reset_cost");
    auto question =
        LocalizeHelper::Format("스탯 포인트를 초기화 하시겠습니까?<br>{0}",
                               LocalizeHelper::Format("{0} {1}개가 소모됩니다.", GetResourceName(diamond), price));
    // The price is captured by value, so the amount checked here is the one named in the question.
    // The diamonds are checked only after the player agrees.
    AskFirst(question, {shown, [price] {
                            if (!IsNotEnoughResource(diamond, price)) Network::SendResetUserStatLevel();
                        }});
}

// The player's own profile: the box in the lobby, the list of stats, and the choice of icons and frames.
#include "engine/ui/Button.h"
#include "game/battle/stats/PlayerAttributeController.h"
#include "game/core/app/TimeManager.h"
#include "game/core/ui/UIBase.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/net/HeroCalls.h"
#include "game/tables/IconTables.h"
#include "game/tables/ShopTables.h"
#include "game/tables/StatTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/shop/HottimeBuffChecker.h"
#include "game/ui/widgets/AbilitySlot.h"
#include "game/ui/widgets/PlayerIcon.h"
#include "game/ui/widgets/ProgressBar.h"
#include "game/ui/widgets/Refuse.h"
#include "game/ui/widgets/ThingSlot.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/UserInfoExtension.h"

LIST_ADAPTER(PlayerAttrListAdapter, Ability, AbilitySlot);

// ---- The profile box ----

// Shows the player's icon, name, level, experience and power.
class UserInfoSlot : public Component {
    COMPONENT(UserInfoSlot, reportsPower, playerIcon, txt_nick, txt_lv, txt_exp, txt_power, img_exp_gauge)

public:
    using Needs = RectTransform;

private:
    void OnShow() override;
    void OnStart() override;
    void Refresh();

    // Sends the power to the server when this is first shown. The stats are computed at login, but only later changes
    // are sent from there.
    bool reportsPower = false;

    Ref<PlayerIcon> playerIcon;
    Ref<Text> txt_nick, txt_lv, txt_exp, txt_power;
    Ref<ProgressBar> img_exp_gauge;
};

void UserInfoSlot::OnShow() {
    UserState::Changed.Add(shown, [this] { Refresh(); });
    Refresh();
}

void UserInfoSlot::OnStart() {
    if (reportsPower && UserDataManager::I().userInfo) Network::SendUserTotalPower(User().total_power.ToString());
}

void UserInfoSlot::Refresh() {
    auto user = UserDataManager::I().userInfo;
    if (!user) return;
    playerIcon->SetPlayerIcon(user->uid, user->viewInfo);
    txt_nick->text = user->nick;
    txt_lv->text = "Lv." + UICommonMethod::GetThousandCommaText(int(user->user_lv));
    txt_power->text = UICommonMethod::GetResourceUnit(user->total_power);
    auto percent = UserInfoExtension::GetExpPercent(*user);
    img_exp_gauge->SetValue(int64_t(percent.value_or(100) * 100), 100 * 100);
    txt_exp->text = percent ? TextPattern::Format("{0:0.###}%", *percent) : "MAX";
}

// ---- The list of stats ----

// Lists all stats of the account, or those of one hero.
class UserInfoPopup : public UIBase {
    COMPONENT(UserInfoPopup, toggles, scrollView)
    ACTIONS(UserInfoPopup, OnChangeCategory, OnClickIcon, OnClickNick)

public:
    // 0 shows all stats, otherwise the number of a hero.
    void OnChangeCategory(int category);
    void OnClickIcon() { AppManager::I().OpenUI("01_Contents/UI/Growth/RES/Bundle/PlayerIconPopup"); }
    void OnClickNick() { AppManager::I().OpenUI("01_Contents/UI/MainUI/RES/Bundle/Prefab/ChangeNickPopup"); }

private:
    void OnShow() override;
    void RefreshList();
    // Bonuses on rewards, which the server applies and which aren't part of any hero's stats.
    StatTable Bonuses() const;

    std::vector<Ref<Button>> toggles;
    Ref<PlayerAttrListAdapter> scrollView;

    int mCategory = 0;
};

void UserInfoPopup::OnShow() {
    UIBase::OnShow();
    UserState::Changed.Add(shown, [this] { RefreshList(); });
    OnChangeCategory(0);
}

void UserInfoPopup::OnChangeCategory(int category) {
    mCategory = category;
    for (int i = 0; auto& toggle : toggles) toggle->selected = i++ == category;
    RefreshList();
    scrollView->ScrollToItem(0);
}

StatTable UserInfoPopup::Bonuses() const {
    StatTable bonuses;
    auto& time = TimeManager::I();
    for (auto& subscription : User().billingInfo.subscriptionInfos) {
        auto row = TableMgr::Get<tc_subscription_reward>(subscription->product_id);
        if (!row || subscription->expire_date <= time.GetUnixServerTime()) continue;
        for (auto [type, value] : StatList(row->STAT_TYPE, row->STAT_VALUE)) bonuses[type] += value;
    }
    for (auto& hotTime : HottimeBuffChecker::RunningBuffs()) bonuses[hotTime->statType] += hotTime->statValue;
    return bonuses;
}

// The stats from 9011 on are the final values of a hero. The tens digit stands for the hero, and the last digit is 1
// for attack or 2 for hit points.
static std::optional<BigInteger> FinalStat(const PlayerAttributeController& stats, eUserStatType type) {
    int number = int(type) - 9000;
    if (number <= 10) return {};
    auto unit = stats.unitStats.find(ePlayerType(number / 10));
    if (unit == stats.unitStats.end()) return 0;
    return number % 10 == 1 ? unit->second->attack : number % 10 == 2 ? unit->second->maxHp : 0;
}

// Totals are shown without the green colour and the plus sign of a gain.
static Ability Line(const tc_stat& stat, std::string value) {
    Ability line(LocalizeHelper::GetText(stat.NAME));
    line.value = std::move(value);
    return line;
}

void UserInfoPopup::RefreshList() {
    using namespace UserInfoExtension;
    auto& stats = *UserDataManager::I().playerAttribute;
    StatTable bonuses = mCategory == 0 ? Bonuses() : StatTable();
    std::multimap<int, Ability> sorted;
    for (auto& row : TableMgr::GetAllList<tc_stat>()) {
        if (row->EDITOR > 0 || (mCategory != 0 && row->GROUP != mCategory)) continue;
        auto type = row->STAT_TYPE;
        if (auto live = FinalStat(stats, type)) {
            if (*live > 0) sorted.emplace(row->SORT, Line(*row, UICommonMethod::GetResourceUnit(*live)));
        } else if (float sum = stats.GetStatTypeSum(type, true) + bonuses[type]; sum > 0.0001f) {
            sorted.emplace(row->SORT, Line(*row, TextPattern::Format("{0:0.###}{1}", sum, GetSuffix(type))));
        }
    }
    std::vector<Ability> lines;
    for (auto& [sort, line] : sorted) lines.push_back(line);
    scrollView->SetItems(std::move(lines));
}

// ---- Icons and frames ----

static bool IsWorn(const tc_player_icon& row) {
    auto& view = User().viewInfo;
    return row.TID == (row.TYPE == int(ePlayerIconType::icon) ? view.viewPlayerIconTid : view.viewPlayerIconFrameTid);
}

static bool IsOwned(const tc_player_icon& row) {
    return bool(FindHeld<PlayerIconInfo>(User(), row.TID));
}

static Thing ThingOf(const tc_player_icon& row) {
    // Row 0 is the choice of wearing no frame.
    Thing thing = row.TID != 0 ? Thing::Of(eRewardMainType::player_icon, row.TID)
                               : Thing{.look = {.label = LocalizeHelper::GetText("없음")}, .name = "icon_0"};
    thing.look.isWorn = IsWorn(row);
    thing.look.count = 0;
    return thing;
}

static StatGains BonusesOf(const tc_player_icon& row) {
    return StatList(row.HAVE_STAT_TYPE, row.HAVE_STAT_VALUE);
}

static void ShowBonuses(const StatGains& sums, PlayerAttrListAdapter& list, Object& whenEmpty) {
    whenEmpty.SetActive(sums.empty());
    list.SetItems(AbilitiesOf(sums));
}

// Details of an icon or frame: a preview, the stats for owning it, and the button to use it.
class PlayerIconDetailPopup : public UIBase {
    COMPONENT(PlayerIconDetailPopup, playerIcon, txt_name, txt_desc, txt_empty, btn_equip, listAdapter)
    ACTIONS(PlayerIconDetailPopup, OnClickEquip)

public:
    void SetPlayerIconDetailPopup(Shared<const tc_player_icon> row);
    void OnClickEquip();

private:
    void OnShow() override;
    void Refresh();

    Ref<PlayerIcon> playerIcon;
    Ref<Text> txt_name, txt_desc;
    Ref<Object> txt_empty;
    Ref<Button> btn_equip;
    Ref<PlayerAttrListAdapter> listAdapter;

    Shared<const tc_player_icon> tc;
};

void PlayerIconDetailPopup::OnShow() {
    UIBase::OnShow();
    UserState::Changed.Add(shown, [this] { Refresh(); });
}

void PlayerIconDetailPopup::SetPlayerIconDetailPopup(Shared<const tc_player_icon> row) {
    tc = std::move(row);
    Refresh();
}

void PlayerIconDetailPopup::Refresh() {
    if (!tc) return;
    UserViewInfo view = User().viewInfo;
    (tc->TYPE == int(ePlayerIconType::icon) ? view.viewPlayerIconTid : view.viewPlayerIconFrameTid) = tc->TID;
    playerIcon->SetPlayerIcon(User().uid, view);
    txt_name->text = tc->NAME;
    txt_desc->text = tc->DESC;
    ShowBonuses(BonusesOf(*tc), *listAdapter, *txt_empty);
    btn_equip->SetText(IsWorn(*tc) ? "장착중" : "장착");
    btn_equip->selected = IsOwned(*tc) && !IsWorn(*tc);
}

void PlayerIconDetailPopup::OnClickEquip() {
    if (!IsOwned(*tc)) return Refuse("보유하지 않은 프로필입니다.");
    if (IsWorn(*tc)) return Refuse("이미 장착중인 프로필입니다.");
    Network::SendEquipPlayerIcon(tc->TID);
}

// Lists all icons or all frames, beginning with the owned ones, and the sum of their stats.
class PlayerIconPopup : public UIBase {
    COMPONENT(PlayerIconPopup, gridAdapter, listAdapter, txt_empty, toggles)
    ACTIONS(PlayerIconPopup, OnChangeCategory, Choose)

public:
    void OnChangeCategory(int type);
    void Choose(int tid);

private:
    void OnShow() override;
    void Refresh();

    Ref<ThingGrid> gridAdapter;
    Ref<PlayerAttrListAdapter> listAdapter;
    Ref<Object> txt_empty;
    std::vector<Ref<Button>> toggles;

    int playerIconType = 0;
};

void PlayerIconPopup::OnShow() {
    UIBase::OnShow();
    UserState::Changed.Add(shown, [this] { Refresh(); });
    OnChangeCategory(0);
}

void PlayerIconPopup::OnChangeCategory(int type) {
    playerIconType = type;
    Refresh();
    gridAdapter->ScrollToItem(0);
}

void PlayerIconPopup::Refresh() {
    for (int type = 0; auto& toggle : toggles) toggle->selected = type++ == playerIconType;
    std::vector<Thing> things;
    for (auto& row : TableMgr::GetAllList<tc_player_icon>()) {
        if (row->TYPE == playerIconType) things.push_back(ThingOf(*row));
    }
    std::ranges::stable_partition(things, [](auto& thing) { return thing.look.isOwned; });
    gridAdapter->Show(std::move(things));

    StatGains sums;
    for (auto& owned : User().playerIconInfos) {
        auto row = TableMgr::Get<tc_player_icon>(owned->tid);
        if (!row) continue;
        for (auto gain : BonusesOf(*row)) AddGain(sums, gain);
    }
    ShowBonuses(sums, *listAdapter, *txt_empty);
}

void PlayerIconPopup::Choose(int tid) {
    auto* detail =
        AppManager::I().OpenUI<PlayerIconDetailPopup>("01_Contents/UI/Growth/RES/Bundle/PlayerIconDetailPopup");
    if (detail) detail->SetPlayerIconDetailPopup(TableMgr::Get<tc_player_icon>(tid));
}

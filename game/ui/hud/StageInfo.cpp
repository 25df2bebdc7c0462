/*
 * Fills the header over the fight for the current content. SetInfo remembers the content and its
 * level, shows one of three panels according to the mode's Header and calls the method that fills
 * it. After that, events from the battle change the gauges, timers, names and card counts. The
 * object also answers questions from outside, such as whether the next stage is tried
 * automatically. The toggles store the player's choices, and SetStagePanel reads them back for the
 * next content.
 */
#include "game/ui/hud/StageInfo.h"

#include "game/battle/scene/ContentMode.h"
#include "game/battle/scene/GameSceneManager.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/records/UserInfoClient.h"
#include "game/tables/ArenaTables.h"
#include "game/tables/StageTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/client/PlayerSetting.h"
#include "game/userdata/queries/ContentInfoExtension.h"
#include "game/userdata/queries/RankInfoExtension.h"
#include "game/userdata/queries/ResourceInfoExtension.h"
#include "game/util/UtilBigInteger.h"

namespace {

using Header = ContentMode::Header;

constexpr PlayerSetting autoBasicStageTry{"autoBasicStageTry"};

// Keeps cur between 0 and max: -5 of 100 becomes 0, and 120 of 100 becomes 100. The lower limit is
// applied last, so the result isn't negative even for a negative max.
BigInteger Within(const BigInteger& cur, const BigInteger& max) {
    return std::max(std::min(cur, max), BigInteger(0));
}

// The filled share from 0 to 1, so 50 of 200 gives 0.25. A max of 0 counts as full, which also
// avoids a division by zero.
double Fill(const BigInteger& cur, const BigInteger& max) {
    return max == 0 ? 1 : UtilBigInteger::BitintegerDivide(max, Within(cur, max));
}

std::string OutOf(const BigInteger& part, const BigInteger& whole) {
    return UICommonMethod::GetResourceUnit(part) + " / " + UICommonMethod::GetResourceUnit(whole);
}

}  // namespace

void StageGauge::SetTimer(float cur, float max) {
    // A max of 0 or less empties the gauge. 7.5 of 30 seconds fills a quarter of it.
    img_gauge->amount = max > 0 ? cur / max : 0;
    txt_gauge->text = fmt::format("{:.2f}", cur);
}

void PvpSideInfo::SetInfo(const UserInfoClient& user, int64_t rank) {
    BigInteger points = ResourceInfoExtension::GetResourceInfoClientIf(user, eSubTypeResource::pvp_point).GetValue();
    icon->SetPlayerIcon(user.uid, user.viewInfo);
    txt_name->text = user.nick;
    txt_pvp_score->text = TextPattern::Format("{0}", points);
    img_pvp_tier->sprite = RankInfoExtension::GetPvpRankTierImg(tc_pvp_tier::Of(points.ToDouble(), rank).ICON);
    // Both sides begin with full health, since 1 of 1 is 100%.
    RefreshHpGauge(1, 1, eGaugeType::pvp);
}

void PvpSideInfo::RefreshHpGauge(const BigInteger& cur, const BigInteger& max, eGaugeType type) {
    double ratio = Fill(cur, max);
    hp->img_gauge->amount = float(ratio);
    // The percentage is cut off and not rounded: 999 of 1000 shows 99%, and a side with less than
    // 1% left shows 0%. Other types have only the bar.
    hp->txt_gauge->text = type == eGaugeType::pvp ? fmt::format("<color=green>{}%</color>", int(ratio * 100)) : "";
}

// ---- The beginning of a run ----

void StageInfo::OnCreate() {
    GlobalEvent::RefreshGauge.Add(this, &StageInfo::RefreshGauge);
    GlobalEvent::RefreshHpGauge.Add(this, [this](auto& cur, auto& max, bool team, eGaugeType type) {
        (team ? side_my : side_enemy)->RefreshHpGauge(cur, max, type);
    });
    GlobalEvent::RefreshTimer.Add(timer.Get(), &StageGauge::SetTimer);
    GlobalEvent::RefreshTimerPvp.Add(timer_pvp.Get(), &StageGauge::SetTimer);
    GlobalEvent::RefreshTimerEvent.Add(timer_event.Get(), &StageGauge::SetTimer);
    GlobalEvent::RefreshStageInfoNameUI.Add(this, &StageInfo::SetStageName);
    GlobalEvent::RefreshTryStage.Add(this, [this](bool isOn) { auto_try->SetOn(isOn); });
    // The toggle itself is the state. The answer comes from it and not from the stored setting.
    GlobalEvent::IsTryStage.Add(this, [this] { return auto_try->on; });
    GlobalEvent::ShowStageInfoExit.Add(this, &StageInfo::ShowExit);
    GlobalEvent::ShowNeedStatUI.Add(this, [this](bool pierce, bool defence) {
        obj_pierce->SetActive(pierce);
        obj_defence->SetActive(defence);
    });
    // A type below 1 means the normal card and any other the flex card. AddCardCount splits them
    // the same way, so the two must change together.
    GlobalEvent::GetCardCount.Add(this, [this](int type) { return type < 1 ? normalCount : flexCount; });
    GlobalEvent::AddCardCount.Add(this, [this](int type) {
        ++(type < 1 ? normalCount : flexCount);
        RefreshCardCounts();
    });
}

void StageInfo::SetInfo(eContentType type, int level) {
    // Set before the panels are filled, because the methods below and the later toggles read these
    // members.
    curType = type;
    tid = level;
    Header header = ContentMode::Of(type).header;
    obj_pvp_info->SetActive(header == Header::Arena);
    obj_event_info->SetActive(header == Header::Cards);
    obj_stage_info->SetActive(header != Header::Arena && header != Header::Cards);
    // A hint opened during the last content must not stay over the next one.
    obj_stat_info->SetActive(false);
    if (header == Header::Arena) return SetPvpStage();
    if (header == Header::Cards) return SetEventStage();
    SetStagePanel();
}

// The question goes with the button. After the run it would cover the result, and the answer would come too late.
void StageInfo::ShowExit(bool show) {
    obj_content_exit->SetActive(show);
    if (!show) mExitQuestion.Close();
}

void StageInfo::SetStagePanel() {
    const ContentMode& mode = ContentMode::Of(curType);
    bool isBasic = mode.header == Header::Stage, canTry = !ContentInfoExtension::GetAutoTryKey(curType).empty();
    obj_stage_list->SetActive(isBasic);
    ShowExit(mode.canExit);
    auto_try->SetActive(isBasic);
    auto_try->SetOn(autoBasicStageTry.Get(), true);
    auto_content_try->SetActive(canTry);
    // A content without a key has no such choice: its toggle is hidden and nothing is read for it.
    if (canTry) auto_content_try->SetOn(ContentInfoExtension::GetAutoTry(curType), true);

    // Only in the basic stage is tid the key of a tc_stage row. Elsewhere it could match a stage
    // by chance, so no row is looked up.
    auto stage = isBasic ? TableMgr::Get<tc_stage>(tid) : nullptr;
    txt_stage_name->Host().name = stage ? fmt::format("stage_{}", tid) : "txt_stage_name";
    txt_stage_name->text = stage ? LocalizeHelper::Format("{0}-{1} STAGE", stage->CHAPTER_ID, stage->STAGE_ID) : "";
    // Header::Stage matches no case in SetStageName, so the title set above survives this call.
    // LevelFromOne begins at 1 whatever tid is.
    SetStageName(curType, mode.header == Header::LevelFromOne ? 1 : tid);
}

// LevelFromOne and LevelFromEntered follow the level that is passed in, while EnteredLevel keeps
// showing tid. NextLevel ignores both: after level 4 has been cleared it shows 5, and a negative
// result counts as 0 and shows 1.
void StageInfo::SetStageName(eContentType type, int cur_level) {
    const ContentMode& mode = ContentMode::Of(type);
    auto showLevel = [this](int level) { txt_stage_name->text = LocalizeHelper::Format("{0}단계", level); };
    if (mode.header == Header::LevelFromOne || mode.header == Header::LevelFromEntered) showLevel(cur_level);
    if (mode.header == Header::EnteredLevel) showLevel(tid);
    if (mode.header == Header::Title) txt_stage_name->text = mode.title;
    if (mode.header == Header::NextLevel) showLevel(std::max(ContentInfoExtension::GetClearedLevel(type), 0) + 1);
}

void StageInfo::SetPvpStage() {
    // Needs a battle scene, which holds both users and their ranks.
    auto& scene = *GameSceneManager::Find();
    side_my->SetInfo(scene.MyTeam().User(), scene.myRank);
    // Without an enemy, that side keeps what it showed before.
    if (scene.enemyInfo) side_enemy->SetInfo(*scene.enemyInfo, scene.enemyRank);
}

void StageInfo::SetEventStage() {
    using enum eSubTypeResource;
    normalSlot->SetInfo(Reward{eRewardMainType::resource, int(fixed_time_event_zedada_card_normal)});
    flexSlot->SetInfo(Reward{eRewardMainType::resource, int(fixed_time_event_zedada_card_flex)});
    // The counts belong to one run, so they begin again at 0 whenever this panel is set.
    normalCount = flexCount = 0;
    RefreshCardCounts();
}

// ---- Gauge and counts ----

void StageInfo::RefreshGauge(const BigInteger& cur, const BigInteger& max, const BigInteger& score,
                             const BigInteger& score_max, eGaugeType type) {
    float fill = float(Fill(cur, max));
    // The reverse type shows what is left: 30 of 100 fills 0.7 of the gauge, and the text below
    // reads 70 of 100.
    gauge->img_gauge->amount = type == eGaugeType::reverse ? 1 - fill : fill;
    // A type without a line below keeps the old text. The score type writes score and score_max,
    // while the bar still follows cur and max.
    std::string& text = gauge->txt_gauge->text;
    if (type == eGaugeType::normal) text = OutOf(Within(cur, max), max);
    if (type == eGaugeType::reverse) text = OutOf(max - Within(cur, max), max);
    if (type == eGaugeType::percent) text = TextPattern::Format("{0:0.##}%", fill * 100);
    if (type == eGaugeType::single) text = UICommonMethod::GetResourceUnit(cur);
    if (type == eGaugeType::score) text = OutOf(score, score_max);
}

void StageInfo::RefreshCardCounts() {
    txt_normal_count->text = fmt::format("x {}", normalCount);
    txt_flex_count->text = fmt::format("x {}", flexCount);
}

// ---- Buttons ----

void StageInfo::OnClickExit() {
    // A second press must not put another question over the open one.
    if (mExitQuestion.IsOpen()) return;
    auto leave = [this] {
        // Hides the button before the content is left, so it can't be pressed again during the
        // change.
        ShowExit(false);
        GlobalEvent::ExitContent();
    };
    // The handle is kept so that ShowExit can close the question when the run ends first.
    mExitQuestion =
        AppManager::I().OpenGlobalUI_BtnMsg2("모험으로 이동하시겠습니까?", "예", {this, leave}, "아니오", {});
}

void StageInfo::OnToggleTry(bool isOn) {
    autoBasicStageTry.Set(isOn);
}

void StageInfo::RefreshContentAutoTry(bool isOn) {
    // Stored for the current content, so SetInfo must have set curType before.
    ContentInfoExtension::SetAutoTry(curType, isOn);
}

void StageInfo::OnClickPierceInfo() {
    ShowStatInfo("관통이 부족하여<br>적에게 주는 데미지가 최대 절반까지 감소합니다.");
}

void StageInfo::OnClickDefenceInfo() {
    ShowStatInfo("방어가 부족하여<br>적에게 받는 데미지가 최대 50%까지 증가합니다.");
}

// Both hints share one panel, so the later one replaces the earlier.
void StageInfo::ShowStatInfo(const char* text) {
    txt_stat_info->text = text;
    obj_stat_info->SetActive(true);
}

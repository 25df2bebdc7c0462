/*
 * Shows how a run of a content mode ended and then moves the player on. A request through
 * NetLinks::ShowContentResult reaches SetInfo by way of ResultPopup::Open. SetInfo looks up the
 * form of the mode, which decides on title, score panel and duration, and starts two independent
 * tasks: the counting of the scores and the countdown of the base class. When the popup closes,
 * LeadOn uses the type and outcome kept from SetInfo to enter the next level or return to the
 * stage.
 */
#include "game/core/app/GlobalEvent.h"
#include "game/core/assets/ResourceMgr.h"
#include "game/core/assets/SoundManager.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/net/NetLinks.h"
#include "game/tables/ContentTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/modes/ResultPopup.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/userdata/queries/ContentInfoExtension.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

// Shows success or failure of a level, or the score of a race beside the best one, and the rewards.
class ResultContentPopup : public ResultPopup {
    COMPONENT(ResultContentPopup, obj_clear, obj_failed, obj_score, obj_new, obj_reward, obj_advice, img_result,
              txt_result, txt_content, txt_unreported, txt_cur_level, txt_best_level, txt_cur_score, txt_best_score,
              _rewardScrollView)

public:
    void SetInfo(const NetLinks::ContentResult& result);

private:
    void ShowTitle(const NetLinks::ContentResult& result, bool hasLevels);
    void ShowRewards(const Shared<RewardResult>& rewards);
    // Takes its arguments by value, because the task goes on after SetInfo has returned and its
    // result may be gone.
    Task<> ScoreLoop(BigInteger cur, BigInteger best, std::string newBestLabel);
    void LeadOn() override;
    bool TriesNextLevel() const;

    Ref<Object> obj_clear, obj_failed, obj_score, obj_new, obj_reward, obj_advice;
    Ref<Image> img_result;
    Ref<Text> txt_result, txt_content, txt_unreported;
    Ref<Text> txt_cur_level, txt_best_level, txt_cur_score, txt_best_score;
    Ref<RewardGrid> _rewardScrollView;

    eContentType contentType = eContentType::RazizBankStage;
    bool clear = false;
    // Separate from the scope of the countdown, so either task can be restarted without ending the
    // other.
    Scope mScore{[this] { return Path(); }};
};

namespace {

using enum eContentType;

// What the result of a mode consists of, and for how many seconds it is shown.
struct ResultForm {
    // Level tells success from failure, Score shows the score panel, ScoreAndLevel also names the
    // levels in it, and Plain does neither.
    enum Kind { Plain, Level, ScoreAndLevel, Score };
    Kind kind = Plain;
    float seconds = 10;

    static ResultForm Of(eContentType type) {
        static const std::map<eContentType, ResultForm> forms{
            {RazizBankStage, {Level, 3}},          {JJMedicineStage, {Level, 3}},
            {SpacePoliceStage, {Level, 3}},        {PuzzleStage, {Level, 3}},
            {GameCenterStage, {Level, 3}},         {ClanDungeonStage, {Level}},
            {LimitDungeonZoffle, {Level}},         {LimitDungeonDorvik, {Level}},
            {LimitDungeonPelmora, {Level}},        {LimitDungeonQuillo, {Level}},
            {ZazodaExpressStage, {ScoreAndLevel}}, {ZirevBigBossStage, {ScoreAndLevel}},
            {SeasonRankBigBossStage, {Score}},     {ClanRaidBigBossStage, {Score}}};
        // A mode that isn't listed is Plain for 10 seconds. Entries without a number, such as
        // {Level}, keep the 10 seconds too.
        return forms.contains(type) ? forms.at(type) : ResultForm{};
    }
};

// Counts up within one second.
Task<> CountUp(Ref<Text> text, BigInteger from, BigInteger to) {
    for (float passed = 0; passed < 1; passed += Clock::I().Delta()) {
        // Multiplies before dividing, as whole numbers would otherwise give 0 until the end. From
        // 200 to 1000, a quarter of a second shows 200 + 800 * 250 / 1000 = 400.
        text->text = UICommonMethod::GetResourceUnit(from + (to - from) * int(passed * 1000) / 1000);
        co_await NextFrame();
    }
    // The loop stops short of the full second, so the exact value is set here.
    text->text = UICommonMethod::GetResourceUnit(to);
}

}  // namespace

void ResultContentPopup::SetInfo(const NetLinks::ContentResult& result) {
    contentType = result.type;
    clear = result.clear;
    auto [kind, seconds] = ResultForm::Of(contentType);
    ShowTitle(result, kind == ResultForm::Level);

    bool namesLevels = kind != ResultForm::Score;
    obj_score->SetActive(kind == ResultForm::Score || kind == ResultForm::ScoreAndLevel);
    txt_cur_level->text = LocalizeHelper::Format(namesLevels ? "이번 기록 ({0}단계)" : "이번 기록", result.curLevel);
    // Used twice: for the old best level now, and for the current level as the label that
    // ScoreLoop puts up after a new record.
    auto bestLabel = [&](int level) {
        return LocalizeHelper::Format(namesLevels ? "최고 기록 ({0}단계)" : "최고 기록", level);
    };
    txt_best_level->text = bestLabel(result.bestLevel);
    // ScoreLoop reads this state back to decide about a record, so it is set before the task
    // starts.
    txt_unreported->SetActive(result.unreported);
    // Ends an earlier count, which would write to the same texts.
    mScore.End();
    mScore.Run(ScoreLoop(result.curScore, result.bestScore, bestLabel(result.curLevel)));

    ShowRewards(result.rewards);
    StartTimer(seconds);
}

void ResultContentPopup::ShowTitle(const NetLinks::ContentResult& result, bool hasLevels) {
    // Modes without levels can't fail here, even if the result isn't marked as cleared.
    bool failed = hasLevels && !clear;
    obj_clear->SetActive(!failed);
    obj_failed->SetActive(failed);
    obj_advice->SetActive(failed);
    std::string title = !hasLevels ? "result_title" : clear ? "success_title" : "fail_title";
    img_result->sprite = ResourceMgr::I().Load<Sprite>("01_Contents/UI/Dungeon/RES/Bundle/Textures/" + title);
    txt_result->text = !hasLevels ? "전투 결과" : clear ? "도전 성공" : "도전 실패";
    auto content = TableMgr::Get<tc_content>(result.type);
    txt_content->text = content ? content->NAME : "";
}

Task<> ResultContentPopup::ScoreLoop(BigInteger cur, BigInteger best, std::string newBestLabel) {
    obj_new->SetActive(false);
    txt_best_score->text = UICommonMethod::GetResourceUnit(best);
    // The current score is counted to its end before it is compared, so a record isn't given away
    // early.
    co_await CountUp(txt_cur_score, 0, cur);
    // A score that the server hasn't received is no new record.
    if (cur <= best || txt_unreported->IsActive()) co_return;
    // With a best of 500 and a current score of 800, the best score now climbs from 500 to 800
    // under the label of the current level.
    obj_new->SetActive(true);
    txt_best_level->text = newBestLabel;
    co_await CountUp(txt_best_score, best, cur);
}

void ResultContentPopup::ShowRewards(const Shared<RewardResult>& rewards) {
    // No reward result is treated like an empty one: the panel is hidden, no sound is played and
    // the list is emptied.
    auto items = rewards ? RewardsToShow(*rewards) : std::vector<Reward>{};
    obj_reward->SetActive(!items.empty());
    if (!items.empty()) SoundManager::I().PlaySFXOneShot(SOUND::reward_result);
    _rewardScrollView->SetItems(items);
    _rewardScrollView->ScrollToItem(0);
    _rewardScrollView->FitToItems(6, 1);
}

bool ResultContentPopup::TriesNextLevel() const {
    using namespace ContentInfoExtension;
    // A mode with an empty key is ruled out before its setting is asked for.
    if (!clear || GetAutoTryKey(contentType).empty() || !GetAutoTry(contentType)) return false;
    auto content = TableMgr::Get<tc_content>(contentType);
    // A mode without a table row counts as costing no ticket.
    auto ticket = content ? content->SWEEP_COST_TYPE : eSubTypeResource::none;
    return HasNextLevel(contentType) &&
           (ticket == eSubTypeResource::none || ResourceInfoExtension::GetAmount(ticket) >= 1);
}

void ResultContentPopup::LeadOn() {
    // The base class leaves the popup visible until the content changes; this one hides it at once
    // on both ways out.
    SetActive(false);
    if (!TriesNextLevel()) return ReturnToBasicStage();
    // A limit dungeon is entered by the number of its content, which also tells the hero.
    bool isLimit = ContentInfoExtension::IsLimitDungeon(contentType);
    // Other modes go one past the cleared level: if 7 is cleared, 8 is entered.
    int tid = isLimit ? int(contentType) : ContentInfoExtension::GetClearedLevel(contentType) + 1;
    GlobalEvent::ChangeContent(contentType, tid, isLimit, false);
}

[[maybe_unused]] static const bool joined =
    NetLinks::ShowContentResult.Answer(ResultPopup::Open<ResultContentPopup, const NetLinks::ContentResult&>);

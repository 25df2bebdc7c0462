// What stands at the end of a run of a content mode, of a promotion and of a fight in the arena.
#include "engine/animate/Animator.h"
#include "game/battle/scene/GameSceneManager.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/assets/ResourceMgr.h"
#include "game/core/assets/SoundManager.h"
#include "game/core/tables/TableMgr.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UIBase.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/net/NetLinks.h"
#include "game/tables/ArenaTables.h"
#include "game/tables/ContentTables.h"
#include "game/tables/StageTables.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/userdata/queries/ContentInfoExtension.h"
#include "game/userdata/queries/Pictures.h"
#include "game/userdata/queries/RankInfoExtension.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

// Does nothing if there is no scene to return from.
static void ReturnToBasicStage() {
    if (auto* scene = GameSceneManager::Find()) scene->ReturnToBasicStage();
}

// A result is the only way out of a fight that is over. So it closes by itself after some seconds of game time, and
// however it is closed, it leads on, once. It stays until the field changes.
class ResultPopup : public UIBase {
    COMPONENT(ResultPopup, txt_timer, btn_close)
    ACTIONS(ResultPopup, CloseContent)

public:
    void CloseContent();
    // Sends general requests to close through CloseContent, so they too respect the held time and
    // lead on.
    void CloseUI() override { CloseContent(); }

protected:
    void OnShow() override;
    void OnHide() override;
    // Begins the countdown anew. For its first `held` seconds the result can't be closed.
    void StartTimer(float seconds, float held = 0);
    // Called by CloseContent after the countdown has been stopped. Subclasses override it to send
    // the player elsewhere.
    virtual void LeadOn() { ReturnToBasicStage(); }

    Ref<Text> txt_timer;

private:
    Task<> TimerLoop(float seconds, float held);
    void SetClosable(bool isClosable);

    Ref<Object> btn_close;
    // False until TimerLoop first runs, so a popup whose countdown hasn't begun can't be closed
    // through CloseContent.
    bool mIsClosable = false;
    Scope mTimer{[this] { return Path(); }};
};

void ResultPopup::OnShow() {
    UIBase::OnShow();
    // The arguments don't matter: the popup hides for whatever content comes next, also when its
    // own LeadOn raised the event.
    GlobalEvent::ChangeContent.Add(shown, [this](auto&&...) { SetActive(false); });
}

void ResultPopup::OnHide() {
    // Without this, the countdown of a hidden popup could still reach CloseContent and move the
    // player a second time.
    mTimer.End();
    UIBase::OnHide();
}

void ResultPopup::StartTimer(float seconds, float held) {
    // Two loops at once would both write the text, and the older one would close the popup too
    // soon.
    mTimer.End();
    mTimer.Run(TimerLoop(seconds, held));
}

Task<> ResultPopup::TimerLoop(float seconds, float held) {
    // The loop has no condition of its own: the time is limited to exactly 0, shown once more, and
    // then ends the loop at the break.
    for (float left = seconds;; left = std::max(left - Clock::I().Delta(), 0.f)) {
        // With 10 seconds of which 5 are held, closing becomes possible when 5 are left. With
        // nothing held, 0 >= 0 allows it from the first frame.
        SetClosable(seconds - left >= held);
        std::string number = TextPattern::Format("{0:0.#}", left);
        txt_timer->text = mIsClosable ? LocalizeHelper::Format("{0}초 후 자동으로 닫힙니다.", number) : "";
        if (left == 0) break;
        co_await NextFrame();
    }
    // Passes the check in CloseContent because the last turn of the loop made the popup closable.
    // This needs a held time no longer than the whole.
    CloseContent();
}

void ResultPopup::SetClosable(bool isClosable) {
    mIsClosable = isClosable;
    auto* button = btn_close->Get<CanvasGroup>();
    // The button is made transparent and untouchable but stays active.
    button->alpha = isClosable ? 1 : 0;
    button->hittable = isClosable;
}

void ResultPopup::CloseContent() {
    // Stops a click during the held time as well as a second request after the first has been
    // accepted.
    if (!mIsClosable) return;
    mTimer.End();
    // Comes before LeadOn, so a request to close that arises while leading on is refused.
    SetClosable(false);
    LeadOn();
}

// ---- The content modes ----

// Success or failure of a level, or the score of a race beside the best one; and the rewards.
class ResultContentPopup : public ResultPopup {
    COMPONENT(ResultContentPopup, obj_clear, obj_failed, obj_score, obj_new, obj_reward, obj_advice, img_result,
              txt_result, txt_content, txt_unreported, txt_cur_level, txt_best_level, txt_cur_score, txt_best_score,
              _rewardScrollView)

public:
    void SetInfo(const NetLinks::ContentResult& result);

private:
    void ShowTitle(const NetLinks::ContentResult& result, bool hasLevels);
    void ShowRewards(const Shared<RewardResult>& rewards);
    // By value, since the task outlives the call that starts it and the result it was given.
    Task<> ScoreLoop(BigInteger cur, BigInteger best, std::string newBestLabel);
    void LeadOn() override;
    bool TriesNextLevel() const;

    Ref<Object> obj_clear, obj_failed, obj_score, obj_new, obj_reward, obj_advice;
    Ref<Image> img_result;
    Ref<Text> txt_result, txt_content, txt_unreported;
    Ref<Text> txt_cur_level, txt_best_level, txt_cur_score, txt_best_score;
    Ref<RewardGrid> _rewardScrollView;

    // Type and outcome are copied from the result, because LeadOn needs them long after SetInfo
    // has returned.
    eContentType contentType = eContentType::RazizBankStage;
    bool clear = false;
    // Apart from the countdown's scope, so ending the count of the scores leaves the countdown
    // running.
    Scope mScore{[this] { return Path(); }};
};

namespace {

using enum eContentType;

// What a run of a mode comes to, and for how many seconds that is shown.
struct ResultForm {
    // The kind decides two things in SetInfo: Level gives a title of success or failure, and the
    // two score kinds open the score panel.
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
        // Modes missing from the map get the defaults, Plain and 10 seconds; an entry such as
        // {Level} takes just the 10 seconds from there.
        return forms.contains(type) ? forms.at(type) : ResultForm{};
    }
};

// Over one second.
Task<> CountUp(Ref<Text> text, BigInteger from, BigInteger to) {
    for (float passed = 0; passed < 1; passed += Clock::I().Delta()) {
        // The passed time is turned into thousandths, as the big number has no fractions. From 100
        // to 500, half a second shows 100 + 400 * 500 / 1000 = 300.
        text->text = UICommonMethod::GetResourceUnit(from + (to - from) * int(passed * 1000) / 1000);
        co_await NextFrame();
    }
    // The last frame within the second falls short of the target, so it is written once more
    // exactly.
    text->text = UICommonMethod::GetResourceUnit(to);
}

}  // namespace

void ResultContentPopup::SetInfo(const NetLinks::ContentResult& result) {
    contentType = result.type;
    clear = result.clear;
    auto [kind, seconds] = ResultForm::Of(contentType);
    ShowTitle(result, kind == ResultForm::Level);

    // Plain and Level name levels too, but their score panel is hidden, so this matters for the
    // two score kinds.
    bool namesLevels = kind != ResultForm::Score;
    obj_score->SetActive(kind == ResultForm::Score || kind == ResultForm::ScoreAndLevel);
    txt_cur_level->text = LocalizeHelper::Format(namesLevels ? "이번 기록 ({0}단계)" : "이번 기록", result.curLevel);
    // Serves the old best level at once and the current level later, when ScoreLoop announces a
    // record.
    auto bestLabel = [&](int level) {
        return LocalizeHelper::Format(namesLevels ? "최고 기록 ({0}단계)" : "최고 기록", level);
    };
    txt_best_level->text = bestLabel(result.bestLevel);
    // Also carries the flag to ScoreLoop, which asks whether this text is active; hence it is set
    // before the task runs.
    txt_unreported->SetActive(result.unreported);
    // A count still running from an earlier result would compete for the same texts.
    mScore.End();
    mScore.Run(ScoreLoop(result.curScore, result.bestScore, bestLabel(result.curLevel)));

    ShowRewards(result.rewards);
    StartTimer(seconds);
}

void ResultContentPopup::ShowTitle(const NetLinks::ContentResult& result, bool hasLevels) {
    // Failure exists just for modes with levels; the others get the neutral title whatever clear
    // says.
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
    // Waits for the whole count, so the player sees the score reached before learning whether it
    // is a record.
    co_await CountUp(txt_cur_score, 0, cur);
    // What the server doesn't know is no record.
    if (cur <= best || txt_unreported->IsActive()) co_return;
    // From here the old best gives way: the label takes the current level, and the number climbs
    // from best to cur.
    obj_new->SetActive(true);
    txt_best_level->text = newBestLabel;
    co_await CountUp(txt_best_score, best, cur);
}

void ResultContentPopup::ShowRewards(const Shared<RewardResult>& rewards) {
    // A null reward result becomes an empty list, which hides the panel and keeps the sound
    // silent.
    auto items = rewards ? RewardsToShow(*rewards) : std::vector<Reward>{};
    obj_reward->SetActive(!items.empty());
    if (!items.empty()) SoundManager::I().PlaySFXOneShot(SOUND::reward_result);
    // Set even when empty, so no earlier rewards remain in the list.
    _rewardScrollView->SetItems(items);
    _rewardScrollView->ScrollToItem(0);
    _rewardScrollView->FitToItems(6, 1);
}

bool ResultContentPopup::TriesNextLevel() const {
    using namespace ContentInfoExtension;
    // Needs a success, a mode that has a key for automatic tries, and that setting switched on,
    // checked in this order.
    if (!clear || GetAutoTryKey(contentType).empty() || !GetAutoTry(contentType)) return false;
    auto content = TableMgr::Get<tc_content>(contentType);
    auto ticket = content ? content->SWEEP_COST_TYPE : eSubTypeResource::none;
    // Even when the setting is on, a further level must exist and, if the mode costs a ticket, at
    // least one must be left.
    return HasNextLevel(contentType) &&
           (ticket == eSubTypeResource::none || ResourceInfoExtension::GetAmount(ticket) >= 1);
}

void ResultContentPopup::LeadOn() {
    // Hides at once, before either way out, where the base class waits for the content to change.
    SetActive(false);
    if (!TriesNextLevel()) return ReturnToBasicStage();
    // The limit dungeons tell by the number whose they are.
    bool isLimit = ContentInfoExtension::IsLimitDungeon(contentType);
    // A cleared level of 4 leads to 5, while a limit dungeon passes its content type as the
    // number.
    int tid = isLimit ? int(contentType) : ContentInfoExtension::GetClearedLevel(contentType) + 1;
    GlobalEvent::ChangeContent(contentType, tid, isLimit, false);
}

// ---- The promotion ----

// The medal of the new tier, which has its time on the stage; or the defeat.
class ClearPromotionPopup : public ResultPopup {
    COMPONENT(ClearPromotionPopup, obj_clear, obj_failed, animator, img_tier, txt_tier)

public:
    void SetInfo(int tier);

private:
    Ref<Object> obj_clear, obj_failed;
    Ref<Animator> animator;
    Ref<Image> img_tier;
    Ref<Text> txt_tier;
};

void ClearPromotionPopup::SetInfo(int tier) {
    // A tier of 0 or below stands for a defeat.
    bool clear = tier > 0;
    obj_clear->SetActive(clear);
    obj_failed->SetActive(!clear);
    // A defeat counts down as well, but without showing the text.
    txt_timer->SetActive(clear);
    SoundManager::I().PlaySFXOneShot(clear ? SOUND::promotion_win : SOUND::promotion_lose);
    // Nothing is held back here, so a defeat can be closed at once. The medal and its name are
    // left untouched.
    if (!clear) return StartTimer(4);

    auto row = TableMgr::Get<tc_promotion>(tier);
    // A tier without a table row shows no name, though its icon is still requested.
    txt_tier->text = row ? row->NAME : "";
    img_tier->sprite = LoadIcon("promotion/promotion_icon", tier);
    animator->Play("PLAY");
    // Closing is blocked for the first 5 seconds while the animation plays; then the text appears
    // and counts from 5 to 0.
    StartTimer(10, 5);
}

// ---- The arena ----

// Victory or defeat, with the points that the player has now and the trophy that they earn him.
class PvpStageResultPopup : public ResultPopup {
    COMPONENT(PvpStageResultPopup, obj_win, obj_lose, img_tier, txt_score, txt_score_add)

public:
    void SetInfo(bool win, int64_t rank, int64_t score);

private:
    Ref<Object> obj_win, obj_lose;
    Ref<Image> img_tier;
    Ref<Text> txt_score, txt_score_add;
};

void PvpStageResultPopup::SetInfo(bool win, int64_t rank, int64_t score) {
    obj_win->SetActive(win);
    obj_lose->SetActive(!win);
    StartTimer(4);
    // The total comes from the player's resources; the score argument is just the change.
    BigInteger points = ResourceInfoExtension::GetAmount(eSubTypeResource::pvp_point);
    txt_score->text = points.ToString();
    // Dropping the number's own sign keeps a negative score from showing two: -15 after a defeat
    // reads "-15".
    txt_score_add->text =
        fmt::format("<color={}>{}{}</color>", win ? "#7BE85A" : "#FF7A70", win ? '+' : '-', std::abs(score));
    // The tier depends on the points and the rank together, so both are passed on.
    img_tier->sprite = RankInfoExtension::GetPvpRankTierImg(tc_pvp_tier::Of(double(points.ToInt64()), rank).ICON);
}

// ---- The ways here ----

// A result that can't be shown must not keep the player in his fight.
template <class Popup, class... Args>
static void Open(Args... args) {
    // The file is found by the popup's described name, so renaming one requires renaming the
    // other.
    auto path = fmt::format("01_Contents/UI/Dungeon/RES/Bundle/{}", Popup::Describe().name);
    auto* popup = AppManager::I().OpenUI<Popup>(path);
    popup ? popup->SetInfo(args...) : ReturnToBasicStage();
}

[[maybe_unused]] static const bool joined = [] {
    // Lives until the program ends, and the subscription with it.
    static Scope always;
    // The argument types are spelled out, as there is no call here to deduce them from. Below, the
    // reference type lets Open pass the content result on without copying it.
    GlobalEvent::PvpStageResultFlowUI.Add(always, Open<PvpStageResultPopup, bool, int64_t, int64_t>);
    return NetLinks::ShowContentResult.Answer(Open<ResultContentPopup, const NetLinks::ContentResult&>) &&
           NetLinks::ShowPromotion.Answer(Open<ClearPromotionPopup, int>);
}();

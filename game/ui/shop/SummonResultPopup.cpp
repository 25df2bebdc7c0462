#include <set>

#include "engine/animate/Animator.h"
#include "engine/draw/Particles.h"
#include "engine/ui/Input.h"
#include "engine/ui/Toggle.h"
#include "game/core/app/AppManager.h"
#include "game/core/assets/SoundManager.h"
#include "game/core/ui/UIBase.h"
#include "game/net/NetLinks.h"
#include "game/net/SummonCalls.h"
#include "game/ui/shop/SummonSlot.h"
#include "game/ui/widgets/ResourceSlot.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/SummonInfoExtension.h"

namespace {

// Results of this tier or above keep their glow, and are shown a little longer before the next one appears.
constexpr int rareTier = 5;

// The content of one slot.
struct Drawn {
    Reward reward;
    // Copies of a hero are shown as cards.
    bool isCard = false;

    bool IsNewHero() const { return reward.kind == eRewardMainType::player && !isCard; }
};

// The results in the order in which they are shown. New heroes come first, each taking one copy from his draw.
std::vector<Drawn> InOrderOfReveal(const SummonResult& result) {
    bool isOfHeroes = SummonInfoExtension::GetSummonInfoType(result.type) == eSummonType::player;
    std::vector<Drawn> order;
    if (isOfHeroes) {
        for (int tid : result.firstPlayer) order.push_back({{eRewardMainType::player, tid}});
    }
    for (auto& draw : result.draws) {
        if (!draw) continue;
        Drawn drawn{Reward::Of(*draw)};
        if (drawn.reward.kind == eRewardMainType::player) {
            drawn.isCard = isOfHeroes;
            if (!isOfHeroes) drawn.reward.amount = 0;
        }
        if (drawn.isCard && std::ranges::count(result.firstPlayer, drawn.reward.id)) {
            drawn.reward.amount -= 1;
            if (drawn.reward.amount <= 0) continue;
        }
        order.push_back(drawn);
    }
    return order;
}

}  // namespace

// Hides its object at the end of the animation.
class SummonResultSlotAnimator : public Component {
    COMPONENT(SummonResultSlotAnimator)
    ACTIONS(SummonResultSlotAnimator, End)

public:
    void End() { SetActive(false); }
};

// One result, which appears with a flash in the colour of its tier. It isn't drawn while it is out of view.
class SummonResultSlot : public Component, public Dressed {
    COMPONENT(SummonResultSlot, rewardSlot, img_first, obj_effect, obj_rare)

public:
    void SetInfo(const Drawn& drawn, Color light);
    Look Dress() override;

private:
    Ref<RewardSlot> rewardSlot;
    Ref<Object> img_first;
    Ref<Image> obj_effect, obj_rare;
};

void SummonResultSlot::SetInfo(const Drawn& drawn, Color light) {
    const Reward& reward = drawn.reward;
    if (!reward.Row().exists) {
        rewardSlot->DeactiveAll();
    } else if (drawn.isCard) {
        rewardSlot->SetCardInfo(reward.id, reward.amount);
    } else {
        rewardSlot->SetInfo(reward);
    }
    img_first->SetActive(drawn.IsNewHero());
    obj_effect->color = obj_rare->color = light;
    obj_effect->SetActive(true);
    obj_rare->SetActive(reward.Tier() >= rareTier);
}

Look SummonResultSlot::Dress() {
    auto* view = Host().GetAbove<ScrollView>();
    if (!view) return {};
    auto* window = view->Host().Get<RectTransform>();
    Vec2 middle = Host().WorldPlace() * Host().Get<RectTransform>()->Area().Center();
    float distance = std::abs((view->Host().WorldPlace().Inverse() * middle).y - window->Area().Center().y);
    bool isInSight = distance < (window->Size().y + Host().Get<RectTransform>()->Size().y) / 2;
    return {.tint = {1, 1, 1, isInSight ? 1.f : 0.f}};
}

// Shows the results of a summon. A crystal ball in the colour of the best result bursts, new heroes appear one by one,
// and then the results fill the grid. A tap shortens the first two parts. The automatic repeat buys the same summon
// again afterwards. All this is a single task, which ends when the popup is hidden or the next results arrive.
class SummonResultPopup : public UIBase {
    COMPONENT(SummonResultPopup, tierColors, resourceSlot, scrollView, grid, resultSlot, buttons, levelBar,
              txt_result_title, obj_blur, animator_result, img_light, sparks, obj_new_hero, img_hero, txt_hero,
              obj_blur_auto, toggle_auto)
    ACTIONS(SummonResultPopup, OnToggleTry, Skip)

public:
    static constexpr const char* path = "01_Contents/UI/Summon/RES/Bundle/SummonResultPopup";
    static void Open(const SummonResult& result);
    void OnToggleTry(bool isOn);
    void Skip() { mIsSkipped = true; }
    void CloseUI() override;
    void RefuseBack() override { toggle_auto->SetOn(false); }

private:
    void OnShow() override;
    void OnHide() override;
    void SetInfo(const SummonResult& result);
    void Refresh();
    void Block(bool isBlocked);
    void FitGrid(int count);
    Color LightOf(int tier) const { return tierColors.at(size_t(std::clamp(tier, 1, int(tierColors.size())) - 1)); }

    Task<> Reveal(SummonResult result);
    Task<> BuildUp(int bestTier, bool isSpecial);
    Task<> Introduce(Reward hero);
    Task<> FillGrid(std::vector<Drawn> order);
    // Waits, but ends early if the player taps.
    Task<> Linger(int milliseconds);
    // Ends what a tap can skip.
    void Uncover(Object& cover);
    SummonResultSlot& SlotAt(size_t index);

    std::vector<Color> tierColors;
    Ref<ResourceSlotInfos> resourceSlot;
    Ref<ScrollView> scrollView;
    Ref<Grid> grid;
    // This original stays hidden. A copy made during its animation would have the wrong size.
    Ref<SummonResultSlot> resultSlot;
    Ref<SummonButtons> buttons;
    Ref<SummonLevelBar> levelBar;
    Ref<Text> txt_result_title, txt_hero;
    Ref<Object> obj_blur, obj_new_hero, obj_blur_auto;
    Ref<Animator> animator_result;
    Ref<Image> img_light, img_hero;
    Ref<Particles> sparks;
    Ref<Toggle> toggle_auto;

    eSummonType summonType{};
    int rateUpTid = 0;
    // The copies of `resultSlot`, created when needed.
    std::vector<Ref<SummonResultSlot>> mSlots;
    Scope mReveal;
    bool mIsSkipped = false;
};

[[maybe_unused]] static const bool joined = NetLinks::ShowSummonResult.Answer(SummonResultPopup::Open);

void SummonResultPopup::Open(const SummonResult& result) {
    AppManager::I().OpenResult(path, [result] {
        if (auto* popup = AppManager::I().OpenUI<SummonResultPopup>(path)) popup->SetInfo(result);
    });
}

// ---- The screen ----

void SummonResultPopup::OnShow() {
    UIBase::OnShow();
    toggle_auto->SetOn(false, true);
    Block(false);
    UserState::Changed.Add(shown, [this] { Refresh(); });
}

void SummonResultPopup::OnHide() {
    UIBase::OnHide();
    mReveal.End();
}

void SummonResultPopup::SetInfo(const SummonResult& result) {
    summonType = result.type;
    rateUpTid = result.rateUpTid;
    if (result.repeatCount < 1) toggle_auto->SetOn(false, true);
    Block(toggle_auto->on);
    Refresh();
    mReveal.End();
    mReveal.Run(Reveal(result));
}

void SummonResultPopup::Refresh() {
    txt_result_title->text = SummonKind::Of(summonType).resultTitle;
    resourceSlot->SetInfo(SummonCurrencies(summonType));
    levelBar->SetInfo(summonType);
    buttons->SetInfo(summonType, rateUpTid);
}

void SummonResultPopup::OnToggleTry(bool isOn) {
    if (!isOn) Block(false);
}

// During the automatic repeat the arrow and the back key only end it, and the result that is under way shows.
void SummonResultPopup::CloseUI() {
    isPossibleBackBtnEvent ? UIBase::CloseUI() : RefuseBack();
}

void SummonResultPopup::Block(bool isBlocked) {
    // The prices can be touched again, which surprises the player if the automatic summon has ended by itself.
    if (!isBlocked && obj_blur_auto->IsActive()) Input::I().OnScreenOpened();
    obj_blur_auto->SetActive(isBlocked);
    isPossibleBackBtnEvent = !isBlocked;
}

// Up to ten results are shown large in the middle. More fill the whole height and scroll.
void SummonResultPopup::FitGrid(int count) {
    constexpr float barWidth = 20;
    bool areFew = count <= 10;
    grid->columns = areFew ? std::clamp(count, 1, 5) : 12;
    grid->cellWidth = grid->cellHeight = areFew ? 132 : 84;
    grid->spacing = areFew ? 24 : 10;
    auto span = [this](int cells) { return float(cells) * (grid->cellWidth + grid->spacing) - grid->spacing; };
    Vec2 size{span(grid->columns) + grid->padding.Width(), span(count > 5 ? 2 : 1) + grid->padding.Height()};
    scrollView->Host().Get<RectTransform>()->SetSize(areFew ? size : Vec2{size.x + barWidth, RectTransform::automatic});
    scrollView->ScrollTo({});
}

SummonResultSlot& SummonResultPopup::SlotAt(size_t index) {
    if (index == mSlots.size()) mSlots.emplace_back(resultSlot->Host().Clone(&grid->Host()).Get<SummonResultSlot>());
    return *mSlots[index];
}

// ---- The animation ----

Task<> SummonResultPopup::Reveal(SummonResult result) {
    auto order = InOrderOfReveal(result);
    int bestTier = 1;
    for (auto& drawn : order) bestTier = std::max(bestTier, drawn.reward.Tier());
    for (auto& slot : mSlots) slot->SetActive(false);
    obj_new_hero->SetActive(false);
    obj_blur->SetActive(false);
    FitGrid(int(order.size()));

    SoundManager::I().PlayUIOneShot(result.fx ? SOUND::summon_high_tier : SOUND::summon);
    if (result.fx || !toggle_auto->on) co_await BuildUp(bestTier, result.fx);
    std::set<int> introduced;
    for (int tid : result.firstPlayer) {
        if (introduced.insert(tid).second) co_await Introduce(Reward{eRewardMainType::player, tid});
    }
    co_await FillGrid(order);

    co_await Delay(500);
    if (!toggle_auto->on || result.repeatCount < 1) co_return;
    Network::SendBuySummon(result.type, result.rateUpTid, result.repeatCount, result.ticket, false)
        .Else({shown, [this] { toggle_auto->SetOn(false); }});
}

Task<> SummonResultPopup::BuildUp(int bestTier, bool isSpecial) {
    mIsSkipped = false;
    obj_blur->SetActive(true);
    animator_result->Play(isSpecial ? "SummonResult_ANI" : "Shake");
    for (int tier = 1; tier <= bestTier; ++tier) {
        img_light->color = LightOf(tier);
        co_await Linger((isSpecial ? 1400 : 600) / bestTier);
    }
    Uncover(*obj_blur);
    sparks->color = LightOf(bestTier);
    sparks->Play();
}

Task<> SummonResultPopup::Introduce(Reward hero) {
    mIsSkipped = false;
    img_hero->sprite = hero.Icon();
    txt_hero->text = hero.NameWithTier();
    obj_new_hero->SetActive(true);
    SoundManager::I().PlayUIOneShot(SOUND::reward_result);
    co_await Linger(1500);
    Uncover(*obj_new_hero);
}

Task<> SummonResultPopup::FillGrid(std::vector<Drawn> order) {
    for (size_t i = 0; i < order.size(); ++i) {
        int tier = order[i].reward.Tier();
        SummonResultSlot& slot = SlotAt(i);
        slot.SetInfo(order[i], LightOf(tier));
        slot.SetActive(true);
        co_await NextFrame();
        if (i % size_t(grid->columns) == 0) scrollView->ScrollTo(scrollView->Hidden(), 0.15f);
        if (tier >= rareTier && !toggle_auto->on) co_await Delay(120);
    }
}

// The prices lie below the cover, and a player who was about to skip mustn't buy by accident. During an automatic summon
// they stay covered, and the back key must work at any moment, to end it.
void SummonResultPopup::Uncover(Object& cover) {
    cover.SetActive(false);
    if (!mIsSkipped && !obj_blur_auto->IsActive()) Input::I().OnScreenOpened();
}

Task<> SummonResultPopup::Linger(int milliseconds) {
    constexpr int step = 50;
    for (int left = milliseconds; left > 0 && !mIsSkipped; left -= step) co_await Delay(std::min(left, step));
}

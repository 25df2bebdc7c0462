/*
 * Shows a wheel of ten prizes and plays the spin to the field that the server has chosen. A click
 * only starts the advertisement; the spin begins later, when the PlayRoulette event hands the
 * answer to OnPlay, which runs Spin as a coroutine. The inherited flag isPossibleBackBtnEvent
 * doubles as the mark of a running spin, and closing, clicking and the visible state all depend on
 * it.
 */
#include "engine/animate/Animator.h"
#include "engine/animate/Tweens.h"
#include "engine/draw/Particles.h"
#include "engine/math/Random.h"
#include "engine/ui/UiSound.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/app/TimeManager.h"
#include "game/core/assets/SoundManager.h"
#include "game/core/ui/UIBase.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/net/NetLinks.h"
#include "game/net/RewardsAtEnd.h"
#include "game/records/calls/RewardCalls.h"
#include "game/tables/ActivityTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/widgets/AdButton.h"
#include "game/ui/widgets/Countdown.h"
#include "game/ui/widgets/Refuse.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"

// A wheel of fortune that can be spun for an advertisement a few times a day. The server chooses and grants the prize,
// and then the wheel stops there. The popup can't be closed during a spin.
class RoulettePopup : public UIBase {
    COMPONENT(RoulettePopup, slots, obj_select, obj_needle, prizeSlot, txt_desc, text_wait, obj_wait, obj_done,
              obj_ready, obj_pipmark, btn_spin, animator, confetti, radius, tickSound)
    ACTIONS(RoulettePopup, OnClickRoulette, RefreshCount)

public:
    void OnClickRoulette();
    void RefreshCount();
    void CloseUI() override {
        if (!IsSpinning()) UIBase::CloseUI();
    }

private:
    static constexpr int fieldCount = 10;
    static constexpr float fieldAngle = 360.f / fieldCount;

    void OnShow() override;
    void SetInfo();
    void OnPlay(const RouletteRes& res);
    Task<> Spin(int target, Shared<RewardResult> rewards);
    void MoveMarker(int index);
    // Takes a position in fields, which may lie between two of them: 2.5 gives -90 degrees.
    void TurnNeedle(float field) { obj_needle->SetAngles({0, 0, -field * fieldAngle}); }
    bool IsSpinning() const { return !isPossibleBackBtnEvent; }
    static bool MustWait() { return TimeManager::I().GetUnixServerTime() < User().roulette_time; }

    // The wheel. Its fields are counted clockwise from the top. `radius` is the distance of the prizes from the centre.
    Ref<Repeater> slots;
    Ref<Object> obj_select, obj_needle;
    Ref<Animator> animator;
    Ref<Particles> confetti;
    float radius = 0;
    std::string tickSound;

    // The prize in the field that is marked now.
    Ref<RewardSlot> prizeSlot;
    Ref<Text> txt_desc;

    Ref<Countdown> text_wait;
    Ref<Object> obj_wait, obj_done, obj_ready, obj_pipmark;
    Ref<AdButton> btn_spin;

    std::vector<Shared<const tc_roulette>> mFields;
    int index_now = 0;
};

static Reward PrizeOf(const tc_roulette& field) {
    return {eRewardMainType(field.REWARD_TYPE), field.REWARD_SUB_TYPE, field.REWARD_VALUE};
}

void RoulettePopup::OnShow() {
    UIBase::OnShow();
    // A spin that was cut short would leave this false, and the popup could then neither spin nor
    // close.
    isPossibleBackBtnEvent = true;
    UserState::Changed.Add(shown, [this] { RefreshCount(); });
    GlobalEvent::PlayRoulette.Add(shown, [this](const RouletteRes& res) { OnPlay(res); });
    SetInfo();
    RefreshCount();
}

void RoulettePopup::SetInfo() {
    mFields.clear();
    for (auto& row : TableMgr::GetAllList<tc_roulette>()) {
        if (std::ssize(mFields) < fieldCount) mFields.push_back(row);
    }
    int index = 0;
    slots->Show<RewardSlot>(mFields, [&](RewardSlot& slot, auto& field) {
        // Sine for x and cosine for y run clockwise from the top: field 0 lies at (0, radius),
        // field 5 at (0, -radius).
        float angle = float(index++) * 2 * std::numbers::pi_v<float> / fieldCount;
        slot.Host().Get<RectTransform>()->position = Vec2{std::sin(angle), std::cos(angle)} * radius;
        slot.SetInfo(PrizeOf(*field));
    });
    // The saved index is read here and not in RefreshCount, so new user data can't move the needle
    // during a spin.
    MoveMarker(std::clamp(User().roulette_index, 0, fieldCount - 1));
}

void RoulettePopup::RefreshCount() {
    bool hasSpins = btn_spin->SetOffer(eAdRewardType::roulette);
    bool isReady = hasSpins && !MustWait() && !IsSpinning();
    text_wait->SetEnd(User().roulette_time);
    // Just one of the three objects is visible: wait if spins are left but the time hasn't come,
    // done if none are left, ready otherwise. A spin forces ready, but without the dot.
    obj_wait->SetActive(hasSpins && MustWait() && !IsSpinning());
    obj_done->SetActive(!hasSpins && !IsSpinning());
    obj_ready->SetActive(isReady || IsSpinning());
    obj_pipmark->SetActive(isReady);
    btn_spin->selected = isReady;
}

void RoulettePopup::OnClickRoulette() {
    if (IsSpinning()) return;
    if (obj_wait->IsActive()) return Refuse(LocalizeHelper::GetText("잠시 후에 다시 돌릴 수 있습니다."));
    btn_spin->WatchAd();
}

// ---- The spin ----

void RoulettePopup::OnPlay(const RouletteRes& res) {
    // An index off the wheel, or an answer during another spin, skips the animation, but the
    // rewards are still shown.
    bool canSpin = res.index >= 0 && res.index < fieldCount && !IsSpinning();
    canSpin ? shown.Run(Spin(res.index, res.rewardResult)) : NetLinks::ShowRewardResult(res.rewardResult);
}

Task<> RoulettePopup::Spin(int target, Shared<RewardResult> rewards) {
    RewardsAtEnd prize(rewards);
    // Must come before RefreshCount, which reads the flag through IsSpinning.
    isPossibleBackBtnEvent = false;
    RefreshCount();
    animator->Play("SPIN");
    // Some full rounds plus the clockwise distance to the target. From field 7 to field 2 that
    // distance is (2 - 7 + 10) % 10 = 5, so three rounds make 35 steps. Adding fieldCount keeps
    // the remainder from being negative.
    int steps = Random::Range(3, 5) * fieldCount + (target - index_now + fieldCount) % fieldCount;
    int slow = Random::Range(2, 6);
    std::function<void(float)> turn = [this](float field) { TurnNeedle(field); };
    for (int left = steps; left > 0; --left) {
        float from = float(index_now);
        // The last slow - 1 steps take longer. From field 9 the needle turns on to 10, not back to
        // 0; MoveMarker then sets it to 0, which is the same direction.
        co_await Tweens::Value(from, from + 1, left < slow ? 0.2f : 0.05f, turn, {.easing = Easing::Linear});
        MoveMarker((index_now + 1) % fieldCount);
        UiSound::Play(tickSound);
    }
    co_await Delay(500);

    animator->Play("REWARD");
    confetti->Play();
    SoundManager::I().PlayUIOneShot(SOUND::enchant_success);
    co_await Delay(1000);
    isPossibleBackBtnEvent = true;
    animator->Play("IDLE");
    RefreshCount();
}

void RoulettePopup::MoveMarker(int index) {
    index_now = index;
    TurnNeedle(float(index));
    obj_select->SetAngles({0, 0, -float(index) * fieldAngle});
    // With fewer than ten rows in the table, the marker still moves, but the prize and its text
    // stay as they were.
    if (index >= std::ssize(mFields)) return;
    auto& field = *mFields[size_t(index)];
    prizeSlot->SetInfo(PrizeOf(field));
    txt_desc->text = LocalizeHelper::GetText(field.DESC) + " " + UICommonMethod::GetResourceUnit(field.REWARD_VALUE);
}

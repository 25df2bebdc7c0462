/*
 * Runs the page on which the player spends the event's currency to draw prizes at random.
 * RefreshGroup fills the prize list and sets the balloon, the gift and the draw button from the
 * number of prizes left. A click on the button leads through the quantity popup to Draw, which
 * sends the request and animates while the reply is on its way. The remaining counts are read from
 * the player's summonLimitInfos on each call and are not stored here, so a refresh is enough to
 * bring the page up to date.
 */
#include <cmath>
#include <numbers>

#include "engine/animate/Tweens.h"
#include "engine/draw/Particles.h"
#include "game/core/assets/SoundManager.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/net/EventCalls.h"
#include "game/net/RewardsAtEnd.h"
#include "game/tables/ConstTables.h"
#include "game/tables/EventTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/shop/QuantityPopup.h"
#include "game/ui/shop/events/FixedTimeEventGroup.h"
#include "game/ui/widgets/Refuse.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

using LotteryPrize = Shared<const tc_event_random_shop>;

static int LeftOf(const LotteryPrize& prize) {
    return prize->Left(User().userFixedTimeEventInfo.summonLimitInfos);
}

// A prize of the lottery, and how often it can still be won.
class RandomSummonSlot : public Component {
    COMPONENT(RandomSummonSlot, rewardSlot, txt_name, txt_reward_value, txt_remain_count, obj_sold_out)

public:
    void SetInfo(const LotteryPrize& prize) {
        Host().name = fmt::format("prize_{}", prize->SHOP_TID);
        // The slot hides its own amount because txt_reward_value shows it.
        rewardSlot->SetInfo(
            OwnedItem{.reward = {eRewardMainType(prize->REWARD_TYPE), prize->REWARD_SUB_TYPE, prize->REWARD_VALUE},
                      .showsAmount = false});
        txt_name->text = prize->NAME;
        txt_reward_value->text = LocalizeHelper::Format("{0}개", UICommonMethod::GetResourceUnit(prize->REWARD_VALUE));
        txt_remain_count->text =
            fmt::format("{} : {} / {}", LocalizeHelper::GetText("남은 수량"), LeftOf(prize), prize->BUY_LIMIT);
        obj_sold_out->SetActive(LeftOf(prize) == 0);
    }

private:
    Ref<RewardSlot> rewardSlot;
    Ref<Text> txt_name, txt_reward_value, txt_remain_count;
    Ref<Object> obj_sold_out;
};

LIST_ADAPTER(RandomSummonGridAdapter, LotteryPrize, RandomSummonSlot);

// The lottery. Each draw wins one of the remaining prizes. It is shown by a balloon that bursts and drops a gift.
class FixedTimeEventGroupRandomSummon : public FixedTimeEventGroup {
    COMPONENT(FixedTimeEventGroupRandomSummon, scrollRect, txt_left, btn_draw, obj_balloon, obj_gift, confetti)
    ACTIONS(FixedTimeEventGroupRandomSummon, OnClickShowSummonPopup)

public:
    void OnClickShowSummonPopup();

private:
    void OnShow() override;
    void RefreshGroup(const FixedTimeEventInfo& event) override;
    Task<> Draw(int count);
    void SetBalloon(float size, float angle);

    // At least 1, because OnClickShowSummonPopup divides by it and a table value of 0 would be a
    // division by zero.
    static int Cost() { return std::max(tc_const::Value("fixed_time_event_summon_cost"), 1); }
    static int PrizesLeft(const FixedTimeEventInfo& event);

    Ref<RandomSummonGridAdapter> scrollRect;
    Ref<Text> txt_left;
    Ref<PriceButton> btn_draw;
    Ref<Object> obj_balloon, obj_gift;
    Ref<Particles> confetti;
};

int FixedTimeEventGroupRandomSummon::PrizesLeft(const FixedTimeEventInfo& event) {
    int left = 0;
    for (auto& prize : TableMgr::GetList<tc_event_random_shop>(event.shop_category)) left += LeftOf(prize);
    return left;
}

void FixedTimeEventGroupRandomSummon::OnShow() {
    FixedTimeEventGroup::OnShow();
    scrollRect->ScrollToItem(0);
}

void FixedTimeEventGroupRandomSummon::RefreshGroup(const FixedTimeEventInfo& event) {
    ShowCurrencies({event.GetResourceTypeByEventType(), event.GetPaidResourceTypeByEventType()});
    auto prizes = TableMgr::GetList<tc_event_random_shop>(event.shop_category);
    scrollRect->SetItems({prizes.begin(), prizes.end()});
    int left = PrizesLeft(event);
    txt_left->text =
        left > 0 ? LocalizeHelper::Format("남은 경품 {0}개", left) : LocalizeHelper::GetText("모든 경품을 뽑았습니다!");
    btn_draw->SetCost(event.GetResourceTypeByEventType(), Cost());
    btn_draw->SetInteractable(left > 0);
    // Draw hides the balloon, shows the gift and changes the scale of both, so a refresh has to
    // set all of this again. With prizes left the balloon returns at its normal size and upright;
    // with none left the gift takes its place.
    obj_balloon->SetActive(left > 0);
    obj_gift->SetActive(left == 0);
    obj_gift->SetScale({1, 1, 1});
    SetBalloon(1, 0);
}

void FixedTimeEventGroupRandomSummon::SetBalloon(float size, float angle) {
    obj_balloon->SetScale({size, size, 1});
    obj_balloon->SetAngles({0, 0, angle});
}

void FixedTimeEventGroupRandomSummon::OnClickShowSummonPopup() {
    auto event = FindFixedTimeEvent(eFixedTimeEventType::randomSummon);
    if (!event) return Refuse("종료된 이벤트 입니다.");
    auto coin = event->GetResourceTypeByEventType();
    // Counts the whole draws that the balance pays for: 25 coins at a cost of 10 give 2. It is a
    // function so that the popup's limit uses the balance at the moment it asks, not the balance
    // at the click.
    auto affordable = [coin] { return ResourceInfoExtension::GetAmount(coin) / Cost(); };
    if (affordable() < 1) return Refuse("재화가 부족합니다.");
    // The limit is the smaller of the affordable draws and the prizes left. With 2 affordable
    // draws and 1 prize left, it is 1.
    QuantityPopup::Ask({.title = "경품 뽑기",
                        .item = {eRewardMainType::resource, int(coin), Cost()},
                        .most = [=] { return std::min<BigInteger>(affordable(), PrizesLeft(*event)).ToInt64(); },
                        .currency = coin,
                        .unitCost = Cost(),
                        .buttonText = "추첨",
                        .confirm = {this, [this](int count) { Play(Draw(count)); }}});
}

// Sends the request before the animation starts, so that the swelling balloon covers the wait. An
// early reply does not cut the swelling short, and after a late one the burst follows at once.
Task<> FixedTimeEventGroupRandomSummon::Draw(int count) {
    auto call = Network::SendSummonRandomShop(count);
    RewardsAtEnd prizes(call);
    // The balloon grows from 1 to 1.35 while it swings five times, wider each time. At done = 0.25
    // the size is 1.0875 and the angle 9 * 0.25 * sin(2.5 pi) = 2.25. At done = 1 the sine is 0,
    // so it ends upright.
    auto swell = [this](float done) {
        SetBalloon(1 + 0.35f * done, 9 * done * std::sin(done * 10 * std::numbers::pi_v<float>));
    };
    co_await Tweens::Value(0, 1, 1.1f, swell, {.easing = Easing::Linear});
    // A failed call ends the show here, before the balloon bursts.
    if (!co_await call) co_return;

    obj_balloon->SetActive(false);
    obj_gift->SetActive(true);
    confetti->Play();
    SoundManager::I().PlayUIOneShot(SOUND::summon);
    // The gift starts small, and OutBack carries it a little past full size before it settles.
    obj_gift->SetScale({0.3f, 0.3f, 1});
    co_await Tweens::Scale(obj_gift, 1, 0.35f, {.easing = Easing::OutBack});
    co_await Delay(450);
}

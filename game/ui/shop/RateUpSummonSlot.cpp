#include "game/ui/shop/RateUpSummonSlot.h"

#include "game/core/app/TimeManager.h"
#include "game/core/tables/TableMgr.h"
#include "game/core/ui/UIBase.h"
#include "game/net/SummonCalls.h"
#include "game/tables/HeroTables.h"
#include "game/tables/SkillTables.h"
#include "game/tables/SummonTables.h"
#include "game/ui/widgets/Refuse.h"
#include "game/ui/widgets/StepRewardSlot.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/SkillIfoExtension.h"

static constexpr auto summonType = eSummonType::limit_player;

// Null for an event that features no hero.
static Shared<const tc_player> HeroOf(int eventTid) {
    auto event = TableMgr::Get<tc_rate_up_summon>(eventTid);
    return event && event->SummonType() == summonType ? TableMgr::Get<tc_player>(event->SUMMON_TID) : nullptr;
}

static RateUpSummonEventRewardInfo TrackProgress(int eventTid) {
    auto held = FindHeld<RateUpSummonEventRewardInfo>(User(), eventTid);
    return held ? *held : RateUpSummonEventRewardInfo{eventTid};
}

static bool HasTrackReward(int eventTid) {
    auto event = TableMgr::Get<tc_rate_up_summon>(eventTid);
    auto progress = TrackProgress(eventTid);
    return event && progress.reward_step < event->StepsReached(progress.reward_point);
}

// ---- The reward track ----

// One step of the track, with a gauge that fills from the points of the step before to its own.
class LimitSummonRewardSlot : public Component {
    COMPONENT(LimitSummonRewardSlot, slot, img_gauge, txt_point)

public:
    Ref<StepRewardSlot> slot;
    Ref<ProgressBar> img_gauge;
    Ref<Text> txt_point;
};

// The rewards that the draws of a rate-up event earn, one point a draw. One claim takes all that are reached.
class RateUpSummonEventPopup : public UIBase {
    COMPONENT(RateUpSummonEventPopup, slots, txt_my_count, btn_reward, obj_pipmark)
    ACTIONS(RateUpSummonEventPopup, OnClickReward)

public:
    void SetInfo(int eventTid) {
        mTid = eventTid;
        RefreshInfo();
    }
    void OnClickReward() { Network::SendRewardRateUpSummon(mTid); }

private:
    void OnShow() override {
        UIBase::OnShow();
        UserState::Changed.Add(shown, [this] { RefreshInfo(); });
    }
    void RefreshInfo();

    Ref<Repeater> slots;
    Ref<Text> txt_my_count;
    Ref<Button> btn_reward;
    Ref<Object> obj_pipmark;
    int mTid = 0;
};

void RateUpSummonEventPopup::RefreshInfo() {
    auto event = TableMgr::Get<tc_rate_up_summon>(mTid);
    bool isListed = Exists(UserDataManager::I().rateupSummonEventInfos, [&](auto& info) { return info->tid == mTid; });
    if (!event || !isListed) return CloseUI();
    auto progress = TrackProgress(mTid);
    txt_my_count->text = std::to_string(progress.reward_point);
    obj_pipmark->SetActive(HasTrackReward(mTid));
    btn_reward->SetInteractable(HasTrackReward(mTid));

    int step = 0, before = 0;
    slots->Show<LimitSummonRewardSlot>(RewardsToShow(event->Rewards()), [&](auto& cell, const Reward& reward) {
        int needed = event->REWARD_POINT.at(size_t(step));
        cell.slot->SetStep(reward, StepStateOf(progress.reward_point >= needed, step < progress.reward_step),
                           {this, &RateUpSummonEventPopup::OnClickReward});
        cell.img_gauge->SetValue(std::max(progress.reward_point - before, 0), needed - before);
        cell.txt_point->text = std::to_string(needed);
        before = needed;
        ++step;
    });
}

// ---- The card exchange ----

// Lists the spare cards of heroes who can't break their limit any more, and exchanges them all at once.
class ChangePlayerCardPopup : public UIBase {
    COMPONENT(ChangePlayerCardPopup, scrollView, txt_count)
    ACTIONS(ChangePlayerCardPopup, OnClickChange)

public:
    void SetInfo(std::vector<Reward> cards, int units) {
        scrollView->onFill = [](RewardSlot& slot, const Reward& card, int) { slot.SetCardInfo(card.id, card.amount); };
        scrollView->SetItems(std::move(cards));
        scrollView->ScrollToItem(0);
        txt_count->text = fmt::format("X {}", units);
    }
    void OnClickChange() {
        Network::SendChangePlayerCard().Then({this, [this] { CloseUI(); }});
    }

private:
    Ref<RewardGrid> scrollView;
    Ref<Text> txt_count;
};

void RateUpSummonSlot::OnClickChangePlayerCard() {
    std::vector<Reward> cards;
    int units = 0;
    for (auto& hero : User().playerInfos) {
        auto exchange = PlayerCardExchange::Of(*hero);
        if (exchange.units > 0) cards.push_back({eRewardMainType::player, hero->tid, exchange.cards});
        units += exchange.units;
    }
    if (cards.empty()) return Refuse("교환 가능한 플레이어 카드가 없습니다.");
    auto* popup =
        AppManager::I().OpenUI<ChangePlayerCardPopup>("01_Contents/UI/Summon/RES/Bundle/ChangePlayerCardPopup");
    if (popup) popup->SetInfo(std::move(cards), units);
}

// ---- The card ----

Records<RateUpSummonEventInfo> RateUpSummonSlot::Events() const {
    DateTime now = TimeManager::I().GetServerTime();
    Records<RateUpSummonEventInfo> events;
    for (auto& event : UserDataManager::I().rateupSummonEventInfos) {
        bool isRunning = event->start_date <= now && now <= event->end_date;
        if ((isRunning || event->tid == mTid) && HeroOf(event->tid)) events.push_back(event);
    }
    std::ranges::sort(events, {}, &RateUpSummonEventInfo::tid);
    return events;
}

void RateUpSummonSlot::SetInfo() {
    auto events = Events();
    if (events.empty()) return;
    auto chosen = Find(events, [&](auto& event) { return event->tid == mTid; });
    if (!chosen) chosen = events.front();
    mTid = chosen->tid;

    SetTabInfo(events);
    SetPlayerInfo(*HeroOf(mTid));
    txt_remain_time->SetEnd(chosen->end_date);
    levelBar->SetInfo(summonType);
    buttons->SetInfo(summonType, mTid);
    SummonInfo progress = SummonProgress(summonType);
    obj_have_reward->SetActive(progress.level_reward < progress.level);
    obj_reward_pipmark->SetActive(HasTrackReward(mTid));
}

void RateUpSummonSlot::SetTabInfo(const Records<RateUpSummonEventInfo>& events) {
    toggles->Show<Button>(events, [&](Button& tab, auto& event) {
        tab.Host().name = fmt::format("rateup_{}", event->tid);
        tab.argument = std::to_string(event->tid);
        tab.selected = event->tid == mTid;
        tab.SetText(HeroOf(event->tid)->NAME);
    });
}

void RateUpSummonSlot::SetPlayerInfo(const tc_player& hero) {
    txt_name->text = hero.NAME;
    playerSlot->SetInfo(Reward::Of(hero));
    uiPlayer->Play(hero.TYPE, hero.TID);

    std::vector<Shared<const tc_skill>> rows;
    for (int tid : hero.ACTIVE_SKILL_TID) {
        if (auto row = TableMgr::Get<tc_skill>(tid)) rows.push_back(row);
    }
    skills->Show<Button>(rows, [](Button& entry, auto& skill) {
        entry.argument = std::to_string(skill->TID);
        entry.face->sprite = SkillIfoExtension::GetUIIconSprite(skill->ICON);
        entry.SetText(skill->NAME);
    });
}

void RateUpSummonSlot::OnClickChangeTab(int tid) {
    mTid = tid;
    SetInfo();
}

void RateUpSummonSlot::OnClickReward() {
    Network::SendRewardSummon(SummonProgress(summonType).type);
}

void RateUpSummonSlot::OnClickShowSummonInfoPopup() {
    ShowSummonInfo(summonType, mTid);
}

void RateUpSummonSlot::OnClickEventPopup() {
    auto* popup =
        AppManager::I().OpenUI<RateUpSummonEventPopup>("01_Contents/UI/Summon/RES/Bundle/RateUpSummonEventPopup");
    if (popup) popup->SetInfo(mTid);
}

void RateUpSummonSlot::ShowSkillInfo(int skillTid) {
    auto* popup = AppManager::I().OpenUI("01_Contents/UI/Player/RES/Bundle/SkillInfoPopup");
    if (popup) popup->Call("SetSkillInfoPopup", std::to_string(skillTid));
}

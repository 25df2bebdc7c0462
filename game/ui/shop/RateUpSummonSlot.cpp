/*
 * Shows one rate-up event at a time, with a tab for each that features a hero. SetInfo is the
 * centre: it gathers the events, settles which one mTid means, and then fills the tabs, the hero,
 * the countdown and the signs from that choice. A click on a tab only changes mTid and runs
 * SetInfo again. The remaining clicks send a request or open another popup for the chosen event.
 */
#include "game/ui/shop/RateUpSummonSlot.h"

#include "game/core/app/TimeManager.h"
#include "game/net/SummonCalls.h"
#include "game/tables/HeroTables.h"
#include "game/tables/SkillTables.h"
#include "game/tables/SummonTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/shop/RateUpSummonEventPopup.h"
#include "game/ui/widgets/Refuse.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/SkillIfoExtension.h"

static constexpr auto summonType = eSummonType::limit_player;

// The featured hero; null if the event features a butler.
static Shared<const tc_player> HeroOf(int eventTid) {
    auto event = TableMgr::Get<tc_rate_up_summon>(eventTid);
    // SUMMON_TID is looked up as a hero only after the type has been checked, as for another type
    // it doesn't name one.
    return event && event->SummonType() == summonType ? TableMgr::Get<tc_player>(event->SUMMON_TID) : nullptr;
}

// Only events whose hero has a table row get in. SetInfo and SetTabInfo rely on that when they
// dereference HeroOf without a check.
Records<RateUpSummonEventInfo> RateUpSummonSlot::Events() const {
    DateTime now = TimeManager::I().GetServerTime();
    Records<RateUpSummonEventInfo> events;
    for (auto& event : UserDataManager::I().rateupSummonEventInfos) {
        bool isRunning = event->start_date <= now && now <= event->end_date;
        // The chosen event stays even after its end date, so that its tab doesn't vanish while the
        // player is looking at it.
        if ((isRunning || event->tid == mTid) && HeroOf(event->tid)) events.push_back(event);
    }
    std::ranges::sort(events, {}, &RateUpSummonEventInfo::tid);
    return events;
}

void RateUpSummonSlot::SetInfo() {
    auto events = Events();
    if (events.empty()) return;
    auto chosen = Find(events, [&](auto& event) { return event->tid == mTid; });
    // Falls back to the lowest tid, as the events are sorted: with events 3, 5 and 8, an mTid of 5
    // is kept, but 6 becomes 3.
    if (!chosen) chosen = events.front();
    // Must come before the calls below, which read mTid to mark the tab and to find the hero.
    mTid = chosen->tid;

    SetTabInfo(events);
    SetPlayerInfo(*HeroOf(mTid));
    txt_remain_time->SetEnd(chosen->end_date);
    levelBar->SetInfo(summonType);
    buttons->SetInfo(summonType, mTid);
    SummonInfo progress = SummonProgress(summonType);
    // Lit while a level has been reached whose reward isn't taken: level 4 with level_reward 3
    // shows it, 4 with 4 doesn't.
    obj_have_reward->SetActive(progress.level_reward < progress.level);
    obj_reward_pipmark->SetActive(RateUpSummonEventPopup::HasReward(mTid));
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
        // A skill without a row gets no button, so there may be fewer buttons than ids.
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
    // The method is called by its name as text, with the id as text too, so the compiler won't
    // notice if it is renamed.
    if (popup) popup->Call("SetSkillInfoPopup", std::to_string(skillTid));
}

void RateUpSummonSlot::OnClickChangePlayerCard() {
    // The same count by which ChangePlayerCardPopup closes itself. Without this check the popup
    // would open with nothing to exchange and close at once, and the player wouldn't learn why.
    bool hasSpares = Exists(User().playerInfos, [](auto& hero) { return PlayerCardExchange::Of(*hero).units > 0; });
    if (!hasSpares) return Refuse("교환 가능한 플레이어 카드가 없습니다.");
    AppManager::I().OpenUI("01_Contents/UI/Summon/RES/Bundle/ChangePlayerCardPopup");
}

// The badges of the events that run for a season.
#include "game/ui/progress/badges/Badges.h"

#include "game/tables/EventTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

namespace {

using namespace badges;

// Compares with `f.now`, which stays the same for one Facts, so repeated calls with the same Facts
// agree.
Shared<FixedTimeEventInfo> RunningEvent(const Facts& f, eFixedTimeEventType type) {
    return Running(f, f.data.fixedTimeEventInfos, [&](auto& event) { return event.eventType == type; });
}

// The event itself tells which resource it takes, so it has to be found before the amount can be
// looked up.
bool CanPlayEvent(const Facts& f, eFixedTimeEventType type, std::optional<int> cost) {
    auto event = RunningEvent(f, type);
    // An empty optional compares less than a number, so `cost > 0` is false for a missing constant
    // as well as for 0, and `*cost` is read only if there is a value.
    return event && cost > 0 && ResourceInfoExtension::GetAmount(event->GetResourceTypeByEventType()) >= *cost;
}

bool MarbleRoll(const Facts& f) {
    return CanPlayEvent(f, eFixedTimeEventType::marble, Constant("fixed_time_event_marble_cost"));
}

// Coins are useless once all prizes have been won.
bool LotteryDraw(const Facts& f) {
    constexpr auto type = eFixedTimeEventType::randomSummon;
    auto isLeft = [&](auto& prize) { return prize->Left(f.user.userFixedTimeEventInfo.summonLimitInfos) > 0; };
    // CanPlayEvent must stay first: once it is true, the event is known to be running, so the
    // second RunningEvent can be dereferenced.
    return CanPlayEvent(f, type, Constant("fixed_time_event_summon_cost")) &&
           Exists(TableMgr::GetList<tc_event_random_shop>(RunningEvent(f, type)->shop_category), isLeft);
}

// A single unit of the event's resource is enough, so the cost is a fixed 1 and no constant is
// read.
bool CardStageEntry(const Facts& f) {
    return CanPlayEvent(f, eFixedTimeEventType::zedadaCard, 1);
}

// Unlike MarbleRoll, this asks for no resource: a reached reward counts even at an amount of 0.
// Both rules light the same badge.
bool MarbleMilestone(const Facts& f) {
    auto& board = f.user.userFixedTimeEventInfo.marbleInfo;
    auto isDue = [&](auto& row) {
        return row->GetKind() != tc_marble_event_reward::Kind::Square && row->IsReached(board) &&
               !row->IsReceived(board);
    };
    return RunningEvent(f, eFixedTimeEventType::marble) &&
           Exists(TableMgr::GetAllList<tc_marble_event_reward>(), isDue);
}

// The event's shop_category selects its group of quests.
bool TreasureQuest(const Facts& f) {
    auto hunt = RunningEvent(f, eFixedTimeEventType::treasure);
    // The quest categories must be numbered in step with shop_category: 2 asks for the category
    // two after treasure_quest.
    return hunt && Has(f.completeQuests, eQuestCategory(int(eQuestCategory::treasure_quest) + hunt->shop_category));
}

const Rules rules{
    {fixed_time_event_marble, MarbleRoll},      {fixed_time_event_marble, MarbleMilestone},
    {fixed_time_event_summon, LotteryDraw},     {fixed_time_event_zedada, CardStageEntry},
    {fixed_time_event_treasure, TreasureQuest},
};

}  // namespace

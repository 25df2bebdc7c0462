/*
 * Keeps a running tally of play time, clears and rewards, fed by global events rather than by
 * direct calls. OnCreate subscribes to them, and each event updates one of the three totals.
 * Readers get the tally through Find and take the totals as they stand.
 */
#include "game/battle/scene/StageTotals.h"

#include "game/battle/scene/GameSceneManager.h"
#include "game/core/app/GlobalEvent.h"

void PlayClock::Start() {
    mStart = Clock::I().Now();
}

uint32_t PlayClock::Seconds() const {
    return mStart ? uint32_t(Clock::I().Now() - *mStart) : 0;
}

std::string PlayClock::Text() const {
    uint32_t seconds = Seconds();
    // The widths are minimums, so 1000 hours show as "1000:00:00".
    return fmt::format("{:03}:{:02}:{:02}", seconds / 3600, seconds % 3600 / 60, seconds % 60);
}

void RewardTotals::AddReward(const RewardResult& result) {
    auto addAll = [this](const auto& records) {
        for (auto& record : records) Add(Reward::Of(*record));
    };
    const StackRewardInfo& gained = result.addStackReward;
    addAll(gained.resourceInfos);
    for (auto& item : gained.itemInfos) Add({eRewardMainType::item, item->item_tid, item->count});
    addAll(gained.equipmentInfos);
    addAll(gained.zirevInfos);
    addAll(gained.ruzazInfos);
    addAll(gained.playerIconInfos);
    addAll(gained.playerInfos);
    addAll(gained.ruzazEquipmentInfos);
}

// Both kind and id must match for amounts to merge; otherwise a new entry goes to the end.
void RewardTotals::Add(const Reward& reward) {
    auto known =
        std::ranges::find_if(mEntries, [&](auto& sum) { return sum.kind == reward.kind && sum.id == reward.id; });
    if (known == mEntries.end()) return mEntries.push_back(reward);
    known->amount += reward.amount;
}

StageTotals* StageTotals::Find() {
    auto* scene = GameSceneManager::Find();
    return scene ? scene->Host().GetBelow<StageTotals>() : nullptr;
}

void StageTotals::OnCreate() {
    GameSceneManager::WorldBuilt.Add(this, [this] { PlayTime.Start(); });
    GlobalEvent::RefreshTotalClearStage.Add(this, [this] { ClearStage += 1; });
    GlobalEvent::RefreshBasicStageTotalReward.Add(
        this, [this](const RewardResult& result) { TotalRewardInfos.AddReward(result); });
}

// Restarts the clock at once, since a merely cleared one would read 0 until the next WorldBuilt.
void StageTotals::Reset() {
    PlayTime.Start();
    ClearStage = 0;
    TotalRewardInfos = {};
}

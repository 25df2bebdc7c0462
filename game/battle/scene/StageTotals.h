// What the endless stage has brought since the game began, or since the player last started the count anew: time, clears
// and rewards. The tally is this client's own; the server knows nothing of it.
#pragma once

#include "engine/object/Component.h"
#include "game/userdata/queries/Reward.h"

// Counts game time from its start, so it stands still while the game is paused.
class PlayClock {
public:
    void Start();
    // Whole seconds; 0 until the clock is started.
    uint32_t Seconds() const;
    // The time as hours, minutes and seconds: "001:02:05".
    std::string Text() const;

private:
    std::optional<double> mStart;
};

// Rewards added up by their kind, in the order in which the kinds first came.
class RewardTotals {
public:
    void AddReward(const RewardResult& result);
    const std::vector<Reward>& Entries() const { return mEntries; }

private:
    void Add(const Reward& reward);

    std::vector<Reward> mEntries;
};

class StageTotals : public Component {
    COMPONENT(StageTotals)

public:
    // The totals of the loaded battlefield, or null.
    static StageTotals* Find();

    // Time in other contents counts too; clears and rewards come from the basic stage alone.
    PlayClock PlayTime;
    BigInteger ClearStage;
    RewardTotals TotalRewardInfos;
    void Reset();

private:
    void OnCreate() override;
};

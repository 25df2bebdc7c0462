// What the basic stage and the modes of waves have in common: a banner announces a wave, its monsters come one after
// another, and the next waits until all of them have fallen. A wave always finishes spawning, even if the heroes die or
// the time runs out meanwhile. Defeat is checked only while a spawned wave is being fought.
#pragma once

#include "game/battle/scene/StageCtrlBase.h"

class WaveStageCtrl : public StageCtrlBase {
protected:
    struct Pace {
        double bannerTime = 0;    // milliseconds from the banner to the first monster; with 0 there is no banner
        double gap = 0;           // milliseconds between two monsters; 0 means one frame
        float scatter = 0;        // range of the random offset from the spawn point
        bool holdsClock = false;  // stops the timer until the wave has spawned
    };
    explicit WaveStageCtrl(Pace pace) : mPace(pace) {}

    // The spawn position of a wave's monster. `wave` and `index` count from 0.
    virtual Vec2 SpawnPos(int wave, int index) const = 0;
    bool IsLost() const override { return IsWaitingForBeaten() && StageCtrlBase::IsLost(); }

    // Takes the monsters of the waves, and what the heroes need against them, from the row of a level.
    template <class Row>
    void SetMobs(const Row& row) {
        SetNeedStat(row.NEED_PIERCE, row.NEED_DEFENCE);
        mKinds = row.MOB_TID;
        mHp = row.MOB_HP;
        mAttack = row.MOB_ATK;
        AddMonsters(mKinds);
    }
    void AddMonsters(const std::vector<int>& kinds);

    // Runs one wave, from its banner until it is beaten. Every wave begins with the first kind of monster.
    Task<> FightWave(int wave, int count);
    // Like FightWave, for a single boss whose hit points show on the gauge.
    Task<> FightBoss(int tid, BigInteger hp, BigInteger attack);
    // Fights the waves of a level in turn, with their numbers on the gauge, and then its boss if it has one.
    template <class Row>
    Task<> FightLevel(Shared<const Row> row) {
        for (int wave = 0; int count : row->WAVE) {
            ShowWave(wave, row->WAVE.size());
            co_await FightWave(wave, count);
            ++wave;
        }
        if (row->BOSS_TID >= 1) co_await FightBoss(row->BOSS_TID, row->BOSS_HP, row->BOSS_ATK);
    }
    // Puts the number of a wave on the gauge.
    static void ShowWave(int wave, size_t waves);
    // The wave numbers from 0 to `count` - 1, shuffled.
    static std::vector<int> ShuffledWaves(size_t count);

    Pace mPace;

private:
    Task<> Announce(int number);
    Vec2 Scattered(Vec2 spot) const;

    std::vector<int> mKinds;
    BigInteger mHp, mAttack;
};

// What the basic stage and the modes of waves have in common: a banner announces a wave, its monsters come one after
// another, and the next waits until all of them have fallen. A wave comes out whole, whatever has become of the heroes
// and the time meanwhile; defeat is judged only while one stands.
#pragma once

#include "game/battle/modes/StageCtrlBase.h"

class WaveStageCtrl : public StageCtrlBase {
protected:
    struct Pace {
        double bannerTime = 0;    // milliseconds from the banner to the first monster; with 0 there is no banner
        double gap = 0;           // and from one monster to the next; with 0 a frame
        float scatter = 0;        // how far from its spot a monster may come
        bool holdsClock = false;  // until the wave is out
    };
    explicit WaveStageCtrl(Pace pace) : mPace(pace) {}

    // Where a monster of a wave comes; both count from 0.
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

    // From its banner until it is beaten. Every wave begins with the first kind of monster.
    Task<> FightWave(int wave, int count);
    // The same for a boss that comes alone, with its hit points on the gauge.
    Task<> FightBoss(int tid, BigInteger hp, BigInteger attack);
    // Puts the number of a wave on the gauge.
    static void ShowWave(int wave, size_t waves);
    // The numbers of so many waves in any order.
    static std::vector<int> ShuffledWaves(size_t count);

    Pace mPace;

private:
    Task<> Announce(int number);
    Vec2 Scattered(Vec2 spot) const;

    std::vector<int> mKinds;
    BigInteger mHp, mAttack;
};

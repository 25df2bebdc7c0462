// The single foe of a boss content. It never moves: it strikes the whole team by its own rhythm, wherever the heroes
// stand, and casts the skills of its row in between. All big bosses are this one class; their templates tell them
// apart.
#pragma once

#include "game/battle/units/Monster.h"

class BigBoss : public Monster {
    COMPONENT(BigBoss, mAttackStates)

public:
    void ApplyDamage() override;

private:
    void FSMBossLoop(float seconds) override;
    void KeepRhythm(float seconds);
    void StartAttack();
    void StartSkill();

    // The clips of its normal attack. Each attack picks one at random.
    std::vector<std::string> mAttackStates{"Mob_ATTACK"};
};

// Plays the entrance of a big boss that has just been spawned: the camera watches it rise to its spot on the map.
Task<> EnterBigBoss(Lent<Monster> boss, eBigBossType type);

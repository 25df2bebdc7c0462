// The butler. He strikes no blows and takes none: he keeps behind Quillo, casts his skills by himself, and gathers what
// the monsters dropped. In the card event he is alone on the field, the player steers him, and a hit stuns him.
#pragma once

#include "game/battle/units/Player.h"

struct tc_ruzaz;

class Ruzaz : public Player {
    COMPONENT(Ruzaz)

public:
    // Gathers the drops of a cleared stage, until another state is forced on him.
    void Getting();
    void TakeDamage(const BigInteger&) override { SetState(PlayerFSMState::Sturn); }

private:
    void InitCard(int tid) override;
    bool TakesBlows() const override { return false; }
    bool IsSteerable() const override { return mFSMType == eFSMType::EventRuzaz; }
    void PlayerSkillSound(const SkillBase& skill) override;
    void PlayVoice(const SkillBase& skill) const;

    void FSMLoop() override;
    void Process(PlayerFSMState state, bool isChange) override;
    void Enter(PlayerFSMState state);
    void MakeRoom();
    void LookForQuillo();
    void FollowQuillo();
    std::optional<Vec2> FollowSpot() const;

    Shared<const tc_ruzaz> tcRuzaz;
    float mWaited = 0;  // seconds in this state, or since he last looked for Quillo
};

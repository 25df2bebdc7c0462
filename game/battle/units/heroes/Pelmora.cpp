// Pelmora fights at close range, and stands still while she raps. While she is transformed, she does nothing herself:
// the effect of her skill flies over the field in her place.
#include "engine/math/Random.h"
#include "game/battle/units/Player.h"
#include "game/battle/units/UnitView.h"

class Pelmora : public Player {
    COMPONENT(Pelmora)

    void StartTransform() override { SetState(PlayerFSMState::Transform_Fly); }

    void Process(PlayerFSMState state, bool isChange) override {
        constexpr PAniClip raps[] = {PAniClip::RapPlay1, PAniClip::RapPlay2, PAniClip::RapPlay3, PAniClip::RapPlay4};
        if (state != PlayerFSMState::Pelmora_RapPlay) return Player::Process(state, isChange);
        if (isChange) PlayerView().PlayAni(raps[Random::Range(0, int(std::size(raps)))]);
    }
};

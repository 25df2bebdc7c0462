/*
 * Starts the animator's first state at the phase of the shared clock. For example, with a state of
 * 4 seconds and a clock at 10, the picture starts halfway through.
 */
#include "game/boot/TitlePicture.h"

#include <cmath>

#include "engine/time/Clock.h"

void TitlePicture::OnStart() {
    auto& idle = animator->animations->States().front();
    animator->Play(idle.hash, float(std::fmod(Clock::I().Now() / idle.length, 1)));
}

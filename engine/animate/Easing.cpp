/*
 * Turns the elapsed part of a movement, from 0 to 1, into how far the movement has come. Ease
 * settles both ends itself, so each curve starts at exactly 0 and ends at exactly 1, and the
 * helpers work on the times between. OutQuad, OutCubic and OutBack are their In curves run
 * backwards: 1 - f(1 - time).
 */
#include "engine/animate/Easing.h"

#include <numbers>

namespace {

float Power(float time, int exponent) {
    return exponent == 2 ? time * time : time * time * time;
}
// Joins two half-size curves at 0.5: with exponent 2, a time of 0.25 gives 0.125 and 0.75 gives
// 0.875.
float InOut(float time, int exponent) {
    return time < 0.5f ? Power(2 * time, exponent) / 2 : 1 - Power(2 - 2 * time, exponent) / 2;
}
// Swings back by a tenth of the way before it sets off.
float InBack(float time) {
    constexpr float swing = 1.70158f;
    return time * time * ((swing + 1) * time - swing);
}
float OutBounce(float time) {
    // Four parabolas, each bounce half as long as the one before.
    constexpr float height = 7.5625f, length = 2.75f;
    constexpr struct {
        float end, middle, floor;
    } bounces[] = {{1, 0, 0}, {2, 1.5f, 0.75f}, {2.5f, 2.25f, 0.9375f}, {length, 2.625f, 0.984375f}};
    for (auto& bounce : bounces) {
        // A time of 0.5 becomes 1.375 and so belongs to the second bounce, which gives about
        // 0.766.
        if (time * length > bounce.end) continue;
        float from = time - bounce.middle / length;
        return height * from * from + bounce.floor;
    }
    return 1;
}

}  // namespace

float Ease(Easing easing, float time) {
    if (time <= 0) return 0;
    if (time >= 1) return 1;
    switch (easing) {
        case Easing::Linear:
            return time;
        case Easing::Jump:
            return 0;
        case Easing::InQuad:
            return Power(time, 2);
        case Easing::OutQuad:
            return 1 - Power(1 - time, 2);
        case Easing::InOutQuad:
            return InOut(time, 2);
        case Easing::InCubic:
            return Power(time, 3);
        case Easing::OutCubic:
            return 1 - Power(1 - time, 3);
        case Easing::InOutCubic:
            return InOut(time, 3);
        case Easing::InBack:
            return InBack(time);
        case Easing::OutBack:
            return 1 - InBack(1 - time);
        case Easing::OutElastic:
            // The sine is zero at 0.075, where the curve first reaches 1; after that it swings
            // around 1 ever more weakly.
            return 1 + std::exp2(-10 * time) * std::sin((time * 10 - 0.75f) * 2 * std::numbers::pi_v<float> / 3);
        case Easing::OutBounce:
            return OutBounce(time);
    }
    return time;
}

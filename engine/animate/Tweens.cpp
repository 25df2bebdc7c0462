/*
 * Runs movements as coroutines that wait on a Tween. The Tween applies part 0 when the wait
 * begins, then the eased part at each check until the time is up. Move, Scale and Fade share
 * Change, which blends from the value found at its start; Value and Punch pass functions of their
 * own. One counter, shared by all tweens, ends them together.
 */
#include "engine/animate/Tweens.h"

#include <numbers>

#include "engine/animate/Property.h"
#include "engine/time/Clock.h"

namespace {

// Counts the calls of StopAll. Each Tween remembers the count it was made with and is cancelled
// once the two differ.
uint32_t stops = 0;

// Calls with the eased part of the way, from 0 to 1, until the time is up.
class Tween : public Wait {
public:
    Tween(float seconds, TweenOptions options, std::function<void(float)> apply)
        : Wait(Phase::Animation, std::move(options.token)),
          mSeconds(seconds),
          mEasing(options.easing),
          mRealTime(options.realTime),
          mApply(std::move(apply)) {}

    void await_resume() const {
        // The base has its say first; a tween that StopAll ended then throws, so the code after
        // the co_await doesn't run.
        Wait::await_resume();
        if (mStops != stops) throw Cancelled();
    }

private:
    double Now() const { return mRealTime ? Clock::I().RealNow() : Clock::I().Now(); }
    void Begin() override {
        mStart = Now();
        mApply(0);
    }
    bool IsOver() override {
        // Ends the wait without applying anything more, which leaves the value where it was.
        if (mStops != stops) return true;
        // A duration of zero or less counts as complete at the first check.
        float part = mSeconds > 0 ? float((Now() - mStart) / mSeconds) : 1;
        mApply(Ease(mEasing, part));
        return part >= 1;
    }

    float mSeconds;
    Easing mEasing;
    bool mRealTime;
    std::function<void(float)> mApply;
    double mStart = 0;
    uint32_t mStops = stops;
};

Task<> Change(Ref<Object> object, std::string name, Property::Value to, float seconds, TweenOptions options) {
    Property property(*object, name);
    Property::Value from = property.Get();
    co_await Tween(seconds, options, [=](float part) mutable {
        Property::Value now = to;
        for (size_t i = 0; i < now.numbers.size(); ++i) {
            // A fade from 1 to 0 under OutQuad has a part of 0.75 at half time, so alpha is 0.25
            // then.
            now.numbers[i] = from.numbers[i] + (to.numbers[i] - from.numbers[i]) * part;
        }
        property.Set(now);
    });
}

}  // namespace

Task<> Tweens::Value(float from, float to, float seconds, std::function<void(float)> set, TweenOptions options) {
    // The end is handed over as it is, because from + (to - from) can miss it by a rounding error.
    co_await Tween(seconds, options, [=](float part) { set(part == 1 ? to : from + (to - from) * part); });
}

Task<> Tweens::Move(Ref<Object> object, Vec2 to, float seconds, TweenOptions options) {
    return Change(object, "position", {{to.x, to.y}, {}}, seconds, options);
}
Task<> Tweens::Scale(Ref<Object> object, float to, float seconds, TweenOptions options) {
    return Change(object, "scale", {{to, to}, {}}, seconds, options);
}
Task<> Tweens::Fade(Ref<Object> object, float alpha, float seconds, TweenOptions options) {
    return Change(object, "alpha", {{alpha}, {}}, seconds, options);
}

Task<> Tweens::Punch(Ref<Object> object, float strength, float seconds, TweenOptions options) {
    constexpr float swings = 2 * std::numbers::pi_v<float> * 1.5f;
    Property scale(*object, "scale");
    Property::Value rest = scale.Get();
    // The sine and its fading factor shape the movement already, so the caller's easing is
    // replaced.
    options.easing = Easing::Linear;
    co_await Tween(seconds, options, [=](float part) mutable {
        // One and a half swings that die away: with strength 0.2, a part of 1/6 gives 1 + 0.2 * 1
        // * 5/6, about 1.17. The end restores the resting scale exactly.
        float size = part < 1 ? 1 + strength * std::sin(swings * part) * (1 - part) : 1;
        scale.Set({{rest.numbers[0] * size, rest.numbers[1] * size}, {}});
    });
}

void Tweens::StopAll() {
    ++stops;
}

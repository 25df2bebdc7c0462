// A finger that taps on and on, so many times a second, and doesn't wait for what its taps do: it touches what the player
// saw 0.2 s ago. Unlike a Hand it also presses where that has no effect yet.
//
//     ImpatientFinger finger(5, [] { return ImpatientFinger::Tap(Hand::Find("btn_ok")); });
//     while (Sees("btn_ok")) Frame(), finger.Play();
#pragma once

#include <deque>

#include "engine/time/Clock.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Input.h"

class ImpatientFinger {
public:
    struct Gesture {
        Vec2 at;
        double seconds = 0.05;
        Vec2 by;
    };
    // What the player would touch now, if anything.
    using Eye = std::function<std::optional<Gesture>()>;

    static std::optional<Gesture> Tap(std::optional<Vec2> pixel) {
        return pixel ? std::optional(Gesture{*pixel}) : std::nullopt;
    }
    // What the guide's arrow asks for.
    static std::optional<Gesture> Arrow() {
        for (auto& [mark, seconds, by] :
             {std::tuple{"guide_tap", 0.05, Vec2{}}, {"guide_hold", 0.5, {}}, {"guide_drag", 0.6, {120, 0}}}) {
            auto marks = Hand::Shown(mark);
            if (!marks.empty())
                return Gesture{marks[0]->GetAbove<Canvas>()->ToScreen(marks[0]->WorldPosition()), seconds, by};
        }
        return {};
    }

    ImpatientFinger(double tapsPerSecond, Eye eye) : mInterval(1 / tapsPerSecond), mEye(std::move(eye)) {}
    ~ImpatientFinger() {
        if (mIsDown) Input::I().Release(finger, mTouch.at + mTouch.by);
    }

    // Call it after each frame.
    void Play() {
        double now = Clock::I().RealNow(), part = (now - mPressed) / mTouch.seconds;
        mSeen.emplace_back(now, mEye());
        while (mSeen.size() > 1 && mSeen[1].first <= now - reaction) mSeen.pop_front();
        if (mIsDown) {
            Input::I().Move(finger, mTouch.at + mTouch.by * float(std::min(part, 1.)));
            if (part < 1) return;
            mIsDown = false;
            Input::I().Release(finger, mTouch.at + mTouch.by);
        }
        auto& [when, seen] = mSeen.front();
        if (now < mPressed + mInterval || !seen || when > now - reaction) return;
        mTouch = *seen;
        mPressed = now;
        mIsDown = true;
        Input::I().Press(finger, mTouch.at);
    }

private:
    static constexpr int finger = 0;
    static constexpr double reaction = 0.2;

    double mInterval;
    Eye mEye;
    std::deque<std::pair<double, std::optional<Gesture>>> mSeen;
    Gesture mTouch;
    double mPressed = -1;
    bool mIsDown = false;
};

// A question to a part that is built on top of the asker. That part answers from the start of the program, so it
// doesn't matter whether one of its managers happens to exist yet:
//
//     [[maybe_unused]] static const bool joined = AppLinks::CheckRoulette.Answer([] { Badges::I().CheckRoulette(); });
//
// What can answer only while it lives, as a battle, adds a handler, which meanwhile takes the place of that answer.
// A question that nobody answers gives the default of its type, and the log says so once.
#pragma once

#include "engine/device/Log.h"
#include "engine/observe/Event.h"

template <class Signature>
class Link;

template <class R, class... Args>
class Link<R(Args...)> {
public:
    explicit Link(const char* name) : mName(name) {}

    // Answers for as long as the program runs. Always true, so that a static variable can make the call.
    bool Answer(R (*answer)(Args...)) {
        mAnswer = answer;
        return true;
    }
    // Answers for as long as the owner lives.
    template <class O, class F>
    void Add(O&& owner, F handler) {
        mHandlers.Add(std::forward<O>(owner), std::move(handler));
    }

    // Whether anybody answers.
    explicit operator bool() const { return mAnswer || mHandlers; }

    R operator()(Args... args) {
        if (mHandlers) return mHandlers(std::move(args)...);
        if (mAnswer) return mAnswer(std::move(args)...);
        if (!std::exchange(mWasMissed, true)) Log::Warning("nobody answers {}", mName);
        return R();
    }

private:
    const char* mName;
    R (*mAnswer)(Args...) = nullptr;
    Event<R(Args...)> mHandlers;
    bool mWasMissed = false;
};

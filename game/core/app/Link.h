// A callback through which a lower layer calls a higher one without including it. The higher layer registers its
// function at program start, so it doesn't matter whether its managers exist yet:
//
//     [[maybe_unused]] static const bool joined = AppLinks::CheckRoulette.Answer([] { Badges::I().CheckRoulette(); });
//
// An object with a limited lifetime, such as a battle, adds a handler instead, which overrides that function while the
// object lives. A call without any handler returns a default value and is logged once.
#pragma once

#include "engine/device/Log.h"
#include "engine/observe/Event.h"

template <class Signature>
class Link;

template <class R, class... Args>
class Link<R(Args...)> {
public:
    explicit Link(const char* name) : mName(name) {}

    // Sets the permanent handler. Always returns true, so that it can initialise a static variable.
    bool Answer(R (*answer)(Args...)) {
        mAnswer = answer;
        return true;
    }
    // Adds a handler that applies for as long as `owner` lives.
    template <class O, class F>
    void Add(O&& owner, F handler) {
        mHandlers.Add(std::forward<O>(owner), std::move(handler));
    }

    // Whether there is any handler.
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

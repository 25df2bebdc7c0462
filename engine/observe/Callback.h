// A function with the owner it needs. Once the owner is gone (or hidden, if the scope of what is shown owns it) the call
// does nothing. Replies, message buttons and events all take this one type.
#pragma once

#include <concepts>
#include <functional>
#include <type_traits>

#include "engine/time/Life.h"

// What can own a handler: anything with a life, as components, objects and scopes have.
template <class T>
concept Owner = requires(const T& owner) {
    { owner.GetLife() } -> std::same_as<const Life&>;
};

template <class... Args>
class Callback {
public:
    Callback() = default;
    Callback(std::nullptr_t) {}
    // For functions that need nothing that could go away.
    template <class F>
        requires(std::is_invocable_v<F, Args...> && !std::is_same_v<std::remove_cvref_t<F>, Callback>)
    Callback(F call) : mCall(std::move(call)) {}
    template <Owner O, class F>
        requires std::is_invocable_v<F, Args...>
    Callback(const O* owner, F call) : mLife(owner->GetLife()), mCall(std::move(call)) {}
    template <Owner O, class F>
        requires std::is_invocable_v<F, Args...>
    Callback(const O& owner, F call) : Callback(&owner, std::move(call)) {}
    // The owner's own method.
    template <class O, class Class, class R, class... Taken>
        requires std::is_base_of_v<Class, O>
    Callback(O* owner, R (Class::*method)(Taken...))
        : mLife(owner->GetLife()), mCall([owner, method](Args... args) { (owner->*method)(args...); }) {}

    // Whether a call would reach somebody.
    explicit operator bool() const { return mCall && (!mLife.Known() || mLife.Goes()); }
    void operator()(Args... args) const {
        if (!*this) return;
        // The call may replace this very callback.
        auto call = mCall;
        call(args...);
    }

private:
    Life mLife;
    std::function<void(Args...)> mCall;
};

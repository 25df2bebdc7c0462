// A function tied to an owner. Once the owner is destroyed (or hidden, if the owner is the scope `shown`), calling it
// does nothing. Replies, message buttons and events all take this one type.
#pragma once

#include <concepts>
#include <functional>
#include <type_traits>

#include "engine/time/Life.h"

// A type that can own a handler: anything with a lifetime, such as a component, an object or a scope.
template <class T>
concept Owner = requires(const T& owner) {
    { owner.GetLife() } -> std::same_as<const Life&>;
};

template <class... Args>
class Callback {
public:
    Callback() = default;
    Callback(std::nullptr_t) {}
    // A callback without an owner, for functions that capture nothing that could be destroyed.
    template <class F>
        requires(std::is_invocable_v<F, Args...> && !std::is_same_v<std::remove_cvref_t<F>, Callback>)
    Callback(F call) : mCall(std::move(call)) {}
    template <Owner O, class F>
        requires std::is_invocable_v<F, Args...>
    Callback(const O* owner, F call) : mLife(owner->GetLife()), mCall(std::move(call)) {}
    template <Owner O, class F>
        requires std::is_invocable_v<F, Args...>
    Callback(const O& owner, F call) : Callback(&owner, std::move(call)) {}
    // Calls a method of the owner.
    template <class O, class Class, class R, class... Taken>
        requires std::is_base_of_v<Class, O>
    Callback(O* owner, R (Class::*method)(Taken...))
        : mLife(owner->GetLife()), mCall([owner, method](Args... args) { (owner->*method)(args...); }) {}

    // Whether the callback is set and its owner is still alive.
    explicit operator bool() const { return mCall && (!mLife.Known() || mLife.Goes()); }
    void operator()(Args... args) const {
        if (!*this) return;
        // A copy, because the call may replace this very callback.
        auto call = mCall;
        call(args...);
    }

private:
    Life mLife;
    std::function<void(Args...)> mCall;
};

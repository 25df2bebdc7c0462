// Something that happens and that others want to hear of, or a question that others answer. Handlers are called in the
// order in which they were added and leave with their owner.
#pragma once

#include <functional>
#include <vector>

#include "engine/observe/Callback.h"
#include "engine/time/Failure.h"

template <class Signature>
class Event;

template <class R, class... Args>
class Event<R(Args...)> {
public:
    // Adds a handler that leaves when its owner ends: a component's is its destruction, the scope `shown` of a
    // component ends when it is hidden.
    template <Owner O, class F>
    void Add(const O& owner, F handler) {
        std::erase_if(mHandlers, [](auto& old) { return !old.life.Goes(); });
        mHandlers.push_back({owner.GetLife(), std::move(handler)});
    }
    template <Owner O, class F>
    void Add(O* owner, F handler) {
        if constexpr (std::is_member_function_pointer_v<F>) {
            Add(*owner, [owner, handler](Args... args) { return (owner->*handler)(args...); });
        } else {
            Add(*owner, std::move(handler));
        }
    }

    // Whether anybody listens.
    explicit operator bool() const {
        for (auto& handler : mHandlers) {
            if (handler.life.Goes()) return true;
        }
        return false;
    }

    // Calls every handler with the same arguments. A question returns the last answer, or R's default when nobody
    // answers. An exception ends only its own handler.
    R operator()(Args... args) const {
        if constexpr (std::is_void_v<R>) {
            ForEach([&](auto& call) { call(args...); });
        } else {
            R answer{};
            ForEach([&](auto& call) { answer = call(args...); });
            return answer;
        }
    }

private:
    struct Handler {
        Life life;
        std::function<R(Args...)> call;
    };

    template <class Call>
    void ForEach(Call call) const {
        // A copy: handlers may add and remove others. Those that left meanwhile are skipped.
        auto handlers = mHandlers;
        for (auto& handler : handlers) {
            if (!handler.life.Goes()) continue;
            try {
                call(handler.call);
            } catch (...) {
                LogFailure("an event's handler");
            }
        }
    }

    std::vector<Handler> mHandlers;
};

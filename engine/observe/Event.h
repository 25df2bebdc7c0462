// A list of handlers that are called when the event is raised, and that may return a value. Handlers are called in the
// order in which they were added, and are removed when their owner ends.
#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/observe/Callback.h"
#include "engine/time/Failure.h"

// The owner's name for the log, used when its handler throws.
template <Owner O>
std::string NameOfOwner(const void* owner) {
    auto& self = *static_cast<const O*>(owner);
    if constexpr (requires { self.Path(); }) {
        return self.Path();
    } else if constexpr (requires { self.Name(); }) {
        return self.Name();
    } else {
        return "an event's handler";
    }
}

template <class Signature>
class Event;

template <class R, class... Args>
class Event<R(Args...)> {
public:
    // Adds a handler that is removed when its owner ends. A component ends when it is destroyed; its scope `shown` ends
    // when it is hidden.
    template <Owner O, class F>
    void Add(const O& owner, F handler) {
        // Copy on write: a list that is being iterated stays unchanged, and a new one replaces it.
        if (!mHandlers) mHandlers = std::make_shared<Handlers>();
        if (mHandlers.use_count() > 1) mHandlers = std::make_shared<Handlers>(*mHandlers);
        std::erase_if(*mHandlers, [](auto& old) { return !old.life.Goes(); });
        mHandlers->push_back({owner.GetLife(), &owner, &NameOfOwner<O>, std::move(handler)});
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
        return mHandlers && std::any_of(mHandlers->begin(), mHandlers->end(), [](auto& h) { return h.life.Goes(); });
    }

    // Calls every handler with the same arguments. Returns the last handler's result, or R's default if there are no
    // handlers. An exception ends only its own handler.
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
        const void* owner;
        std::string (*nameOf)(const void* owner);
        std::function<R(Args...)> call;
    };
    using Handlers = std::vector<Handler>;

    template <class Call>
    void ForEach(Call call) const {
        // Handlers whose owners end during this loop are skipped.
        auto handlers = mHandlers;
        if (!handlers) return;
        for (auto& handler : *handlers) {
            if (!handler.life.Goes()) continue;
            try {
                call(handler.call);
            } catch (...) {
                LogFailure(handler.life.Goes() ? handler.nameOf(handler.owner) : "an event's handler");
            }
        }
    }

    // Shared with the calls in progress, so that raising the event doesn't copy the list.
    std::shared_ptr<Handlers> mHandlers;
};

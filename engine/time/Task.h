// Coroutines. A function that returns Task may `co_await` the next frame, a time, a condition or another task; a Scope
// starts it and ends it. It runs at once up to its first wait.
//
// Two rules keep this safe: such a function takes its arguments by value, and a lambda with captures is never one
// itself (it calls one).
#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <stop_token>
#include <string>
#include <utility>

#include "engine/time/Phase.h"

class Clock;

// Thrown by a wait whose token was stopped. Unless it is caught, it ends the task without a log line.
struct Cancelled {};

// One started chain of tasks that wait for each other. Only one of them runs at a time.
struct TaskChain {
    std::coroutine_handle<> first;
    std::function<std::string()> owner;  // for the log
    std::exception_ptr error;
    bool running = false;
    bool ended = false;  // ended by its owner; destroyed at its next wait
    bool finished = false;

    // Resumes the chain where it waits, and frees it if it has then finished.
    static void Resume(std::shared_ptr<TaskChain> chain, std::coroutine_handle<> where);
    void End();

private:
    void Destroy();
};

struct TaskPromise {
    std::shared_ptr<TaskChain> chain;
    std::coroutine_handle<> caller;
    std::exception_ptr error;

    std::suspend_always initial_suspend() noexcept { return {}; }
    struct GoBack {
        bool await_ready() noexcept { return false; }
        template <class Promise>
        std::coroutine_handle<> await_suspend(std::coroutine_handle<Promise> done) noexcept {
            TaskPromise& promise = done.promise();
            if (promise.caller) return promise.caller;
            promise.chain->finished = true;
            promise.chain->error = promise.error;
            return std::noop_coroutine();
        }
        void await_resume() noexcept {}
    };
    GoBack final_suspend() noexcept { return {}; }
    void unhandled_exception() { error = std::current_exception(); }
};

template <class T>
struct TaskResult : TaskPromise {
    std::optional<T> result;
    template <class U>
    void return_value(U&& value) {
        result.emplace(std::forward<U>(value));
    }
    T Take() { return std::move(*result); }
};

template <>
struct TaskResult<void> : TaskPromise {
    void return_void() {}
    void Take() {}
};

template <class T = void>
class [[nodiscard]] Task {
public:
    struct promise_type : TaskResult<T> {
        Task get_return_object() { return Task(std::coroutine_handle<promise_type>::from_promise(*this)); }
    };

    Task(Task&& other) noexcept : mHandle(std::exchange(other.mHandle, nullptr)) {}
    Task& operator=(Task&& other) noexcept {
        std::swap(mHandle, other.mHandle);
        return *this;
    }
    ~Task() {
        if (mHandle) mHandle.destroy();
    }

    bool await_ready() const noexcept { return false; }
    template <class Promise>
    std::coroutine_handle<> await_suspend(std::coroutine_handle<Promise> caller) {
        mHandle.promise().caller = caller;
        mHandle.promise().chain = caller.promise().chain;
        return mHandle;
    }
    T await_resume() {
        if (mHandle.promise().error) std::rethrow_exception(mHandle.promise().error);
        return mHandle.promise().Take();
    }

private:
    friend class Scope;
    explicit Task(std::coroutine_handle<promise_type> handle) : mHandle(handle) {}
    std::coroutine_handle<promise_type> mHandle;
};

// ---- Waits ----

// A node in a circular doubly linked list of waits, so that removal takes constant time.
struct WaitLink {
    WaitLink* before = this;
    WaitLink* after = this;

    WaitLink() = default;
    WaitLink(const WaitLink&) = delete;
    ~WaitLink() { Leave(); }
    void Leave() {
        before->after = after;
        after->before = before;
        before = after = this;
    }
    void JoinBefore(WaitLink& other) {
        Leave();
        before = other.before;
        after = &other;
        before->after = other.before = this;
    }
};

// Base class of what a task can wait for. It is polled once a frame, in its phase.
class Wait : private WaitLink {
public:
    explicit Wait(Phase phase, std::stop_token token) : mPhase(phase), mToken(std::move(token)) {}
    virtual ~Wait() = default;

    bool await_ready() const { return mToken.stop_requested(); }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> task) {
        mChain = task.promise().chain;
        mTask = task;
        Begin();
        JoinPhase();
    }
    void await_resume() const {
        if (mToken.stop_requested()) throw Cancelled();
    }

protected:
    virtual void Begin() {}
    virtual bool IsOver() = 0;
    void JoinPhase();

private:
    friend class Waiting;

    Phase mPhase;
    std::stop_token mToken;
    std::shared_ptr<TaskChain> mChain;
    std::coroutine_handle<> mTask;
};

// co_await NextFrame(): resumes in the next frame, by default in the update phase.
class NextFrame : public Wait {
public:
    explicit NextFrame(Phase phase = Phase::Update, std::stop_token token = {}) : Wait(phase, std::move(token)) {}
    explicit NextFrame(std::stop_token token) : NextFrame(Phase::Update, std::move(token)) {}

private:
    void Begin() override;
    bool IsOver() override;
    int64_t mFrame = 0;
};

// co_await Delay(500): milliseconds of game time, which stands still at time scale 0.
class Delay : public Wait {
public:
    explicit Delay(double milliseconds, std::stop_token token = {});

protected:
    using Now = double (Clock::*)() const;
    Delay(double milliseconds, Now now, std::stop_token token)
        : Wait(Phase::Update, std::move(token)), mMilliseconds(milliseconds), mNow(now) {}

private:
    void Begin() override;
    bool IsOver() override;
    double mMilliseconds;
    Now mNow;
    double mEnd = 0;
};

// co_await RealDelay(500): milliseconds whatever the time scale.
class RealDelay : public Delay {
public:
    explicit RealDelay(double milliseconds, std::stop_token token = {});
};

// co_await Until([=] { return done; }): polls the condition once a frame, starting with the next phase.
class Until : public Wait {
public:
    explicit Until(std::function<bool()> condition, std::stop_token token = {}, Phase phase = Phase::Update)
        : Wait(phase, std::move(token)), mCondition(std::move(condition)) {}

private:
    bool IsOver() override { return mCondition(); }
    std::function<bool()> mCondition;
};

// A value that arrives later, like a future: the producer calls Set and the consumer waits with co_await. Copies share
// the value.
template <class T>
class Answer {
public:
    void Set(T value) const { *mValue = std::move(value); }
    bool IsSet() const { return mValue->has_value(); }
    Task<T> Get(std::stop_token token = {}) const { return Await(mValue, std::move(token)); }

private:
    static Task<T> Await(std::shared_ptr<std::optional<T>> value, std::stop_token token) {
        if (!*value) co_await Until([value] { return value->has_value(); }, token);
        co_return **value;
    }
    std::shared_ptr<std::optional<T>> mValue = std::make_shared<std::optional<T>>();
};

// All waiting tasks, by phase. The frame loop resumes those of each phase.
class Waiting {
public:
    // Resumes every task whose wait is over. Waits that begin meanwhile are polled in the next run.
    void Run(Phase phase);

private:
    friend class Wait;
    WaitLink mRings[int(Phase::Count)];
};

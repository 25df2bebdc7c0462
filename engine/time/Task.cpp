/*
 * Starts, polls, resumes and frees chains of coroutines. Scope::Run hands a task to a TaskChain
 * and runs it to its first wait, which joins the ring of its phase; Waiting::Run later polls that
 * ring and resumes the chain whose wait is over. Destroying the first coroutine frees a chain, and
 * this must not happen while it runs, so End only marks a running chain and Resume or Waiting::Run
 * destroys it afterwards.
 */
#include "engine/time/Task.h"

#include "engine/time/Clock.h"
#include "engine/time/Failure.h"
#include "engine/time/Scope.h"

void TaskChain::Resume(std::shared_ptr<TaskChain> chain, std::coroutine_handle<> where) {
    chain->running = true;
    where.resume();
    chain->running = false;
    if (!chain->finished && !chain->ended) return;
    if (chain->error && !chain->ended) {
        try {
            std::rethrow_exception(chain->error);
        } catch (...) {
            LogFailure(chain->owner ? chain->owner() : "a task");
        }
    }
    chain->Destroy();
}

void TaskChain::End() {
    ended = true;
    if (!running) Destroy();
}

void TaskChain::Destroy() {
    if (auto task = std::exchange(first, nullptr)) task.destroy();
}

void Scope::Run(Task<> task) {
    std::erase_if(mTasks, [](auto& chain) { return chain->finished || chain->ended; });
    auto chain = std::make_shared<TaskChain>();
    // The chain owns the coroutine from here on, so the Task must not destroy it too.
    auto handle = std::exchange(task.mHandle, nullptr);
    chain->first = handle;
    chain->owner = mName;
    handle.promise().chain = chain;
    // Listed before it runs, so that a task that ends its own scope before its first wait is found
    // there.
    mTasks.push_back(chain);
    TaskChain::Resume(chain, handle);
}

void Scope::End() {
    mLife.End();
    // Old handlers keep the ended Life; GetLife begins a new one when it is next asked.
    mLife = {};
    // Destroying a task runs its destructors, which may start or end others.
    auto tasks = std::move(mTasks);
    mTasks.clear();
    for (auto& chain : tasks) chain->End();
}

const Life& Scope::GetLife() const {
    if (!mLife.Known()) mLife = Life::Begin();
    return mLife;
}

void Wait::JoinPhase() {
    JoinBefore(Clock::I().waiting.mRings[int(mPhase)]);
}

void Waiting::Run(Phase phase) {
    WaitLink& ring = mRings[int(phase)];
    if (ring.after == &ring) return;
    // Take the whole ring aside; whoever still waits afterwards joins it anew.
    WaitLink asked;
    // With waits A and B, the ring goes from head, A, B to asked, A, B.
    asked.JoinBefore(ring);
    ring.Leave();
    while (asked.after != &asked) {
        Wait& wait = static_cast<Wait&>(*asked.after);
        TaskChain& chain = *wait.mChain;
        bool over = wait.mToken.stop_requested();
        // A condition may end the very task that asks it.
        chain.running = true;
        try {
            over = over || wait.IsOver();
        } catch (...) {
            // An owner that has ended the task may be gone itself.
            LogFailure(chain.owner && !chain.ended ? chain.owner() : "a task");
            chain.ended = true;
        }
        chain.running = false;
        if (chain.ended) {
            // This destroys the wait inside the coroutine, whose destructor unlinks it, so the
            // loop moves on.
            chain.End();
        } else if (over) {
            wait.Leave();
            TaskChain::Resume(wait.mChain, wait.mTask);
        } else {
            wait.JoinBefore(ring);
        }
    }
}

void NextFrame::Begin() {
    mFrame = Clock::I().Frame();
}
bool NextFrame::IsOver() {
    return Clock::I().Frame() > mFrame;
}

Delay::Delay(double milliseconds, std::stop_token token) : Delay(milliseconds, &Clock::Now, std::move(token)) {}
RealDelay::RealDelay(double milliseconds, std::stop_token token)
    : Delay(milliseconds, &Clock::RealNow, std::move(token)) {}

void Delay::Begin() {
    // The clock counts seconds: Delay(500) ends 0.5 after now.
    mEnd = (Clock::I().*mNow)() + mMilliseconds / 1000;
}
bool Delay::IsOver() {
    return (Clock::I().*mNow)() >= mEnd;
}

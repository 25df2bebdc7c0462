// An owner of tasks and handlers: what it started ends with it, so that a late reply or a closed screen can't touch
// what is gone. Components have two of them (see Component), plain classes hold one of their own.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/time/Life.h"
#include "engine/time/Task.h"

class Scope {
public:
    Scope() = default;
    // `name` is asked when something that the scope owns fails, for the log.
    explicit Scope(std::function<std::string()> name) : mName(std::move(name)) {}
    Scope(const Scope&) = delete;
    Scope& operator=(const Scope&) = delete;
    ~Scope() { End(); }

    // Starts a task; it runs at once up to its first wait.
    void Run(Task<> task);

    // Ends every task and handler. The scope can be used again afterwards.
    void End();

    // Ends when the scope does; handlers look at it.
    const Life& GetLife() const;
    std::string Name() const { return mName ? mName() : std::string("a task"); }

private:
    std::function<std::string()> mName;
    mutable Life mLife;
    std::vector<std::shared_ptr<TaskChain>> mTasks;
};

// Owns tasks and event handlers and ends them when it ends, so that a late reply can't touch a destroyed object.
// Components have two of them (see Component), plain classes hold one of their own.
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
    // `name` is called to label the log line when one of the scope's tasks or handlers throws.
    explicit Scope(std::function<std::string()> name) : mName(std::move(name)) {}
    Scope(const Scope&) = delete;
    Scope& operator=(const Scope&) = delete;
    ~Scope() { End(); }

    // Starts a task; it runs at once up to its first wait.
    void Run(Task<> task);

    // Ends every task and handler. The scope can be used again afterwards.
    void End();

    // Ends when the scope does. Handlers check it before they are called.
    const Life& GetLife() const;
    std::string Name() const { return mName ? mName() : std::string("a task"); }

private:
    std::function<std::string()> mName;
    mutable Life mLife;
    std::vector<std::shared_ptr<TaskChain>> mTasks;
};

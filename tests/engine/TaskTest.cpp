/*
 * Runs coroutines in a Scope and moves them on by stepping a clock by hand, so that no test waits
 * for real time. The tasks and handlers append to one string, and its order shows what ran, when
 * it ran and when it was cleared away. Later tests use the same scopes as owners of event handlers
 * and of followers of observable values.
 */
#include <gtest/gtest.h>

#include "engine/device/Log.h"
#include "engine/observe/Observable.h"
#include "engine/time/Clock.h"
#include "engine/time/Scope.h"

// Steps a clock of its own and lets waiting tasks go on.
struct TaskTest : testing::Test {
    Clock clock;
    // A member, so it outlives the scopes that the tests declare; a task cleared away with its
    // scope still writes its "~" here.
    std::string said;

    void Step(double seconds = 0.1, int times = 1) {
        for (int i = 0; i < times; ++i) {
            // The clock moves first, so that waiting tasks see the new time, then both phases of
            // the frame run in their order.
            clock.Advance(seconds);
            clock.waiting.Run(Phase::Update);
            clock.waiting.Run(Phase::LateUpdate);
        }
    }
};

// Says that it is gone, so that a test sees when a task was cleared away.
struct Farewell {
    std::string& said;
    ~Farewell() { said += "~"; }
};

static Task<int> Add(int a, int b) {
    co_await NextFrame();
    co_return a + b;
}

// The parameters are copied into the coroutine, so it gets a pointer to write into the test's own
// string.
static Task<> Steps(std::string* said) {
    // Lives in the frame of the coroutine, so it speaks both when the body ends and when the task
    // is destroyed during a wait.
    Farewell farewell{*said};
    *said += "a";
    co_await NextFrame();
    *said += "b";
    co_await NextFrame(Phase::LateUpdate);
    *said += std::to_string(co_await Add(1, 2));
    co_await Delay(250);
    *said += "d";
}

TEST_F(TaskTest, RunsAtOnceAndFromWaitToWait) {
    Scope scope;
    scope.Run(Steps(&said));
    // A task runs up to its first wait within Run itself, before any frame.
    EXPECT_EQ(said, "a");
    Step();
    EXPECT_EQ(said, "ab");
    Step();
    Step();
    EXPECT_EQ(said, "ab3");
    clock.timeScale = 0;
    Step(1, 5);
    EXPECT_EQ(said, "ab3") << "game time stands still at time scale 0";
    clock.timeScale = 1;
    // Three frames of 0.1 seconds pass the delay of 250 milliseconds.
    Step(0.1, 3);
    EXPECT_EQ(said, "ab3d~");
}

TEST_F(TaskTest, EndsWithItsScope) {
    {
        Scope scope;
        scope.Run(Steps(&said));
        Step();
    }
    // The scope ended at the second wait, so "b" was said and the rest never is.
    EXPECT_EQ(said, "ab~");
    // Five more seconds would finish each wait of the task if one were still registered.
    Step(1, 5);
    EXPECT_EQ(said, "ab~");
}

static Task<> EndsItself(Scope* scope, std::string* said) {
    Farewell farewell{*said};
    co_await NextFrame();
    // The task is running here and can't be destroyed under its own feet. It goes on to the next
    // co_await and is cleared away there, hence "on~".
    scope->End();
    *said += "on";
    co_await NextFrame();
    *said += "never";
}

TEST_F(TaskTest, RunsOnToItsNextWaitWhenItEndsItsOwnScope) {
    Scope scope;
    scope.Run(EndsItself(&scope, &said));
    Step();
    EXPECT_EQ(said, "on~");
    Step();
    EXPECT_EQ(said, "on~");
}

static Task<> AsksItsOwnEnd(Scope* scope, std::string* said) {
    Farewell farewell{*said};
    co_await Until([scope] {
        // The condition ends the very task that waits for it and then reports true. The task must
        // not be resumed on that answer.
        scope->End();
        return true;
    });
    *said += "never";
}

TEST_F(TaskTest, SurvivesAConditionThatEndsIt) {
    Scope scope;
    scope.Run(AsksItsOwnEnd(&scope, &said));
    Step();
    EXPECT_EQ(said, "~");
}

static Task<> WaitFor(std::stop_token token, std::string* said) {
    try {
        co_await Delay(1000, token);
        *said += "over";
    } catch (const Cancelled&) {
        *said += "stopped";
        // Passed on so that the scope learns of the cancellation. It logs nothing for it, unlike
        // for other exceptions.
        throw;
    }
}

static Task<> Fails() {
    co_await NextFrame();
    throw std::runtime_error("broken");
}

TEST_F(TaskTest, StopsQuietlyByTokenAndLogsAnError) {
    LogCapture log;
    // The scope uses this text to say whose task failed: "the shop: broken".
    Scope scope([] { return std::string("the shop"); });
    std::stop_source source;
    scope.Run(WaitFor(source.get_token(), &said));
    source.request_stop();
    Step();
    EXPECT_EQ(said, "stopped");
    EXPECT_TRUE(log.Lines().empty());
    scope.Run(Fails());
    Step();
    EXPECT_TRUE(log.Has(LogLevel::Error, "the shop: broken"));
}

// The answer is taken by value, yet Set on the test's object reaches it: copies share one result.
static Task<> Hears(Answer<int> answer, std::string* said) {
    *said += std::to_string(co_await answer.Get());
}

TEST_F(TaskTest, WaitsForAnAnswer) {
    Scope scope;
    Answer<int> answer;
    scope.Run(Hears(answer, &said));
    Step(0.1, 3);
    EXPECT_EQ(said, "");
    answer.Set(5);
    Step();
    EXPECT_EQ(said, "5");
}

TEST_F(TaskTest, HandlersLeaveWithTheirOwnerEvenWhileCalled) {
    Event<void(int)> event;
    Scope first([] { return std::string("the shop"); }), second;
    event.Add(first, [&](int n) {
        // Adding a handler during the call may move the list of handlers, while the running one
        // still needs its captures for the next lines. The new handler says nothing, so "f1l"
        // doesn't tell whether this call reaches it.
        event.Add(first, [](int) {});
        said += "f" + std::to_string(n);
        // Its handler comes next in the running call and must be skipped, so no "s" is heard.
        second.End();
    });
    event.Add(second, [&](int) { said += "s"; });
    // The exception is logged under the name of the handler's owner, and the handler after it
    // still runs.
    event.Add(first, [&](int) { throw std::runtime_error("x"); });
    event.Add(first, [&](int) { said += "l"; });
    LogCapture log;
    event(1);
    EXPECT_EQ(said, "f1l");
    EXPECT_TRUE(log.Has(LogLevel::Error, "the shop: x"));
    first.End();
    event(2);
    EXPECT_EQ(said, "f1l");
    EXPECT_FALSE(event);

    Event<int()> question;
    // Without handlers the result is a default value, here 0; with several of them the last one's
    // answer counts.
    EXPECT_EQ(question(), 0);
    question.Add(first, [] { return 1; });
    question.Add(first, [] { return 2; });
    EXPECT_EQ(question(), 2);
}

TEST_F(TaskTest, ObservablesTellOfDifferentValuesOnly) {
    Scope scope;
    Observable<int> value = 3;
    // Following calls the handler at once with the current value, which gives the "3". Setting 3
    // again is silent and 4 is told.
    value.Follow(scope, [&](int n) { said += std::to_string(n); });
    value = 3;
    value = 4;
    EXPECT_EQ(said, "34");
    ObservableList<int> list;
    list.changed.Add(scope, [&](ListChange change, int index, int n) {
        // Each change becomes three digits: its kind, the index and the value. "108" is kind 1 at
        // index 0 with the new value 8, and "208" the removal, which tells the value that went.
        said += " " + std::to_string(int(change)) + std::to_string(index) + std::to_string(n);
    });
    list.push_back(7);
    list.Replace(0, 8);
    list.RemoveAt(0);
    list.clear();
    EXPECT_EQ(said, "34 007 108 208") << "clearing an empty list changes nothing";
}

// The road of a server call, with replies of every kind.
#include "game/net/ServerCall.h"

#include "game/core/ui/LoadingUIChecker.h"
#include "game/net/Session.h"
#include "game/records/calls/AccountCalls.h"
#include "game/userdata/client/UserDataManager.h"
#include "tests/support/FileServer.h"
#include "tests/support/NetFixture.h"

using namespace std::chrono_literals;
using Network::Call;

namespace {

using Network::Outcome;
using Network::Sent;
using ChangeNick = Call<ChangeNickReq, ChangeNickRes>;
constexpr const char* path = ChangeNickReq::path;

// Runs real calls against a local server and collects in `outcomes` which of their callbacks ran,
// in order.
class ServerCallTest : public NetFixture {
protected:
    ServerCallTest() {
        Start(server.Url(""));
        SignIn("s1");
        LoadingUIChecker::ActiveLoadingGlobalUIEvent.Add(scope, [this](bool shown) { isLoading = shown; });
    }

    void SignIn(const std::string& session) {
        auto user = std::make_shared<UserInfoClient>();
        user->session_id = session;
        UserDataManager::I().SetUserInfo(user);
    }
    // What the server says to a call from now on.
    void Answer(const std::string& api, std::string json) { server.Serve("/" + api, {.body = std::move(json)}); }

    // A call that notes what became of it.
    ChangeNick Ask(const std::string& nick = "밤톨") {
        // Handed back unsent, so that a test can still set a retry or a blur. The callbacks write
        // into the fixture.
        ChangeNick call;
        call.request.change_nick = nick;
        call.success = [this](auto& res) { outcomes.push_back("success " + res.change_nick); };
        call.refused = [this](auto& res) { outcomes.push_back(fmt::format("refused {}", int(res.result))); };
        call.broken = [this] { outcomes.push_back("broken"); };
        return call;
    }

    FileServer server;
    Scope scope;
    bool isLoading = false;
    std::vector<std::string> outcomes;
};

// The body decides before the status does: a readable result counts even with status 500. Without
// a result the status matters, so a 200 is a success and a 502 is broken. A member of the wrong
// type, or a null in a list of records, breaks the whole reply.
TEST_F(ServerCallTest, EveryReplyHasOneOutcome) {
    const struct {
        HttpServer::Reply reply;
        const char* outcome;
    } cases[] = {
        {{.body = R"({"result":0,"change_nick":"밤톨"})"}, "success 밤톨"},
        {{.body = R"({"change_nick":"밤톨"})"}, "success 밤톨"},
        {{.status = 500, .body = R"({"result":0,"change_nick":"밤톨"})"}, "success 밤톨"},
        {{.body = R"({"result":-105})"}, "refused -105"},
        {{.status = 500, .body = R"({"result":-1})"}, "refused -1"},
        {{.body = R"({"result":-98765})"}, "refused -98765"},
        {{.status = 502, .body = R"({"message":"bad gateway"})"}, "broken"},
        {{.status = 502, .body = "<html>bad gateway</html>"}, "broken"},
        {{.body = ""}, "broken"},
        {{.body = "null"}, "broken"},
        {{.body = "[]"}, "broken"},
        {{.body = R"({"result":0,"change_nick":"밤)"}, "broken"},
        {{.body = R"({"result":null})"}, "broken"},
        {{.body = R"({"result":0,"change_nick":7})"}, "broken"},
        {{.body = R"({"result":0,"resourceInfos":[null]})"}, "broken"},
        {{.body = R"({"result":0,"change_nick":"밤톨"})", .cutBodyAt = 9}, "broken"},
        {{.hangUp = true}, "broken"},
    };
    for (auto& [reply, outcome] : cases) {
        server.Serve(std::string("/") + path, reply);
        outcomes.clear();
        // The cover is up before the call, to show who takes it down: a refused or broken call
        // does, while a success leaves it to whoever put it up.
        LoadingUIChecker::ActiveLoadingGlobalUIEvent(true);
        Ask().Send();
        Settle();
        EXPECT_EQ(outcomes, std::vector<std::string>{outcome}) << reply.status << " " << reply.body;
        EXPECT_EQ(isLoading, std::string_view(outcome).starts_with("success")) << outcome;
    }

    // Nobody listens there.
    NetworkMgr::Instance().SetServerURL("http://127.0.0.1:1");
    outcomes.clear();
    Ask().Send();
    Settle();
    EXPECT_EQ(outcomes, std::vector<std::string>{"broken"});
}

// Only the first call reaches the server and runs out of time; the two queued behind it fail
// unsent, hence the count of 1. The names differ because equal calls would be dropped as repeats.
TEST_F(ServerCallTest, ALateReplyIsNoneAndTheTapsBehindItDoNotWaitAgain) {
    NetworkMgr::isScripted = false;  // players don't wait for ever
    server.Serve(std::string("/") + path, {.body = R"({"result":0})", .delay = 1min});
    for (auto* nick : {"a", "b", "c"}) Ask(nick).Send();
    Settle();
    EXPECT_THAT(outcomes, testing::ElementsAre("broken", "broken", "broken"));
    EXPECT_EQ(server.Count(std::string("/") + path), 1);
}

TEST_F(ServerCallTest, TheRequestSaysWhoAsks) {
    std::string body, type;
    server.On(std::string("/") + path, [&](auto& request) {
        body = request.body;
        type = request.headers.at("content-type");
        return HttpServer::Reply{.body = "{}"};
    });
    Ask().Send();
    Settle();
    EXPECT_EQ(body, R"({"session_id":"s1","change_nick":"밤톨"})");
    EXPECT_EQ(type, "application/json; charset=UTF-8");
}

// The server is busy twice and answers the third time. The 600 ms run between a busy reply and the
// next sending, and the cover stays up meanwhile.
TEST_F(ServerCallTest, TheSameIsSentAgainWhenTheServerAsksForIt) {
    std::vector<std::string> bodies;
    server.On(std::string("/") + path, [&](auto& request) {
        bodies.push_back(request.body);
        return HttpServer::Reply{.body = bodies.size() < 3 ? R"({"result":12})" : R"({"result":0,"change_nick":"x"})"};
    });
    auto call = Ask();
    call.retry = 600ms;
    call.Send();
    Settle();
    EXPECT_TRUE(isLoading);

    // The wait is game time: a paused game sends nothing.
    mEngine->world.clock.timeScale = 0;
    Steps(60);
    Settle();
    EXPECT_EQ(bodies.size(), 1);
    mEngine->world.clock.timeScale = 1;
    // Twenty steps fall short of the 600 ms, and the ten after them go past it.
    Steps(20);
    Settle();
    EXPECT_EQ(bodies.size(), 1);
    Steps(10);
    Settle();
    EXPECT_EQ(bodies.size(), 2);
    Steps(40);
    Settle();
    EXPECT_EQ(bodies.size(), 3);
    EXPECT_EQ(bodies[2], bodies[0]);
    EXPECT_EQ(outcomes, std::vector<std::string>{"success x"});
    // This cover came from the call's own waiting, so it goes even though the call succeeded.
    EXPECT_FALSE(isLoading);

    // Without a delay of its own a call takes this for an error.
    Answer(path, R"({"result":12})");
    Ask().Send();
    Settle();
    EXPECT_EQ(outcomes.back(), "refused 12");
}

// The blur is up as soon as Send returns, stays through the retries and goes with the final
// refusal.
TEST_F(ServerCallTest, ACallMayBlurTheScreenUntilItEnds) {
    bool isBlurred = false;
    LoadingUIChecker::ActiveLoadingBlurUIEvent.Add(scope, [&](bool shown) { isBlurred = shown; });
    auto call = Ask();
    call.blurs = true;
    call.retry = 100ms;
    Answer(path, R"({"result":12})");
    call.Send();
    EXPECT_TRUE(isBlurred);
    Settle();
    EXPECT_TRUE(isBlurred);
    EXPECT_FALSE(isLoading) << "one cover is enough";
    Answer(path, R"({"result":-4})");
    Steps(10);
    Settle();
    EXPECT_FALSE(isBlurred);
}

// Both calls reach the server, but only the second may report: the reply to the first belongs to a
// session that has been renewed.
TEST_F(ServerCallTest, ACallBelongsToTheSessionThatSentIt) {
    server.Serve(std::string("/") + path, {.body = R"({"result":0,"change_nick":"x"})", .delay = 50ms});
    Ask().Send();
    Session::I().Renew();
    SignIn("s2");
    // The one under way no longer counts as a repeat.
    Ask().Send();
    Settle();
    EXPECT_EQ(server.Count(std::string("/") + path), 2);
    EXPECT_EQ(outcomes, std::vector<std::string>{"success x"});

    Answer(path, R"({"result":12})");
    auto call = Ask();
    call.retry = 100ms;
    call.Send();
    Settle();
    EXPECT_TRUE(isLoading);
    // Renewing takes the cover down at once and cancels the waiting retry. The count stays at 3:
    // two calls from above and the one sending of this one.
    Session::I().Renew();
    EXPECT_FALSE(isLoading);
    Steps(30);
    Settle();
    EXPECT_EQ(server.Count(std::string("/") + path), 3);
}

// A tap is a repeat only if it equals the one right before it. Of a, a, b, b, c, a the second a
// and the second b are dropped, while the last a counts because c came between. With the first a
// sent twice to a busy server, "aabca" is heard.
TEST_F(ServerCallTest, OnlyAnEqualTapIsARepeatAndTheOthersFollowInTheirOrder) {
    std::string heard;
    bool isBusy = true;
    server.On(std::string("/") + path, [&](auto& request) {
        heard += FromJson<ChangeNickReq>(request.body).change_nick;
        return HttpServer::Reply{.body = std::exchange(isBusy, false) ? R"({"result":12})" : "{}"};
    });
    auto tap = [this](const char* nick) {
        auto call = Ask(nick);
        call.retry = 100ms;
        return call.Send();
    };
    auto first = tap("a"), doubleTap = tap("a");
    for (auto* nick : {"b", "b", "c", "a"}) tap(nick);
    EXPECT_EQ(doubleTap.GetOutcome(), Outcome::Dropped);
    // A queued call goes out only after the one before it has ended, so steps and replies have to
    // take turns.
    for (int i = 0; i < 20; ++i) Steps(1), Settle();
    EXPECT_EQ(heard, "aabca") << "the server was busy at first";
    EXPECT_TRUE(first);

    // A call to another path doesn't wait, and after it the same is no double tap, unless the game made it by itself.
    Answer(ChangeIntroduceReq::path, "{}");
    // A player's call to the other path separates the two taps, so both are sent: "aa". One made
    // in the background doesn't, and the second tap is dropped: "a".
    for (bool background : {false, true}) {
        heard.clear();
        tap("a");
        auto other = Call<ChangeIntroduceReq, ChangeIntroduceRes>({}, {.background = background}).Send();
        tap("a");
        for (int i = 0; i < 5; ++i) Steps(1), Settle();
        EXPECT_EQ(heard, background ? "a" : "aa");
        EXPECT_TRUE(other);
    }
}

// A connection that is cut doesn't fail the queue behind it, unlike a reply that runs out of time.
TEST_F(ServerCallTest, ATapAfterAnUnansweredOneIsStillCarriedOut) {
    server.On(std::string("/") + path, [&](auto& request) {
        return HttpServer::Reply{.body = "{}", .hangUp = FromJson<ChangeNickReq>(request.body).change_nick == "a"};
    });
    auto lost = Ask("a").Send(), next = Ask("b").Send();
    for (int i = 0; i < 5; ++i) Steps(1), Settle();
    EXPECT_EQ(lost.GetOutcome(), Outcome::NoReply);
    EXPECT_TRUE(next);
}

// Three calls end by their replies. Of the next two, which are equal, the first gets the last
// reply, "<html>", again and the second is dropped. The sixth is dropped when the session is
// renewed.
TEST_F(ServerCallTest, EveryCallEndsForItsAsker) {
    Scope screen;
    std::vector<Outcome> ends;
    auto wait = [&](Sent<ChangeNickRes> sent) {
        // The coroutine takes what it needs as parameters, which are copied into its frame.
        // Captures would die with the lambda at the end of `wait`, while the coroutine is still
        // waiting.
        auto task = [](Sent<ChangeNickRes> sent, std::vector<Outcome>* ends) -> Task<> {
            ends->push_back((co_await sent).GetOutcome());
        };
        screen.Run(task(sent, &ends));
        sent.Then([&] { outcomes.push_back("then"); }).Else([&] { outcomes.push_back("else"); });
    };
    for (auto reply : {"{}", R"({"result":-105})", "<html>"}) {
        Answer(path, reply);
        wait(ChangeNick().Send());
        Settle();
    }
    wait(ChangeNick().Send());
    wait(ChangeNick().Send());
    Steps(1);
    Settle();
    wait(ChangeNick().Send());
    Session::I().Renew();
    Settle();
    using enum Network::Outcome;
    EXPECT_THAT(ends, testing::UnorderedElementsAre(Success, Refused, NoReply, Dropped, NoReply, Dropped));
    // Five entries for six calls: one of them ends without running either branch.
    EXPECT_THAT(outcomes, testing::ElementsAre("then", "else", "else", "else", "else"));
}

TEST_F(ServerCallTest, TheGamesOwnCallGoesOnTryingAndLeavesTheCoverAlone) {
    LoadingUIChecker::ActiveLoadingGlobalUIEvent(true);
    Answer(path, R"({"result":-105})");
    ChangeNick call;
    call.background = true;
    call.retryRefused = call.retryUnanswered = 100ms;
    auto sent = call.Send();
    // Each turn takes the reply set before it, finds the call still open and sets the next one. So
    // the call is refused twice and gets one unreadable reply before "{}" ends it.
    for (auto reply : {R"({"result":-105})", "<html>", "{}"}) {
        Settle();
        EXPECT_FALSE(sent.IsOver());
        Answer(path, reply);
        Steps(3);
    }
    Settle();
    Settle();
    EXPECT_TRUE(sent);
    // A refusal would have taken this cover down for an ordinary call, but a background one
    // doesn't touch it.
    EXPECT_TRUE(isLoading);
}

// The call's own success still runs after the screen is gone, while a Callback tied to the
// screen's Scope then does nothing.
TEST_F(ServerCallTest, ScreensDropOutWhileTheReplyIsStillTaken) {
    Answer(path, R"({"result":0,"change_nick":"x"})");
    int calls = 0;
    auto screen = std::make_unique<Scope>();
    Callback<> onScreen(*screen, [&] { ++calls; });
    auto call = Ask();
    // Copies onScreen into the call, which outlives the screen.
    call.success = [=, this](auto& res) {
        outcomes.push_back(res.change_nick);
        onScreen();
    };
    call.Send();
    screen.reset();
    Settle();
    EXPECT_EQ(outcomes, std::vector<std::string>{"x"});
    EXPECT_EQ(calls, 0);
}

}  // namespace

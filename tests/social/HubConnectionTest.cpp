/*
 * Runs a HubConnection against a ScriptedHub on the local machine, through redirects, retries,
 * broken negotiations and damaged messages. Two ways of waiting alternate: Play steps the engine
 * through game time, and PollUntil only polls its http until something has arrived. What the
 * client did is read from its state, its callbacks and the hub's log of requests. Hub and
 * connection are made afresh for each test.
 */
#include "engine/net/HubConnection.h"

#include "engine/time/Clock.h"
#include "tests/social/ScriptedHub.h"
#include "tests/support/AppFixture.h"

using namespace testing;

namespace {

// Members go in reverse order: the connection ends before the hub it talks to, and both before
// AppFixture's destructor resets the engine whose http the connection uses.
class HubConnectionTest : public AppFixture {
protected:
    // Plays as a stepped run does: no time passes while a reply is awaited.
    void Play(double seconds) { mEngine->RunStepped(seconds); }
    // Has no time limit, so the condition must be one that the hub's next bytes or requests will
    // surely fulfil.
    void PollUntil(const std::function<bool()>& condition) {
        while (!condition()) mEngine->http->Poll(std::chrono::milliseconds(5));
    }
    // The hub logs a "?" after each path, so this counts first and redirected negotiations alike.
    int64_t Negotiations() {
        return std::ranges::count_if(hub.Requests(), [](auto& line) { return line.find("negotiate?") != line.npos; });
    }

    ScriptedHub hub;
    // Open() makes the engine here, before any test body runs, because the connection needs its
    // http. No scene is loaded.
    HubConnection connection{*Open().http,
                             {.address = [this] { return hub.Address() + "/chat?ticket=secret"; },
                              .mayUse = [](auto& address) { return address.find("unsafe") == address.npos; }}};
};

TEST_F(HubConnectionTest, FollowsARedirectWithItsTokenAndWaitsOnlyForWhatIsOwed) {
    // Nothing is scripted for /other/negotiate, so the hub answers there with version0, whose id
    // "a+b" has to come back escaped as a%2Bb.
    hub.Negotiates("/chat/negotiate", R"({"url":")" + hub.Address() + R"(/other/?k=1","accessToken":"T"})");
    connection.Start();
    Play(0.01);
    ASSERT_TRUE(connection.IsConnected());
    // The redirect's own query replaces the first one: k=1 is kept and the ticket is not carried
    // along. The first line ends in a blank because no token is known yet.
    EXPECT_THAT(hub.Requests(), IsSupersetOf({"POST /chat/negotiate?ticket=secret&negotiateVersion=1 ",
                                              "POST /other/negotiate?k=1&negotiateVersion=1 Bearer T",
                                              "GET /other/?k=1&id=a%2Bb Bearer T"}));
    // The hub holds an idle poll for up to 20 seconds. Were it counted as pending, a stepped run
    // would stand still for it.
    EXPECT_EQ(mEngine->http->Pending(), 0);

    std::string completed;
    // An error would leave "!" in place of the letter, so "abc" proves both success and order.
    for (char name : {'a', 'b', 'c'})
        connection.Invoke("Call", {}, [&, name](auto& error) { completed += error ? '!' : name; });
    Play(0.01);
    EXPECT_EQ(completed, "abc");

    connection.Close();
    PollUntil([&] { return Matches(Contains("DELETE /other/?k=1&id=a%2Bb Bearer T"))(hub.Requests()); });
}

TEST_F(HubConnectionTest, TriesAgainAfter0And2And10And30SecondsAndThenGivesUp) {
    hub.Negotiates("/chat/negotiate", R"({"error":"no"})");
    connection.Start();
    // The waits add up: attempts at 0, 0, 2, 2+10=12 and 12+30=42 seconds. Each pair looks shortly
    // before or after one of these, and 200 shows that no sixth follows.
    for (auto [second, attempts] :
         {std::pair(1.9, 2), {2.2, 3}, {11.9, 3}, {12.2, 4}, {41.9, 4}, {42.2, 5}, {200, 5}}) {
        // The table holds points on the clock, while Play wants a duration.
        Play(second - Clock::I().RealNow());
        EXPECT_EQ(Negotiations(), attempts) << second;
    }
}

TEST_F(HubConnectionTest, NoBrokenNegotiationConnects) {
    // Left open on purpose: the cases below add the path and the closing quote and brace.
    std::string redirect = R"({"url":")" + hub.Address();
    // The redirect to /chat leads back to the same answer, so following it without a limit would
    // never end. The one to /unsafe is turned down by mayUse, and the last answer offers no long
    // polling.
    for (std::string answer :
         {std::string("<html>"), std::string("{}"), redirect + R"(/chat"})", redirect + R"(/unsafe"})",
          std::string(R"({"url":"file:///etc/passwd"})"),
          std::string(R"({"connectionId":"a","availableTransports":[{"transport":"WebSockets"}]})")}) {
        hub.Negotiates("/chat/negotiate", answer);
        connection.Start();
        Play(1);
        EXPECT_FALSE(connection.IsConnected()) << answer;
    }
    // Neither a poll nor a request to a refused address may have gone out.
    EXPECT_THAT(hub.Requests(), Each(StartsWith("POST /chat/negotiate")));
}

TEST_F(HubConnectionTest, SkipsWhatItDoesNotKnowAndHangsUpOnGarbage) {
    std::vector<std::string> got;
    connection.On("Say", [&](auto& arguments) { got.push_back(arguments.at(0).template As<std::string>()); });
    connection.Start();
    Play(0.01);
    // \x1E ends a message. Before "a" come messages without a handler or a waiting call, and a
    // "Say" whose 5 is no string and must add nothing to got. The last message is cut off in the
    // middle.
    hub.Push(
        "{\"type\":6}\x1E{\"type\":99}\x1E{\"type\":3,\"invocationId\":\"x\"}\x1E{\"type\":1,\"target\":\"Who\"}\x1E"
        "{\"type\":1,\"target\":\"Say\",\"arguments\":[5]}\x1E{\"type\":1,\"target\":\"Say\",\"arguments\":[\"a\"]}\x1E"
        "{\"type\":1,\"target\":\"Say\",");
    PollUntil([&] { return got.size() == 1; });
    // The rest of the cut message: the client has to keep the first half from one poll to the
    // next.
    hub.Push("\"arguments\":[\"b\"]}\x1E");
    PollUntil([&] { return got.size() == 2; });
    EXPECT_THAT(got, ElementsAre("a", "b"));

    // The second one is 2 << 20 = 2097152 blanks without an end mark, so the client must hang up
    // on a message that grows too long instead of gathering it forever.
    for (std::string garbage : {std::string("{]\x1E"), std::string(2 << 20, ' ')}) {
        Play(11);
        ASSERT_TRUE(connection.IsConnected());
        hub.Push(garbage);
        PollUntil([&] { return !connection.IsConnected(); });
    }
    Play(1);
    ASSERT_TRUE(connection.IsConnected());
    hub.Push("{\"type\":7,\"error\":\"go away\"}\x1E");
    PollUntil([&] { return !connection.IsConnected(); });
    Play(60);
    // One negotiation for Start and one after each piece of garbage make 3. The hub's own goodbye
    // adds none, even after 60 seconds.
    EXPECT_EQ(Negotiations(), 3);
}

}  // namespace

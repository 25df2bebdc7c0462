/*
 * Tests the chat hub over HTTP, with each ChatPeer acting as one player's client and the server
 * running in the test. A peer negotiates a connection with its ticket, joins, posts calls and
 * collects lines by polling. Say and Call return an empty string when the hub accepted the call
 * and a reason otherwise, which is how the tests tell the two apart. Pass moves the server's clock
 * and server.With changes its data directly, so bans, limits and silence are tested without
 * waiting.
 */
#include "engine/device/Log.h"
#include "game/userdata/queries/ChatAlarm.h"
#include "server/Tables.h"
#include "server/chat/HubEndpoint.h"
#include "server/social/Clans.h"
#include "tests/social/ChatPeer.h"

using namespace testing;

namespace {

class ChatHubTest : public Test {
protected:
    ChatHubTest() { LoadTables("build/content"); }
    ~ChatHubTest() override { TableMgr::Clear(); }

    // Moves only the server's clock and adds up over a test, while real time goes on as well.
    void Pass(int seconds) {
        server.With([=](Realm& realm) { realm.operation.clockAhead += seconds; });
    }
    // Sends a poll and returns once the hub holds it.
    void BeginPoll(ChatPeer& peer, std::optional<HttpResult>& result) {
        // Read before sending, or the request could be counted already and the loop would never
        // end. The caller's result must outlive the poll, because the reply is written into it.
        int before = server.Count("chat");
        peer.http.Send({.url = peer.Url()}, [&](HttpResult got) { result = got; });
        while (server.Count("chat") == before) peer.http.Poll(std::chrono::milliseconds(1));
    }
    static HttpResult EndPoll(ChatPeer& peer, std::optional<HttpResult>& result) {
        while (!result) peer.http.Poll(std::chrono::milliseconds(1));
        // Empties the result, so the same variable can be used for the next poll.
        return *std::exchange(result, std::nullopt);
    }

    // Declared before the server, so it is built first, destroyed last, and there for the server's
    // whole life.
    LogCapture log;
    GameServer server;
};

TEST_F(ChatHubTest, ALineCarriesWhatTheServerKnowsAndReachesItsChannelOnly) {
    ChatPeer mina(server, "mina"), jun(server, "jun"), ann(server, "ann");
    server.WithAccount("mina", [](Account& account) { account.user->userStageInfo.clear_stage_id = 3; });
    // Jun has cleared stage 9 and Mina stage 3, which puts Mina in second place. The rank on her
    // line comes from the server, as do her id and name.
    server.WithAccount("jun", [](Account& account) { account.user->userStageInfo.clear_stage_id = 9; });
    mina.Join(), jun.Join(), ann.Join(eLocale::English);
    EXPECT_EQ(mina.Say("to all"), "");
    EXPECT_EQ(mina.Say("in Korean", eChatType::locale), "");

    EXPECT_THAT(mina.Heard(), ElementsAre("to all", "in Korean"));
    EXPECT_THAT(jun.Heard(), ElementsAre("to all", "in Korean"));
    ASSERT_THAT(ann.Heard(), ElementsAre("to all"));
    EXPECT_EQ(ann.heard[0].client_info->uid, mina.uid);
    EXPECT_EQ(ann.heard[0].client_info->nick, "mina");
    EXPECT_EQ(ann.heard[0].rank, 2);
}

TEST_F(ChatHubTest, ATicketLastsAsLongAsItsSignInAndTheBacklogOutlivesARestart) {
    ChatPeer mina(server, "mina");
    mina.Join();
    for (int line = 1; line <= 52; ++line) {
        // More lines than the 20 that may come at once, so each is given a second of its own.
        Pass(1);
        ASSERT_EQ(mina.Say(std::to_string(line)), "");
    }
    server.Stop();
    server.Start();
    EXPECT_EQ(mina.Ask("GET", mina.Url()).status, 404);
    ASSERT_EQ(mina.Join().past.size(), 50u);
    EXPECT_EQ(mina.past.front().msg, "3");
    EXPECT_EQ(mina.past.back().msg, "52");

    // The same account signs in a second time, which makes the first ticket worthless for new
    // connections but leaves the open one alone.
    ChatPeer later(server, "mina");
    EXPECT_EQ(mina.Say("still connected"), "");
    EXPECT_FALSE(mina.Negotiate());
    later.token = mina.token;
    EXPECT_EQ(later.Post(""), 404) << "a token is good only with its own ticket";

    server.ExpireSessions();
    server.WithAccount("mina", [&](Account& account) { later.ticket = ChatTicketOf(account); });
    EXPECT_FALSE(later.Negotiate()) << "the ticket of an empty session can be computed by anybody";
}

TEST_F(ChatHubTest, ClanLinesFollowTheMembership) {
    ChatPeer master(server, "master"), member(server, "member"), stranger(server, "stranger");
    int64_t clan = 0;
    server.With([&](Realm& realm) {
        Caller caller(realm, *realm.FindAccount("master"));
        clan = Clans::Found(caller, {}).Uid();
        Clans::Admit(realm, realm.Kept<Clan>().Get(clan), member.uid);
    });
    // Joining the hub isn't enough: the clan's channel is entered by a call of its own, and its
    // reply shows whether the server knows the player as a member.
    auto join = [&](ChatPeer& peer) { return peer.Join().Call("OnConnectedClanAsync", fmt::format("[{}]", clan)); };
    EXPECT_EQ(join(master), "");
    EXPECT_EQ(join(member), "");
    EXPECT_NE(join(stranger), "");
    EXPECT_NE(stranger.Say("let me in", eChatType::clan), "");
    EXPECT_EQ(member.Say("hello", eChatType::clan), "");
    EXPECT_NE(member.Call("RemovePastMessageAsync", "[]"), "");

    // The member is dismissed while still connected. From the next line on it may neither hear nor
    // speak, without having to reconnect.
    server.With([&](Realm& realm) { Clans::Dismiss(realm, realm.Kept<Clan>().Get(clan), member.uid); });
    EXPECT_EQ(master.Say("gone at last", eChatType::clan), "");
    EXPECT_NE(member.Say("I heard that", eChatType::clan), "");
    EXPECT_THAT(member.Heard(), ElementsAre("hello"));
    EXPECT_THAT(stranger.Heard(), IsEmpty());

    join(master);
    // The member's "hello" and the master's own line. The refused ones left nothing behind.
    EXPECT_EQ(master.past.size(), 2u);
    EXPECT_EQ(master.Call("RemovePastMessageAsync", "[]"), "");
    join(master);
    EXPECT_THAT(master.past, IsEmpty());
}

TEST_F(ChatHubTest, RefusesBadCallsAndKeepsTheConnection) {
    ChatPeer mina(server, "mina");
    mina.Join();
    std::string fifty;
    // Each of these characters takes three bytes in UTF-8, so 50 of them are 150 bytes. That 50
    // pass and 51 don't shows that the limit counts characters.
    for (int i = 0; i < 50; ++i) fifty += "가";
    for (std::string arguments :
         {R"([10,"notice",0])", R"([-1,"x",0])", R"([0,"",0])", R"([0,"a\nb",0])", R"([0,"a\u202eb",0])",
          R"([0,"이 병신아",0])", R"([0,null,0])", R"([0,{"a":1},0])", R"([1e99,"x",0])", R"([0,"x"])", "null"}) {
        // An empty reply would mean the call was accepted, and "closed" that it cost the
        // connection. Neither may happen.
        EXPECT_THAT(mina.Call("SendMessageToGroupAsync", arguments), Not(AnyOf("", "closed"))) << arguments;
    }
    EXPECT_NE(mina.Say(fifty + "가"), "");
    EXPECT_NE(mina.Call("OnConnectedAsync", R"([{"locale":99}])"), "");
    EXPECT_EQ(mina.Say(fifty), "");

    server.With([&](Realm& realm) { realm.Owned<ChatBan>().Get(mina.uid).expireDate = realm.Now() + 30; });
    EXPECT_NE(mina.Say("banned"), "");
    // The clock reaches the second in which the ban ends, and that second is already free.
    Pass(30);
    EXPECT_EQ(mina.Say("back"), "");
    // This ban is on the account, not on the chat alone, and must also hold for a connection that
    // is already open.
    server.Ban("mina", "", std::chrono::hours(1));
    EXPECT_NE(mina.Say("locked out"), "");
    EXPECT_THAT(mina.Heard(), ElementsAre(fifty, "back"));
}

TEST_F(ChatHubTest, AnAlarmMustBeOneOfTheGamesOwnAboutItsSender) {
    ChatPeer mina(server, "mina");
    mina.Join();
    // The alarm claims the name "GM" but carries the right id. It is accepted, and the line others
    // see says "mina", because the server puts in the name it knows.
    auto butler = [&] { return *ChatAlarm::Make(eAlarmType::get_ruzaz, 11, {mina.uid, "GM", eLocale::English}); };
    std::function<void(ChatAlarmInfo&)> forgeries[] = {
        [](auto& alarm) { alarm.msg += " Visit my site!"; },
        [](auto& alarm) { alarm.arguments[0]->desc = "USERUID:1"; },
        [](auto& alarm) { alarm.arguments[1]->desc = std::string(1024, 'x'); },
        [](auto& alarm) { alarm.arguments[2]->desc = "REWARD:4:1"; },
        [](auto& alarm) { alarm.arguments[3]->desc = "<size=900>"; },
        [](auto& alarm) { alarm.arguments[4]->desc = "any words"; },
        [](auto& alarm) { alarm.arguments.clear(); },
    };
    // Each forgery changes one thing in a fresh, valid alarm, so a refusal can be put down to that
    // change.
    for (auto& forge : forgeries) {
        auto alarm = butler();
        forge(alarm);
        EXPECT_NE(mina.Say(ToJson(alarm), eChatType::alarm), "") << ToJson(alarm);
    }
    EXPECT_NE(mina.Say(R"({"arguments":[null,null,null]})", eChatType::alarm), "");

    EXPECT_EQ(mina.Say(ToJson(butler()), eChatType::alarm), "");
    // An alarm in another language is just as valid, as long as it is what the game would write
    // itself.
    auto promotion = ChatAlarm::Make(eAlarmType::max_promotion, 10, {mina.uid, "mina", eLocale::ChineseTraditional});
    EXPECT_EQ(mina.Say(ToJson(*promotion), eChatType::alarm), "");
    ASSERT_EQ(mina.heard.size(), 2u);
    EXPECT_THAT(ChatAlarm::TextOf(mina.heard[0].msg, true),
                StartsWith(fmt::format(R"(<link="USERUID:{}"><color=#00BEFA>[mina]</color></link> welcomed the butler )"
                                       R"(<link="REWARD:4:11"><color=#FF2F2F>[)",
                                       mina.uid)));
}

TEST_F(ChatHubTest, TwentyLinesAtOnceThenOneASecondAlsoOnANewConnection) {
    ChatPeer mina(server, "mina");
    auto now = [&] {
        int64_t seconds = 0;
        server.With([&](Realm& realm) { seconds = realm.Now(); });
        return seconds;
    };
    auto flood = [&] {
        std::string body;
        for (int i = 0; i < 40; ++i) body += ChatPeer::Invocation("SendMessageToGroupAsync", R"([0,"x",0])");
        // All 40 calls go in a single request, so hardly any time passes that would allow more
        // than the first 20. Joining again gives a new connection, while the lines heard add up
        // over both rounds.
        mina.Join().Post(body);
        return std::ssize(mina.Heard());
    };
    int64_t start = now();
    EXPECT_GE(flood(), 20);
    Pass(3);
    auto heard = flood();
    EXPECT_GE(heard, 23);
    // Real time also passes during the test, so the upper bound is 20 plus the seconds measured on
    // the server. A fresh allowance for the new connection would bring the total to 40.
    EXPECT_LE(heard, 20 + now() - start);
}

TEST_F(ChatHubTest, BrokenBytesEndOnlyTheirOwnConnection) {
    ChatPeer mina(server, "mina"), vandal(server, "vandal");
    mina.Join();
    // The byte 0x1E ends a message. The bodies are no JSON, an empty message, a list instead of an
    // object, broken UTF-8, deep nesting, a long message without an end, and a great many empty
    // ones.
    for (std::string body : {std::string("nonsense\x1E"), std::string("\x1E"), std::string("[]\x1E"),
                             std::string("{\"type\":1,\"target\":\"\xFF\"}\x1E"), std::string(5000, '[') + "\x1E",
                             std::string(9000, ' '), std::string(300'000, '\x1E')}) {
        vandal.Join().Post(body);
        // Type 7 is the hub protocol's closing message. It is delivered first with its reason, and
        // the next poll then gets 204.
        EXPECT_THAT(vandal.Ask("GET", vandal.Url()).body, StartsWith(R"({"type":7,"error":)")) << body.substr(0, 20);
        EXPECT_EQ(vandal.Ask("GET", vandal.Url()).status, 204);
    }
    vandal.Negotiate();
    // Only the handshake is wrong here, so the refusal comes as the handshake's own reply, which
    // has no type.
    vandal.Post("{\"protocol\":\"messagepack\",\"version\":1}\x1E");
    EXPECT_THAT(vandal.Ask("GET", vandal.Url()).body, StartsWith(R"({"error":)"));

    // A ping, and a call without an id that is spread over two requests.
    mina.Post("{\"type\":6}\x1E{\"type\":1,\"target\":\"SendMessageToGroupAsync\",");
    mina.Post("\"arguments\":[0,\"in halves\",0]}\x1E");
    // Type 3 would be the reply to a call, and a call without an id gets none.
    EXPECT_THAT(mina.Ask("GET", mina.Url()).body, AllOf(HasSubstr("in halves"), Not(HasSubstr(R"("type":3)"))));
}

TEST_F(ChatHubTest, AWaitingPollEndsWithALineANewerPollOrTheConnection) {
    ChatPeer mina(server, "mina"), jun(server, "jun");
    mina.Join(), jun.Join();
    std::optional<HttpResult> first, second;
    BeginPoll(mina, first);
    BeginPoll(mina, second);
    // A connection has one waiting poll at a time, so the second one sends the first away empty.
    EXPECT_EQ(EndPoll(mina, first).status, 204);
    jun.Say("wake up");
    EXPECT_THAT(EndPoll(mina, second).body, HasSubstr("wake up"));

    BeginPoll(mina, first);
    // Mina's poll is still waiting, so she doesn't count as silent however long it takes, while
    // Jun has no poll open and loses his connection.
    Pass(HubEndpoint::silentSeconds + 1);
    ChatPeer(server, "ann").Join();
    EXPECT_EQ(jun.Post(""), 404) << "jun has stopped polling";
    EXPECT_TRUE(mina.Ask("DELETE", mina.Url()).Ok());
    EXPECT_EQ(EndPoll(mina, first).status, 204);
}

TEST_F(ChatHubTest, ConnectionsAndQueuesAreBounded) {
    ChatPeer deaf(server, "deaf");
    std::string completionsOf8KB;
    // The reply to a call repeats its id, so ids of 8000 characters make large replies. Thirty of
    // them are about 240 KB per request, and three requests about 720 KB that nobody collects.
    for (int i = 0; i < 30; ++i) completionsOf8KB += ChatPeer::Invocation("x", "[]", std::string(8000, '1').c_str());
    deaf.Join();
    for (int i = 0; i < 3; ++i) deaf.Post(completionsOf8KB);
    EXPECT_EQ(deaf.Ask("GET", deaf.Url()).status, 204);

    Pass(1);
    std::string oldest = deaf.Join().Url();
    // With the one just joined these would make five. A player's new connection is let in at the
    // cost of the oldest, which leaves four.
    for (int i = 0; i < 4; ++i) EXPECT_TRUE(deaf.Negotiate());
    EXPECT_EQ(deaf.Ask("GET", oldest).status, 404);

    // The four that the first player still has. Fifteen players with four attempts each can raise
    // this to 64 at most, so the check can't hold for a larger maxConnections.
    size_t admitted = 4;
    for (int player = 0; player < 15; ++player) {
        ChatPeer peer(server, fmt::format("player{}", player));
        for (int i = 0; i < 4; ++i) admitted += peer.Negotiate();
    }
    EXPECT_EQ(admitted, HubEndpoint::maxConnections);
}

}  // namespace

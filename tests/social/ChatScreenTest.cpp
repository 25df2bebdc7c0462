/*
 * Drives the chat window through its named elements while other players speak through ChatPeer or
 * a ScriptedHub pushes raw frames. Results are read in three places: the text on screen, the
 * unblocked lines in the client's channels, and the server's count of calls. Game time and network
 * time run apart here, so a test first polls until a line has arrived or the connection has
 * dropped, and then steps frames. Tests with a ScriptedHub set the hub's URL before OpenChat,
 * since the client connects by it.
 */
#include "engine/ui/Hand.h"
#include "engine/ui/InputField.h"
#include "engine/ui/ListView.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UIBase.h"
#include "game/net/ClanCalls.h"
#include "game/net/MessageCalls.h"
#include "game/net/NetworkMgr.h"
#include "game/ui/social/chat/SignalR.h"
#include "game/ui/widgets/ContentsManager.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/ChatAlarm.h"
#include "server/chat/Backlog.h"
#include "server/social/Clans.h"
#include "server/social/Neighbours.h"
#include "tests/social/ChatPeer.h"
#include "tests/social/ScriptedHub.h"
#include "tests/support/GrowthScreenFixture.h"

using namespace testing;

namespace {

// Field and List look their element up anew on each call and dereference it at once, so the chat
// has to be open and the element visible. In the clan tab of a player without a clan there is no
// input field, and Say can't be used there.
class ChatScreenTest : public GrowthScreenFixture {
protected:
    // Puts the lobby's chat line on the display, and opens the chat by it.
    Object& OpenChat() {
        Show(
            R"(<Object with="RectTransform" anchor="stretch"><Object template="01_Contents/UI/MainUI/RES/Bundle/Prefab/LobbyChat"/></Object>)");
        Settle();
        Press("btn_chat");
        // The result is dereferenced without a wait, so the popup must be open when the press
        // returns.
        return AppManager::I().GetOpenUI("01_Contents/UI/Chat/RES/Bundle/ChatPopup")->Host();
    }
    // Replaces the whole text, so whatever a refusal left in the field doesn't get into the next
    // message.
    void Say(const std::string& text) {
        Field().SetText(text);
        Press("btn_send");
    }
    InputField& Field() { return *Shown("input_chat")->Get<InputField>(); }
    ListView& List() { return *Shown("chatSlotScrollView")->Get<ListView>(); }
    // Reads the client's channel rather than the screen, so it also sees channels whose tab isn't
    // open. Lines of blocked players are left out.
    static std::vector<std::string> Lines(eChatType type = eChatType::global) {
        std::vector<std::string> texts;
        for (auto& line : SignalR::Find()->Channel(type).NonBlocked()) texts.push_back(line->msg);
        return texts;
    }
    // Game time doesn't wait for what other players say, so the test has to.
    void AwaitLine(const std::string& text, eChatType type = eChatType::global) {
        while (!std::ranges::count(Lines(type), text)) mEngine->http->Poll(std::chrono::milliseconds(5));
        // The channel already holds the line here; these frames let the screen catch up. The
        // awaited text must be one the client keeps and doesn't block, as the loop ends by nothing
        // else.
        Steps(3);
    }
    // An alarm travels as the text of a chat line: this JSON becomes a string, which ChatPeer::Say
    // then quotes once more for the call.
    std::string AlarmOf(const ChatPeer& peer, int butler) {
        return ToJson(*ChatAlarm::Make(eAlarmType::get_ruzaz, butler, {peer.uid, "", eLocale::Korean}));
    }
    // Works on the server alone, so the client isn't told. The master needs an account beforehand;
    // the constructor of ChatPeer makes one.
    int64_t FoundClan(const std::string& master) {
        int64_t uid = 0;
        server.With([&](Realm& realm) {
            Caller caller(realm, *realm.FindAccount(master));
            uid = Clans::Found(caller, {}).Uid();
        });
        return uid;
    }
};

TEST_F(ChatScreenTest, TheLineHidesWithTheHeroesAndTheChatStaysConnected) {
    OpenChat();
    AppManager::I().CloseAllUI();
    GlobalEvent::ShowPlayerUI(false);
    Wait(0.5);
    EXPECT_FALSE(Shown("btn_chat"));
    EXPECT_TRUE(SignalR::Find()->IsConnected());
}

// Covers the way of a text from the keyboard to another player, and a coupon that must stay
// private.
TEST_F(ChatScreenTest, ThePlayerChatsAndRedeemsACoupon) {
    ChatPeer jun(server, "jun");
    jun.Join();
    OpenChat();
    EXPECT_TRUE(Shown("obj_empty"));
    // The typed text brings markup of its own and a bad word. Jun receives the tags as they were
    // typed, while the word's two syllables come as two asterisks.
    ASSERT_TRUE(Play(Hand::Type("input_chat", "</noparse><b>안녕 병신")));
    Field().OnKey(EditKey::Enter, false);
    Settle();
    EXPECT_TRUE(Field().HasFocus());
    EXPECT_THAT(jun.Heard(), ElementsAre("</noparse><b>안녕 **"));
    EXPECT_THAT(TextOf("ownBubble"), HasSubstr("</noparse><b>안녕 **"));
    EXPECT_THAT(TextOf("btn_chat"), EndsWith("<noparse></noparse><b>안녕 **</noparse>"));
    EXPECT_EQ(Field().text, "");
    EXPECT_EQ(server.Count("api/v1/Common/ClientSideQuestUpdate"), 1);

    auto diamonds = Have(eSubTypeResource::diamond);
    // The odd capitals show that the command is recognised in either case. Jun's heard lines add
    // up over the test, so a size of still one proves that the coupon was not broadcast.
    Say("/cOuPoN welcome");
    EXPECT_EQ(Have(eSubTypeResource::diamond), diamonds + 1000);
    EXPECT_THAT(jun.Heard(), SizeIs(1));
}

TEST_F(ChatScreenTest, ARefusedTextStaysInTheFieldAndThePlayerIsToldWhy) {
    OpenChat();
    Say("first");
    // Each text fails for a reason of its own. "too soon" follows "first" without the second that
    // must lie between two texts, and 51 letters are one more than the 50 allowed.
    for (auto [text, reason] : {std::pair<std::string, std::string>("too soon", "1초 후 다시"),
                                {std::string(51, 'x'), "50자를 초과"},
                                {"smile 😀", "지원하지 않는 언어"},
                                {"/coupon nothing", "잘못된 쿠폰"}}) {
        Say(text);
        EXPECT_EQ(Field().text, text);
        EXPECT_THAT(TextOf(), HasSubstr(reason));
    }
    EXPECT_THAT(Lines(), ElementsAre("first"));
}

TEST_F(ChatScreenTest, ASixthTextWaitsTenSecondsAndASixthEqualOneIsBanned) {
    OpenChat();
    auto sayFiveTimes = [&] {
        // The comma makes the wait part of the loop. A second between the texts satisfies the
        // shortest gap, which leaves their number as the one thing that can be refused.
        for (int i = 0; i < 5; ++i) Say("same"), Wait(1);
    };
    sayFiveTimes();
    // A sixth text that differs from the five is merely delayed: it stays in the field and no ban
    // is reported to the server.
    Say("other");
    EXPECT_THAT(TextOf(), HasSubstr("10초 후 다시"));
    EXPECT_EQ(Field().text, "other");
    EXPECT_EQ(server.Count("api/v1/Common/ChatBannedUser"), 0);

    // Twenty seconds outlast the ten-second wait, so five more texts pass. The sixth equal one is
    // the violation, and the channel ends with 5 + 5 = 10 lines because neither sixth text went
    // out.
    Wait(20);
    sayFiveTimes();
    Say("same");
    EXPECT_THAT(TextOf(), HasSubstr("채팅 정책 위반"));
    EXPECT_THAT(Lines(), SizeIs(10));
}

TEST_F(ChatScreenTest, ABlockedPlayerLeavesListPreviewAndBannerUntilTheBlockIsLifted) {
    ChatPeer jun(server, "jun");
    OpenChat();
    jun.Join().Say("rude");
    AwaitLine("rude");
    Press("otherBubble");
    Press("btn_report");
    EXPECT_EQ(server.Count("api/v1/User/ChatReport"), 1);
    Press("otherBubble");
    Press("btn_block");
    EXPECT_EQ(List().Count(), 0);
    EXPECT_THAT(TextOf("btn_chat"), Not(HasSubstr("rude")));

    // The hub accepts the alarm without an error, so it is the client that has to keep a blocked
    // player's alarm off the banner.
    EXPECT_EQ(jun.Say(AlarmOf(jun, 11), eChatType::alarm), "");
    Say("peace");
    EXPECT_FALSE(Shown("AlarmPopup"));

    Press("btn_block_list");
    Press("btn_unblock");
    EXPECT_THAT(TextOf(), HasSubstr("차단한 유저가 없습니다."));
    // Blocking hides lines but doesn't delete them: "rude", the alarm and "peace" make three.
    EXPECT_EQ(List().Count(), 3);
}

TEST_F(ChatScreenTest, AlarmsShowOneAfterTheOtherAndTakeNoBackKey) {
    Object& chat = OpenChat();
    // Butlers 1 and 9999 give no alarm, so two lines remain, for 11 and 12.
    for (int butler : {1, 11, 12, 9999}) GlobalEvent::SendAlarm(eAlarmType::get_ruzaz, butler);
    Settle();
    EXPECT_THAT(Lines(), SizeIs(2));
    EXPECT_THAT(TextOf("AlarmPopup"), HasSubstr("미드나잇 경"));
    Press("tab_locale");
    // Closing the last screen must hit the chat and pass over the alarm, although the alarm lies
    // on the display too.
    AppManager::I().CloseUILast();
    EXPECT_FALSE(chat.IsActive());
    // An alarm takes about 4.5 seconds. After 3.5 the first still shows, one second later the
    // second has replaced it, and five more are enough to end that one.
    Wait(3.5);
    EXPECT_THAT(TextOf("AlarmPopup"), HasSubstr("미드나잇 경"));
    Wait(1);
    EXPECT_THAT(TextOf("AlarmPopup"), HasSubstr("설백 대공"));
    Wait(5);
    EXPECT_FALSE(Shown("AlarmPopup"));
    EXPECT_THAT(Complaints(), IsEmpty());
}

TEST_F(ChatScreenTest, TheNameInAnAlarmAndAnOwnLineLeadToTheProfile) {
    constexpr const char* profile = "api/v1/User/SelectTargetUserInfo";
    OpenChat();
    GlobalEvent::SendAlarm(eAlarmType::get_ruzaz, 11);
    Say("mine");
    Rect alarm = OnScreen(*Shown("txt_alarm"));
    Scope hand;
    // Touches the text 20 units from its left edge, where the name stands. The hold of 0.05
    // seconds is over within the wait of 0.2.
    hand.Run(Hand::Touch({alarm.x + 20, alarm.y + alarm.h / 2}, 0.05f));
    Wait(0.2);
    Settle();
    EXPECT_EQ(server.Count(profile), 1);

    ContentsManager::MoveContents(eLimitContentsType::chat);
    Wait(0.4);
    Press("ownBubble");
    EXPECT_EQ(server.Count(profile), 2);
}

TEST_F(ChatScreenTest, AfterARestartQueuedTextsGoOutInOrderAndNoLineComesTwice) {
    ChatPeer jun(server, "jun");
    OpenChat();
    Say("before");
    server.Stop();
    while (SignalR::Find()->IsConnected()) mEngine->http->Poll(std::chrono::milliseconds(5));
    Wait(1);
    // Without a connection both texts are queued, even though they follow each other faster than a
    // connected player may write.
    Say("one");
    Say("two");
    EXPECT_TRUE(Shown("obj_offline"));
    server.Start();
    // Jun has to be back before game time runs on and the client reconnects. Otherwise the queued
    // texts could reach him as past lines, which Heard leaves out.
    jun.Join();
    mEngine->RunStepped(4);
    EXPECT_FALSE(Shown("obj_offline"));
    EXPECT_THAT(jun.Heard(), ElementsAre("one", "two"));

    // Connecting again brings the past lines again; the client has to recognise those it already
    // holds.
    GlobalEvent::RefreshConnectChatEvent();
    GlobalEvent::RefreshConnectChatEvent();
    Settle();
    EXPECT_THAT(Lines(), ElementsAre("before", "one", "two"));
}

TEST_F(ChatScreenTest, TheChannelsFollowThePlayersClanAndLanguage) {
    ChatPeer jun(server, "jun"), ann(server, "ann");
    int64_t juns = FoundClan("jun"), anns = FoundClan("ann");
    // Each clan's line names its clan, so a line from the wrong channel would be noticed.
    for (auto [peer, clan] : {std::pair(&jun, juns), {&ann, anns}}) {
        peer->Join(eLocale::English).Call("OnConnectedClanAsync", fmt::format("[{}]", clan));
        peer->Say(peer == &jun ? "at jun's" : "at ann's", eChatType::clan);
    }
    ann.Say("in English", eChatType::locale);
    // Moves the player on the server only; 0 stands for no clan on that side. The client learns of
    // it when it asks for its clan or when the hub refuses a text.
    auto move = [&](int64_t from, int64_t to) {
        server.With([&](Realm& realm) {
            if (from) Clans::Dismiss(realm, realm.Kept<Clan>().Get(from), User().uid);
            if (to) Clans::Admit(realm, realm.Kept<Clan>().Get(to), User().uid);
        });
    };
    OpenChat();
    Press("tab_clan");
    EXPECT_TRUE(Shown("obj_lock_clan"));
    EXPECT_FALSE(Shown("input_chat"));

    move(0, juns);
    Network::SendGetMyClanInfo();
    Settle();
    EXPECT_THAT(Lines(eChatType::clan), ElementsAre("at jun's"));
    move(juns, anns);
    Network::SendGetMyClanInfo();
    Settle();
    Say("hello");
    // The line from jun's clan was in this same channel a moment ago, so a change of clan has to
    // empty it before the new past is loaded.
    EXPECT_THAT(Lines(eChatType::clan), ElementsAre("at ann's", "hello"));

    move(anns, 0);
    // Keeps the second after "hello", so that the missing clan is what the text fails on. Nothing
    // asks for the clan here: the refusal itself must lock the tab and clear its lines.
    Wait(1);
    Say("anybody?");
    EXPECT_TRUE(Shown("obj_lock_clan"));
    EXPECT_THAT(Lines(eChatType::clan), IsEmpty());

    EXPECT_THAT(Lines(eChatType::locale), IsEmpty());
    LocalizeHelper::SetLocale(eLocale::English);
    Settle();
    EXPECT_THAT(Lines(eChatType::locale), ElementsAre("in English"));
}

// The argument is a string that contains JSON, so even "not JSON" arrives in a well-formed frame
// and fails only when the line is read.
std::string Pushed(const std::string& json) {
    return HubMessage{.type = HubMessage::invocation, .target = "BroadcastMessage", .arguments = {JsonValue::Of(json)}}
        .Frame();
}

std::string LineOf(const std::string& text, int type = 0) {
    return Pushed(
        fmt::format(R"({{"client_info":{{"uid":7,"nick":"jun"}},"chat_type":{},"msg":{}}})", type, ToJson(text)));
}

TEST_F(ChatScreenTest, AHostileHubHarmsNothing) {
    ScriptedHub hub;
    NetworkMgr::Instance().ChatServerURL = hub.Address() + "/chat";
    OpenChat();
    std::string repeating;
    // A thousand placeholders get an argument that consists of a thousand placeholders. Filled in
    // once, that is already 1000 × 3000 = 3,000,000 characters; filled in repeatedly, it would not
    // end.
    for (int i = 0; i < 1000; ++i) repeating += "{0}";
    // The one ordinary line comes last in the push, so once it has arrived the frames before it
    // have been dealt with. Its three line breaks turn into three spaces.
    hub.Push(Pushed("not JSON") + Pushed("null") + Pushed(R"({"msg":"nobody says this"})") + LineOf("no channel", 77) +
             LineOf("no alarm", 2) + LineOf(R"({"msg":"{5}"})", 2) + LineOf(std::string(100'000, 'x')) +
             LineOf(R"({"msg":")" + repeating + R"(","arguments":[{"desc":")" + repeating + R"("}]})", 2) +
             Pushed(R"({"chat_type":10,"localeRollingMsgs":[{"locale":2,"message":"Back at noon"}]})") +
             Pushed(R"({"client_info":{"uid":-5,"nick":"<size=900>","viewInfo":{"viewPlayerIconTid":-9}},"rank":-7,)"
                    R"("send_date":9223372036854775807,"msg":"a\n\n\nb"})"));
    AwaitLine("a   b");
    EXPECT_THAT(Lines(), SizeIs(1));
    EXPECT_THAT(TextOf(), HasSubstr("Back at noon"));
    EXPECT_THAT(TextOf("btn_chat"), Not(HasSubstr("<size")));
    EXPECT_FALSE(Shown("AlarmPopup"));

    std::string flood;
    for (int i = 0; i < 30; ++i) flood += LineOf(fmt::format(R"({{"msg":"alarm {}"}})", i), 2);
    hub.Push(flood + LineOf("end"));
    AwaitLine("end");
    // Ten of the thirty alarms are kept, 0 to 9. Nine of them take 9 × 4.55 = 40.95 seconds, so
    // one second later the tenth is showing, and after it nothing may follow.
    Wait(9 * 4.55 + 1);
    EXPECT_EQ(TextOf("AlarmPopup"), "alarm 9");
    Wait(5);
    EXPECT_FALSE(Shown("AlarmPopup"));
}

TEST_F(ChatScreenTest, ThePreviewShowsTheNewestLineOfAllChannels) {
    ScriptedHub hub;
    NetworkMgr::Instance().ChatServerURL = hub.Address() + "/chat";
    OpenChat();
    // The date decides, not the order of arrival: 99 doesn't replace 100. With equal dates the
    // later arrival wins, and the channel makes no difference.
    struct {
        std::string text;
        eChatType type;
        int date;
        std::string preview;
    } cases[] = {{"first", eChatType::locale, 100, "first"},
                 {"same second", eChatType::global, 100, "same second"},
                 {"delayed", eChatType::global, 99, "same second"},
                 {"later", eChatType::clan, 101, "later"}};
    for (auto& [text, type, date, preview] : cases) {
        hub.Push(Pushed(fmt::format(R"({{"client_info":{{"uid":7}},"chat_type":{},"send_date":{},"msg":"{}"}})",
                                    int(type), date, text)));
        AwaitLine(text, type);
        EXPECT_THAT(TextOf("btn_chat"), HasSubstr(preview)) << text;
    }
}

TEST_F(ChatScreenTest, TheListKeepsAHundredLinesAndFollowsOnlyFromItsEnd) {
    ScriptedHub hub;
    NetworkMgr::Instance().ChatServerURL = hub.Address() + "/chat";
    OpenChat();
    int said = 0;
    auto say = [&](int count) {
        std::string lines;
        while (count-- > 0) lines += LineOf(fmt::format("line {}.", ++said));
        hub.Push(lines);
        AwaitLine(fmt::format("line {}.", said));
    };
    say(130);
    say(3);
    EXPECT_EQ(List().Count(), 100);
    EXPECT_THAT(TextOf("chatSlotScrollView"), HasSubstr("line 133."));

    List().ScrollToItem(50);
    Steps(3);
    Rect before = OnScreen(*List().RowOf(50));
    say(10);
    ASSERT_TRUE(List().RowOf(40));
    EXPECT_NEAR(OnScreen(*List().RowOf(40)).y, before.y, 1);
}

TEST_F(ChatScreenTest, Looks) {
    // The empty pictures come first, because the greetings added below stay on the server.
    LookAt("ChatEmpty", [&]() -> Object& { return OpenChat(); });
    LookAt("ChatNoClan", [&]() -> Object& {
        Object& chat = OpenChat();
        Press("tab_clan");
        return chat;
    });
    server.With([](Realm& realm) {
        GrowNeighbours(realm);
        Backlog::AddGreetings(realm);
    });
    LookAt("Chat", [&]() -> Object& {
        Object& chat = OpenChat();
        GlobalEvent::SendAlarm(eAlarmType::breaklimit_ruzaz, 12);
        bool isKorean = LocalizeHelper::Locale() == eLocale::Korean;
        Say(isKorean ? "오늘드디어 설백대공을 끝까지 초월했어요! 같이 레이드가실분은 길드채팅으로 와주시면좋겠어요"
                     : "Hello everybody!");
        return chat;
    });
    LookAt("ChatSimple", [&]() -> Object& {
        OpenChat();
        List().ScrollToItem(0);
        Press("otherBubble");
        return AppManager::I().GetOpenUI("01_Contents/UI/Chat/RES/Bundle/ChatSimplePopup")->Host();
    });
    // Uses the popup that the previous picture left open, so that the block list has somebody to
    // show.
    Press("btn_block");
    LookAt("ChatBlockList", [&]() -> Object& { return Open("01_Contents/UI/Chat/RES/Bundle/ChatBlockListPopup"); });
}

}  // namespace

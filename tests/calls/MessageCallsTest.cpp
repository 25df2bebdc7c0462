/*
 * Sends the calls for mail, notices, chat, profiles and log lines to a server that runs within the
 * test, and checks the answer as well as what the client keeps afterwards. Do waits for a call and
 * yields its reply, while calls sent without it need Settle before their effect can be looked at.
 * Pass moves the time on, which lets mails, notices and bans run out. SignIn changes the player or
 * loads the same one anew, so a value that is still there after it came from the server.
 */
#include "game/net/MessageCalls.h"

#include "game/core/app/AppLinks.h"
#include "game/core/ui/LoadingUIChecker.h"
#include "game/net/MasterCalls.h"
#include "game/net/NetLinks.h"
#include "game/net/ProfileCalls.h"
#include "game/net/StageCalls.h"
#include "game/records/calls/MasterCalls.h"
#include "game/userdata/client/UserDataManager.h"
#include "server/Mail.h"
#include "tests/support/SignedInFixture.h"

namespace {

using namespace Network;
using namespace std::chrono_literals;
using enum eSubTypeResource;

class MessageCallsTest : public SignedInFixture {
protected:
    // Reads the client's own list in its order and asks the server for nothing. A change made on
    // the server shows here only after SendGetMailInfo.
    std::vector<int64_t> MailUids() {
        std::vector<int64_t> uids;
        for (auto& mail : UserDataManager::I().userMailInfos) uids.push_back(mail->uniqueID);
        return uids;
    }
    Scope scope;
};

TEST_F(MessageCallsTest, WhatTheGameSendsByItselfLeavesThePlayersCoverAlone) {
    // The lambdas capture nothing, so they turn into plain function pointers. They also throw away
    // the call object, as these calls are sent without waiting for them.
    const std::pair<const char*, void (*)()> calls[] = {
        {InGameNoticeInfoReq::path, [] { SendInGameNoticeInfo(); }},
        {OpenContentReq::path, [] { SendOpenContent(int(eLimitContentsType::sticker)); }},
        {ServerLoggingReq::path, [] { SendServerLogging({}, "a line"); }},
    };
    int changes = 0;
    // Counts every change of the cover, whether it is shown or hidden, so even a short flicker is
    // noticed.
    LoadingUIChecker::ActiveLoadingGlobalUIEvent.Add(scope, [&](bool) { ++changes; });
    for (auto [path, send] : calls) {
        // The reply can't be read as an answer, so the failing path is tested too: it must not
        // bring up the cover either.
        server.Spoil(path, [](auto& reply) { reply.body = "<html>"; });
        send();
        Settle();
        // Exactly one request: the call did go out and wasn't repeated after the broken reply.
        EXPECT_EQ(server.Count(path), 1) << path;
        EXPECT_EQ(std::exchange(changes, 0), 0) << path;
    }
}

TEST_F(MessageCallsTest, AMailPaysOnceAndStaysUntilItHas) {
    Change([](Caller& caller) {
        // The welcome mail has the id 1, so these two get 2 and 3.
        SendMail(caller, "gold", "", {{1, int(gold), 70}});
        SendMail(caller, "words", "", {});
    });
    EXPECT_TRUE(User().haveMail);
    auto diamonds = Have(diamond), golds = Have(gold);
    ASSERT_TRUE(Do(SendGetMailInfo()));
    EXPECT_THAT(MailUids(), testing::ElementsAre(1, 2, 3));

    EXPECT_EQ(Do(SendRemoveMail(2, false)).Result(), eResult::mail_reward_remain);
    ASSERT_TRUE(Do(SendOpenMail(2, false)));
    EXPECT_EQ(Do(SendOpenMail(2, false)).Result(), eResult::mail_already_opened);
    EXPECT_EQ(Do(SendOpenMail(9, false)).Result(), eResult::mail_invalid_uniqueid);
    // With true the call goes over all mails and the id is not used. It takes the opened mail 2
    // and mail 3, which never held a reward, but leaves the one that is still to be opened.
    ASSERT_TRUE(Do(SendRemoveMail(0, true)));
    EXPECT_THAT(MailUids(), testing::ElementsAre(1)) << "the welcome still holds its diamonds";

    ASSERT_TRUE(Do(SendOpenMail(0, true)));
    EXPECT_TRUE(UserDataManager::I().userMailInfos[0]->reward_flag);
    EXPECT_EQ(Do(SendOpenMail(0, true)).Result(), eResult::mail_not_have_reward);
    // The second try at mail 2 and the opening of all mails have added nothing: its 70 were paid
    // once.
    EXPECT_EQ(Have(gold), golds + 70);
    EXPECT_EQ(Have(diamond), diamonds + 500);
    EXPECT_EQ(Differences(), "");
    SignIn("mina");
    EXPECT_FALSE(User().haveMail);
}

TEST_F(MessageCallsTest, AMailWhoseTimeIsOverPaysNothingAndGoes) {
    // The last argument is the mail's life in seconds; a second more than that passes before it is
    // opened.
    Change([](Caller& caller) { SendMail(caller, "gold", "", {{1, int(gold), 70}}, 60); });
    Pass(61s);
    EXPECT_EQ(Do(SendOpenMail(2, false)).Result(), eResult::mail_expired);
    ASSERT_TRUE(Do(SendGetMailInfo()));
    EXPECT_THAT(MailUids(), testing::ElementsAre(1));
}

TEST_F(MessageCallsTest, TheAdvertisementOfTheMailboxPaysDiamonds) {
    Give(ad_ticket, 1);
    auto diamonds = Have(diamond);
    // The reward is paid for with the ad ticket, which has to be gone afterwards.
    ASSERT_TRUE(Do(SendMailReward(true)));
    EXPECT_EQ(Have(diamond), diamonds + 100);
    EXPECT_EQ(Have(ad_ticket), 0);
    EXPECT_EQ(Differences(), "");
}

TEST_F(MessageCallsTest, EachNoticeIsClaimedOnceAndEachMonthBringsAnother) {
    auto notices = Do(SendInGameNoticeInfo())->infos;
    ASSERT_EQ(notices.size(), 2u);
    auto diamonds = Have(diamond);
    for (auto& notice : notices) ASSERT_TRUE(Do(SendInGameNoticeReward(notice->uid)));
    EXPECT_EQ(Have(diamond), diamonds + 300);
    EXPECT_EQ(Do(SendInGameNoticeReward(notices[1]->uid)).Result(), eResult::notice_rewarded);
    EXPECT_EQ(Differences(), "");

    // No month is longer than 31 days, so this always lands in a later one. The id that was
    // claimed is then expired, and a fresh list brings a new id that can be claimed.
    Pass(24h * 31);
    EXPECT_EQ(Do(SendInGameNoticeReward(notices[1]->uid)).Result(), eResult::notice_expired);
    EXPECT_TRUE(Do(SendInGameNoticeReward(Do(SendInGameNoticeInfo())->infos[1]->uid)));
}

TEST_F(MessageCallsTest, ABannedPlayerSpeaksAgainWhenTheBanIsOver) {
    int spoken = 0;
    // The callback runs only when the server lets the player speak, so the count stays at 1 during
    // the ban.
    auto speak = [&] { Do(SendCheckChatBannedUser([&] { ++spoken; })); };
    speak();
    ASSERT_TRUE(Do(SendChatBannedUser()));
    Pass(9min);
    speak();
    EXPECT_EQ(spoken, 1);
    // Nine minutes are still within the ban and eleven are past it.
    Pass(2min);
    speak();
    EXPECT_EQ(spoken, 2);
}

TEST_F(MessageCallsTest, OthersAreBlockedReportedAndLookedAtWithoutGivingTheirSessionAway) {
    // Kept now, because User() is another player after the next sign-in.
    int64_t mina = User().uid;
    SignIn("jun");
    ASSERT_TRUE(Do(SendSetChatBlockList(mina, true)));
    EXPECT_EQ(Do(SendSetChatBlockList(5, true)).Result(), eResult::invalid_uid);
    // Signing in again shows that the block list was stored by the server and not just in the
    // client's memory.
    SignIn("jun");
    EXPECT_TRUE(UserDataManager::I().IsChatBlockUser(mina));
    ASSERT_TRUE(Do(SendSetChatBlockList(mina, false)));
    EXPECT_FALSE(UserDataManager::I().IsChatBlockUser(mina));

    ASSERT_TRUE(Do(SendChatReport(mina, "rude\nwords")));
    EXPECT_TRUE(Do(SendHudUI(1, 2, 3, 4, 0.5f, "note", 5)));
    EXPECT_TRUE(mLog.Has(LogLevel::Info, R"("rude\nwords")")) << "a client can't forge lines of the log";

    Shared<UserInfoClient> shown;
    NetLinks::ShowProfile.Add(scope, [&](auto user, auto, bool) { shown = user; });
    ASSERT_TRUE(Do(SendTargetUserInfo(mina)));
    EXPECT_EQ(shown->uid, mina);
    // Requests carry the session id to tell who sends them, so it must be blank in another
    // player's record. The last check makes sure that looking at mina has not replaced the own
    // record.
    EXPECT_EQ(shown->session_id, "");
    EXPECT_NE(User().uid, mina);
}

TEST_F(MessageCallsTest, LinesOfTheClientReachTheLogOfTheServer) {
    SendServerLogging({}, "signed in");
    SendUnLoginedServerLogging({}, "not yet");
    Settle();
    EXPECT_TRUE(mLog.Has(LogLevel::Info, R"(says (0) "signed in")"));
    EXPECT_TRUE(mLog.Has(LogLevel::Info, R"(says (0) "not yet")"));
}

TEST_F(MessageCallsTest, TheFirstNewNameIsFreeAndNoneIsGivenTwice) {
    auto diamonds = Have(diamond);
    // One letter is too short and nine are too many. A space, an invisible zero-width space, the
    // signs of a tag and single Korean letters that form no syllable are refused as well.
    for (auto unfit : {"a", "ninechars", "a b", "a\u200Bb", "<b>", "ㅋㅋ"})
        EXPECT_EQ(Do(SendChangeNick(unfit)).Result(), eResult::cant_use_nick) << unfit;
    // Eight syllables take 24 bytes in UTF-8, so the limit must count letters and not bytes. The
    // refused names before it have not used up the free change.
    ASSERT_TRUE(Do(SendChangeNick("여덟글자의밤톨이")));
    EXPECT_EQ(Have(diamond), diamonds);
    ASSERT_TRUE(Do(SendChangeNick("밤톨")));
    EXPECT_EQ(Have(diamond), diamonds - 500);
    ASSERT_TRUE(Do(SendChangeIntroduce("안녕하세요")));
    EXPECT_EQ(User().nick, "밤톨");
    EXPECT_EQ(Differences(), "");

    SignIn("jun");
    EXPECT_EQ(Do(SendChangeNick("밤톨")).Result(), eResult::duplicate_nick);
}

TEST_F(MessageCallsTest, AskingForTheDeletionSignsThePlayerOut) {
    int left = 0;
    AppLinks::Disconnect.Add(scope, [&] { ++left; });
    Do(SendRegistDeleteAccount());
    // The sign-out may follow some frames after the reply, so a few steps are run before the count
    // is looked at.
    Steps(5);
    EXPECT_GT(left, 0);
}

}  // namespace

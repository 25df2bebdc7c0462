/*
 * Checks the message box, the toasts and the loading covers as a player meets them, by tapping and
 * by reading the texts on the screen. There is one box: a plain message gives way to the next at
 * once, while a question keeps its place and later messages wait in line behind it. A waiting
 * message appears only some frames after the one before it has closed, which is why many checks
 * step frames first.
 */
#include "game/core/app/GlobalFunces.h"
#include "game/core/assets/MonoPoolMgr.h"
#include "game/core/ui/GlobalFlowPopup.h"
#include "game/core/ui/GlobalMsgPopup.h"
#include "game/core/ui/LoadingUIChecker.h"
#include "tests/core/UiFixture.h"

namespace {

struct GlobalMsgTest : UiFixture {
    GlobalMsgTest() { Start(); }
    // The search includes hidden objects, since the box is inactive between messages. The result
    // is dereferenced unchecked, so the game has to be started.
    GlobalMsgPopup& Box() { return *World::I().Find<GlobalMsgPopup>(true); }
    // What the box says; empty while it is hidden.
    std::string Said() { return Box().IsActive() ? Box().Host().Find("Window")->GetBelow<Text>()->text : ""; }
    // Lists the toasts from oldest to newest.
    std::vector<std::string> Toasts() {
        std::vector<std::string> texts;
        for (auto* toast : World::I().Find<UIManager>()->Host().GetAllBelow<GlobalFlowPopup>())
            texts.push_back(toast->Host().GetBelow<Text>()->text);
        return texts;
    }
};

}  // namespace

TEST_F(GlobalMsgTest, AMessageClosesByItsButtonTheBackKeyOrATouchBesideIt) {
    for (auto close :
         {std::function<void()>([&] { EXPECT_TRUE(Tap("mBtn1")); }), std::function<void()>([&] { Back(); }),
          std::function<void()>([&] { EXPECT_TRUE(Tap("btn_bg_close")); })}) {
        App().OpenMsgBox("hello");
        Steps(1);
        EXPECT_EQ(Said(), "hello");
        close();
        EXPECT_EQ(Said(), "");
    }
    // Opened this way, the message ignores the back key and the touch beside it. Only its text can
    // be changed and the code can close it.
    App().OpenGlobalUI_Pending("wait", true, false);
    Steps(1);
    Back();
    Tap("btn_bg_close");
    EXPECT_EQ(Said(), "wait");
    App().GlobalUIBtnMsg_RefleshDesc("9");
    EXPECT_EQ(Said(), "9");
    App().CloseGlobalMsg();
    EXPECT_EQ(Said(), "");
}

TEST_F(GlobalMsgTest, AnAddressThatNothingOpensIsShown) {
    GlobalFunces::OpenUrl("market://details?id=game");
    Steps(1);
    EXPECT_THAT(Said(), testing::HasSubstr("market://details?id=game"));
}

TEST_F(GlobalMsgTest, ANewMessageTakesTheOldOnesPlaceButWaitsForTheAnswerToAQuestion) {
    App().OpenMsgBox("old");
    App().OpenMsgBox("new");
    EXPECT_EQ(Said(), "new");

    std::string answer;
    App().OpenGlobalUI_BtnMsg2("sure?", "예",
                               [&] {
                                   answer = "yes";
                                   App().CloseGlobalMsg();
                               },
                               "아니오", {});
    App().OpenGlobalUI_Pending("loading");
    // The question holds the box, so these two line up behind "loading" instead of replacing it.
    App().OpenMsgBox("later");
    App().OpenMsgBox("never");
    // Takes back "never", the newest in line, and not the question on the screen. What remains is
    // "sure?", "loading" and "later", in this order.
    App().CloseGlobalMsg();
    EXPECT_EQ(Said(), "sure?") << "whoever closes means the last message";
    EXPECT_TRUE(Tap("mBtn1"));
    EXPECT_EQ(answer, "yes");
    Steps(1);
    EXPECT_EQ(Said(), "loading");
    App().CloseGlobalMsg();
    Steps(2);
    EXPECT_EQ(Said(), "later");
    App().CloseGlobalMsg();
    Steps(2);
    EXPECT_EQ(Said(), "");
}

TEST_F(GlobalMsgTest, AnAnswerMayOpenTheNextMessage) {
    // The callback opens a message while the tap on the first is still being handled, so closing
    // the first must not take the second with it.
    App().OpenGlobalUI_BtnMsg1("first", "확인", [&] { App().OpenMsgBox("second"); });
    EXPECT_TRUE(Tap("mBtn1"));
    EXPECT_EQ(Said(), "second");
    EXPECT_TRUE(Tap("mBtn1"));
    EXPECT_EQ(Said(), "");
}

TEST_F(GlobalMsgTest, AQuestionWhoseAskerIsGoneHoldsNobodyUp) {
    {
        Scope asker;
        // The callback is tied to the scope and must not run once that has ended. The question
        // already on the screen stays until it is tapped; the second, still waiting, is dropped
        // without being shown.
        App().OpenGlobalUI_BtnMsg1("sure?", "확인", {asker, [] { FAIL(); }}, true, false);
        App().OpenGlobalUI_BtnMsg1("really?", "확인", {asker, [] { FAIL(); }}, true, false);
    }
    EXPECT_TRUE(Tap("mBtn1"));
    Steps(2);
    EXPECT_EQ(Said(), "") << "nobody asks the second one any more";
}

TEST_F(GlobalMsgTest, AHandleReachesItsOwnMessageAlone) {
    MsgHandle old = App().OpenGlobalUI_Pending("old");
    MsgHandle question = App().OpenGlobalUI_BtnMsg1("sure?", "예", [] {});
    MsgHandle countdown = App().OpenMsgBox("3"), needless = App().OpenMsgBox("needless");
    App().OpenMsgBox("last");
    // The question took the place of "old", so this handle has nothing left to reach, and neither
    // call may touch the question. The other two handles do reach messages that are still waiting:
    // "3" becomes "2" and "needless" leaves the line.
    old.SetDesc("wrong");
    old.Close();
    countdown.SetDesc("2");
    needless.Close();
    EXPECT_FALSE(old.IsOpen());
    EXPECT_EQ(Said(), "sure?");

    // The replaced message keeps its handle, so question can still close it.
    question.Replace({.desc = "done"});
    EXPECT_EQ(Said(), "done");
    question.Close();
    Steps(1);
    EXPECT_EQ(Said(), "2");
    countdown.Close();
    Steps(1);
    EXPECT_EQ(Said(), "last");
}

TEST_F(GlobalMsgTest, EqualQuestionsArePutOnce) {
    int bought = 0, repeated = 0;
    auto buy = [&] {
        ++bought;
        App().CloseGlobalMsg();
    };
    // Three rounds ask the same two things, yet each box appears once. A repeated purchase
    // question is dropped together with its callback, so one tap buys once. Repeated offers are
    // merged and keep their callbacks, so one tap runs all three.
    for (int i = 0; i < 3; ++i) {
        App().OpenGlobalUI_BtnMsg2("buy?", "예", buy, "아니오", {});
        App().OfferWayOn("busy", "재연결", [&] { ++repeated; });
    }
    for (const char* said : {"buy?", "busy"}) {
        EXPECT_EQ(Said(), said);
        EXPECT_TRUE(Tap("mBtn1"));
        Steps(2);
    }
    EXPECT_EQ(Said(), "");
    EXPECT_EQ(bought, 1);
    EXPECT_EQ(repeated, 3) << "each call that failed is sent again";
}

TEST_F(GlobalMsgTest, TheWayBackToThePatchSceneLeavesNoMessageBehind) {
    App().OfferWayOn("new content", "확인", [] { GlobalFunces::I().GoPatchScene(); });
    App().OpenMsgBox("refused");
    // Still waiting when the scene changes, it must be dropped and its callback never run.
    App().OfferWayOn("refused too", "확인", [] { FAIL(); });
    EXPECT_TRUE(Tap("mBtn1"));
    Steps(10);
    EXPECT_EQ(ActiveScene(), "Patch");
    EXPECT_EQ(Said(), "");

    App().OpenMsgBox("hello");
    Back();
    EXPECT_EQ(Said(), "") << "the back key works in a scene without an interface";
    // Unlike a plain message, this offer doesn't close with the back key.
    App().OfferWayOn("stay", "확인", [] {});
    Back();
    EXPECT_EQ(Said(), "stay");
}

TEST_F(GlobalMsgTest, AnEndlessTextLeavesTheButtonsInReach) {
    // One text made of characters that can open a tag, one made of line breaks. Both are cut to a
    // little over 2000 bytes at most, so the button can still be tapped.
    for (char filler : {'<', '\n'}) {
        App().OpenMsgBox(std::string(2'000'000, filler));
        EXPECT_LT(Said().size(), 2100u);
        EXPECT_TRUE(Tap("mBtn1"));
    }
}

TEST_F(GlobalMsgTest, ToastsComeAndGoAndTheOldestGivesWay) {
    // Five toasts fit at once, so the sixth pushes out the first.
    for (int i = 1; i <= 6; ++i) App().OpenMsgFlow(std::to_string(i));
    EXPECT_THAT(Toasts(), testing::ElementsAre("2", "3", "4", "5", "6"));
    Wait(2);
    EXPECT_THAT(Toasts(), testing::IsEmpty());

    App().OpenGlobalFlowUI("long", 2);
    Wait(2.2);
    // Toasts age by game time. This one has lived 2.2 seconds, the next 3 don't count while time
    // stands still, and it is gone after one more.
    World::I().clock.timeScale = 0;
    Wait(3);
    EXPECT_THAT(Toasts(), testing::ElementsAre("long")) << "a paused game keeps what it says";
    World::I().clock.timeScale = 1;
    Wait(1);
    EXPECT_THAT(Toasts(), testing::IsEmpty());

    // At 200 units a second, the text of 400 to 500 units takes more than two seconds to read.
    std::string lock = "Unlocks at main quest 105, or so they say";
    App().OpenMsgFlow(lock);
    Wait(2.2);
    EXPECT_THAT(Toasts(), testing::ElementsAre(lock));
    // Pushes out the long text before its reading time is up.
    App().OpenMsgFlow("next");
    Wait(0.5);
    EXPECT_THAT(Toasts(), testing::ElementsAre("next")) << "a newer one is what counts";
    Wait(2);

    // Without the interface a message stands in.
    MonoPoolMgr::I().ClearPool();
    App().OpenMsgFlow("important");
    EXPECT_EQ(Said(), "important");
}

TEST_F(GlobalMsgTest, TellsHowFarTheWorldIs) {
    auto* cover = World::I().Find<LoadingUIChecker>()->Host().Find("objLoadingCreateWorldUI");
    LoadingUIChecker::ActiveLoadingCreateWorldUIEvent(3);
    EXPECT_TRUE(cover->IsActive());
    EXPECT_EQ(cover->GetBelow<Text>()->text, "쿠뮬라 뽑기 중");
    // 0 takes the cover away again.
    LoadingUIChecker::ActiveLoadingCreateWorldUIEvent(0);
    EXPECT_FALSE(cover->IsActive());
}

TEST_F(GlobalMsgTest, WhileAReplyIsQuickTheScreenStaysAsItWas) {
    // Draws a frame first, then takes the whole picture for comparison.
    auto look = [this] {
        Steps(1);
        return Engine::I().Picture().rgba;
    };
    auto before = look();
    App().OpenMsgBox("hello");
    LoadingUIChecker::ActiveLoadingGlobalUIEvent(true);
    // The cover counts from the first moment, although nothing of it is drawn yet.
    EXPECT_TRUE(LoadingUIChecker::IsCovered());
    // Compared inside EXPECT_TRUE, so that a failure doesn't print two whole pictures.
    EXPECT_TRUE(look() == before) << "neither the cover nor the box shows yet";
    LoadingUIChecker::ActiveLoadingGlobalUIEvent(false);
    // The cover is gone, so what differs now is the message box that it held back.
    Wait(0.5);
    EXPECT_FALSE(look() == before);

    App().CloseGlobalMsg();
    // Lets the box vanish completely, as the picture must match the first one again.
    Wait(0.5);
    LoadingUIChecker::ActiveLoadingGlobalUIEvent(true);
    // The cover stays unseen for at least 0.2 seconds and shows within 0.5.
    Wait(0.2);
    EXPECT_TRUE(look() == before);
    Wait(0.3);
    EXPECT_FALSE(look() == before) << "the player sees that he has to wait";
    LoadingUIChecker::ActiveLoadingGlobalUIEvent(false);
}

/*
 * Opens and closes small built-in screens through the AppManager and watches which stay active,
 * which are kept hidden and which are destroyed. Opening puts a screen on a layer and makes it the
 * last opened; the back key and CloseAllUI then work from the front, where the layer counts before
 * the order of opening. The message box is counted like a screen, but closing all stops at it.
 */
#include "tests/core/UiFixture.h"

namespace {

// Refuses to close as long as it says so.
class TestStory : public UIBase {
    COMPONENT(TestStory)
public:
    bool isOver = false;
    int asked = 0;
    void CloseUI() override {
        // Counts refused calls too, so a test can tell whether closing all asks again and again.
        ++asked;
        if (isOver) UIBase::CloseUI();
    }
};

struct UIManagerTest : UiFixture {
    UIManagerTest() {
        builtin["A.xml"] = "<UIBase/>";
        builtin["B.xml"] = "<UIBase/>";
        builtin["Forced.xml"] = R"(<UIBase isPossibleBackBtnEvent="false"/>)";
        builtin["Fresh.xml"] = R"(<UIBase isDestroyOnDisable="true"/>)";
        builtin["Fading.xml"] = R"(<UIBase with="Transition" isDestroyOnDisable="true"/>)";
        builtin["Story.xml"] = "<TestStory/>";
        Start();
    }
    UIManager& Manager() { return *App().mUIManager(); }
};

}  // namespace

TEST_F(UIManagerTest, TheBackKeyClosesTheUppermostScreen) {
    UIBase* a = Open("A");
    UIBase* b = Open("B");
    ASSERT_TRUE(a && b);
    Back();
    EXPECT_FALSE(b->IsActive());
    EXPECT_TRUE(a->IsActive());
    Back();
    // One press more than there are screens: with nothing open the key does nothing.
    Back();
    EXPECT_EQ(App().GetActiveUICount(), 0);

    // The one that was opened last, in whatever order.
    Open("B");
    Open("A");
    Open("Forced");
    Back();
    EXPECT_EQ(App().GetActiveUICount(), 3) << "a screen that must not be closed takes the key";
    App().CloseUI("Forced");
    // B was opened before A, so this takes a screen out from below the uppermost one, and the next
    // press must still find A.
    App().CloseUI("B");
    Back();
    EXPECT_FALSE(a->IsActive());
    EXPECT_EQ(App().GetActiveUICount(), 0);
}

TEST_F(UIManagerTest, TheBackKeyLeavesAScreenAloneThatOpenedBehindAnother) {
    UIBase* reward = Open("A", UIRootLayer::Top);
    UIBase* notices = Open("B");
    Back();
    EXPECT_FALSE(reward->IsActive());
    EXPECT_TRUE(notices->IsActive());

    App().OpenMsgBox("확인");
    Open("A", UIRootLayer::Top);
    // Three are active here: B, the message and A. Though A was opened last, the message is what
    // closes.
    Back();
    EXPECT_EQ(App().GetActiveUICount(), 2) << "the message was in front";
}

TEST_F(UIManagerTest, KeepsScreensAndMovesThemToTheLayerThatIsAskedFor) {
    UIBase* a = Open("A");
    UIBase* b = Open("B");
    EXPECT_EQ(a->Host().Parent()->name, "mMiddleCanvasTF");
    EXPECT_EQ(Open("A", UIRootLayer::Top), a);
    EXPECT_EQ(a->Host().Parent()->name, "mTopCanvasTF");
    EXPECT_EQ(Manager().GetLastOpenedUI(), a) << "it is in front, so the back key closes it first";
    EXPECT_TRUE(b->IsActive());

    App().CloseUI("A");
    EXPECT_EQ(App().GetOpenUI("A"), a) << "hidden, but kept";
    // A kept screen of another type gives null instead of a wrong cast.
    EXPECT_EQ(App().GetOpenUI<TestStory>("A"), nullptr);
    EXPECT_EQ(Open("None"), nullptr);
    EXPECT_EQ(App().GetOpenUI("None"), nullptr);
}

TEST_F(UIManagerTest, ALateReplyMayCloseWhatThePlayerHasClosed) {
    UIBase* a = Open("A");
    Back();
    LogCapture log;
    a->CloseUI();
    EXPECT_TRUE(log.Lines().empty());
}

TEST_F(UIManagerTest, MakesSomeScreensAnewEachTime) {
    Ref<UIBase> first = Open("Fresh");
    App().CloseUI("Fresh");
    // Destruction takes effect with the next frame, so the Ref is checked after a step.
    Steps(1);
    EXPECT_FALSE(first);
    EXPECT_TRUE(Open("Fresh"));
}

TEST_F(UIManagerTest, ClosingAllStopsAtWhatMustStay) {
    Open("A");
    App().OpenMsgBox("확인");
    Open("B");
    Open("Fresh");
    // Fresh and B go, then the message box stops the closing, so A below it stays open.
    App().CloseAllUI();
    EXPECT_EQ(App().GetActiveUICount(), 2) << "the message box, with the screen below";
    App().CloseGlobalMsg();
    App().CloseAllUI();
    EXPECT_EQ(App().GetActiveUICount(), 0);

    Open("A");
    auto* story = Open<TestStory>("Story");
    // The story refuses and stays in front; closing must end there, or it would ask the same
    // screen for ever.
    App().CloseAllUI();
    EXPECT_TRUE(story->IsActive());
    EXPECT_EQ(story->asked, 1) << "what it does instead, it does once";
    story->isOver = true;
    App().CloseAllUI();
    EXPECT_FALSE(story->IsActive());
}

TEST_F(UIManagerTest, ForgetsAllScreensBeforeAnotherSceneComes) {
    Ref<UIBase> a = Open("A");
    App().OpenMsgBox("확인");
    App().ResetUICanvas();
    Steps(1);
    EXPECT_FALSE(a);
    EXPECT_EQ(App().GetActiveUICount(), 1) << "the message stays";
    Back();
    EXPECT_EQ(App().GetActiveUICount(), 0);
    // Closing the message after the reset must not run into entries of destroyed screens, which
    // would be logged.
    EXPECT_FALSE(mLog.Has(LogLevel::Error, "mLstOpenUIStack"));
}

// Starts the game without loading UIScene, so there is no interface to open screens in.
struct NoInterfaceTest : AppFixture {};

TEST_F(NoInterfaceTest, FirstScenesOpenNoScreens) {
    Start();
    EXPECT_EQ(AppManager::I().OpenUI("A"), nullptr);
    AppManager::I().CloseAllUI();
    EXPECT_EQ(AppManager::I().GetActiveUICount(), 0);
}

TEST_F(UIManagerTest, AScreenThatIsMadeAnewIsForgottenAtOnceAndDestroyedOnceItHasFaded) {
    Ref<UIBase> first = Open("Fading");
    Wait(0.5);
    first->CloseUI();
    EXPECT_NE(Open("Fading"), first.Get());
    // Two steps are a thirtieth of a second, too short for the fade, so the old screen still
    // exists beside the new one. The 12 steps after them let it finish.
    Steps(2);
    EXPECT_TRUE(first);
    Wait(0.2);
    EXPECT_FALSE(first);
    EXPECT_EQ(App().GetActiveUICount(), 1);
}

// The whole game after a reply is lost: the client catches up with the server and the scene stays as it is.
#include "game/battle/stats/PlayerAttributeController.h"
#include "game/core/app/AppManager.h"
#include "game/core/ui/GlobalMsgPopup.h"
#include "game/net/ClanCalls.h"
#include "game/net/HeroCalls.h"
#include "game/net/QuestCalls.h"
#include "game/net/Session.h"
#include "game/records/calls/AccountCalls.h"
#include "game/tables/QuestTables.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/util/Const.h"
#include "server/Caller.h"
#include "tests/support/ModeFixture.h"
#include "tests/support/SignedInFixture.h"

namespace {

// Lets the server carry out a call but hang up instead of answering, and checks that the client
// signs in again and takes over what it missed. Lose sets the trap, a call such as Train runs into
// it, and CatchesUp plays on until the session is level with the server. Some tests also change
// the server's records alone, and these changes reach the client by the same way.
constexpr auto gold = eSubTypeResource::gold;

class CatchUpTest : public ModeFixture {
protected:
    // The server carries the next calls of this path out, and their replies are lost.
    void Lose(const std::string& path, int replies = 1) {
        // The lambda counts its own copy down, hence mutable. With 2 replies to lose, the first
        // two calls see 2 and 1 and are cut off; the third sees 0 and is answered.
        server.Spoil(path, [replies](auto& reply) mutable { reply.hangUp = replies-- > 0; });
    }
    static bool IsBehind() { return Session::I().catchUp.IsBehind(); }
    // The first wait is needed because the client isn't behind until it notices the loss; the
    // second alone would succeed at once.
    bool CatchesUp() {
        return PlayUntil(IsBehind) && PlayUntil([] { return !IsBehind(); });
    }
    static auto Train() { return Network::SendEnchantPlayerStat(ePlayerType::zoffle, 1); }
    static int Trained() { return FindHeld<PlayerEnchantInfo>(MyTeam().User(), ePlayerType::zoffle)->lv; }
    static bool ShowsMessage() { return AppManager::I().MsgPopup()->IsActive(); }
    static Shared<QuestInfo> MainQuest() { return FindHeld<QuestInfo>(MyTeam().User(), Const::MAIN_QUEST_GROUP_ID); }
    // On both sides.
    void SetMainQuest(int step, int64_t value) {
        // The client's entry is overwritten in place and not exchanged, so whoever holds a pointer
        // to it sees the new step.
        OnServer([&](Caller& caller) {
            auto quest = FindHeld<QuestInfo>(caller.user, Const::MAIN_QUEST_GROUP_ID);
            quest->step = step;
            quest->currentValue = value;
            *MainQuest() = *quest;
        });
    }
    std::string Differences() {
        while (mEngine->http->Pending()) Frame();
        // Quest counts may differ rightly, as the client counts some things itself and reports
        // them later.
        return DifferencesFrom(server, UserDataManager::I().user_id, {"userQuestInfo.questInfos.currentValue"});
    }
};

TEST_F(CatchUpTest, WhatALostReplyBroughtArrivesInTheSameSceneEvenIfSignInsAreLostToo) {
    OpenField();
    Give(gold, 100'000);
    // The scene, the user record and the gold entry are noted before the loss, to show afterwards
    // that they were updated and not replaced.
    Ref<GameSceneManager> scene = &Scene();
    auto* user = UserDataManager::I().userInfo.get();
    auto goldEntry = FindHeld<ResourceInfo>(*user, gold);
    int level = Trained();
    BigInteger power = user->total_power;
    user->IsBossBasicStage = true;

    Lose(EnchantPlayerStatReq::path);
    Lose(GetQuestInfoReq::path, 2);
    // The sign-in fails twice as well, so the client has to keep trying until one is answered.
    Lose(LoginReq::path, 2);
    Train();
    ASSERT_TRUE(CatchesUp());

    ASSERT_TRUE(scene);
    ASSERT_EQ(UserDataManager::I().userInfo.get(), user);
    EXPECT_EQ(server.Count(EnchantPlayerStatReq::path), 1) << "the lost call is not repeated";
    EXPECT_EQ(Trained(), level + 1);
    EXPECT_EQ(goldEntry->GetValue(), HaveOnServer(gold)) << "screens follow this entry";
    EXPECT_GT(user->total_power, power);
    EXPECT_TRUE(user->IsBossBasicStage) << "only the client knows this";
    EXPECT_FALSE(ShowsMessage());
    EXPECT_EQ(Differences(), "");
}

TEST_F(CatchUpTest, ATapDuringTheSignInWaitsForTheNewSessionAndIsRefusedInSilence) {
    OpenField();
    Give(gold, 100'000);
    int level = Trained();
    Lose(EnchantPlayerStatReq::path);
    Lose(LoginReq::path);
    Train();
    // The next calls must fall into the time before the client is level again, so this waits for a
    // login to reach the server and not for CatchesUp.
    ASSERT_TRUE(PlayUntil([&] { return server.Count(LoginReq::path) == 2; }));

    auto tap = Train(), doubleTap = Train();
    auto impossible = Network::SendLevelUpPlayer(-1, 1);
    ASSERT_TRUE(PlayUntil([&] { return tap.IsOver() && impossible.IsOver(); }));
    EXPECT_TRUE(tap);
    EXPECT_EQ(doubleTap.GetOutcome(), Network::Outcome::Dropped);
    EXPECT_EQ(impossible.GetOutcome(), Network::Outcome::Refused);
    // One level comes from the call whose reply was lost and one from the first tap; the dropped
    // double adds none.
    EXPECT_EQ(Trained(), level + 2);
    EXPECT_FALSE(ShowsMessage());

    impossible = Network::SendLevelUpPlayer(-1, 1);
    ASSERT_TRUE(PlayUntil([&] { return impossible.IsOver(); }));
    EXPECT_TRUE(ShowsMessage()) << "once the client has caught up, refusals are told again";
}

TEST_F(CatchUpTest, TheStoryGoesOnAfterALostClaim) {
    constexpr int stepWithStory = 13;
    OpenField();
    // The count is high enough for step 12 to be claimed, which takes the server to step 13.
    SetMainQuest(stepWithStory - 1, 1'000'000);
    OnServer([](Caller& caller) { caller.user.scenario = 2; });
    Lose(QuestRewardReq::path);
    // The query in Else tells the client of step 13 early, so the sign-in brings no change of step
    // that could set the story off. Its button must appear all the same.
    Network::SendQuestReward(Const::MAIN_QUEST_GROUP_ID, stepWithStory - 1, false, false).Else([] {
        // The new step arrives before the sign-in does.
        Network::SendGetQuestInfo();
    });
    ASSERT_TRUE(CatchesUp());
    ASSERT_EQ(MainQuest()->step, stepWithStory);
    EXPECT_TRUE(Until("btn_story"));
}

TEST_F(CatchUpTest, ALookAtTheClansCountsEvenIfItsReplyIsLost) {
    OpenField();
    SetMainQuest(181, 0);
    Lose(GetMyClanInfoReq::path);
    Network::SendGetMyClanInfo();
    ASSERT_TRUE(CatchesUp());
    // The look has counted once, neither lost with its reply nor counted twice.
    EXPECT_EQ(MainQuest()->currentValue, 1);
}

TEST_F(CatchUpTest, TheRewardOfAnAbsenceIsShownInTheBasicStageAndOutlastsTheNextSignIn) {
    Give(gold, 100'000);
    ASSERT_TRUE(Enter(eContentType::RazizBankStage));
    Protect();
    OnServer([](Caller& caller) {
        caller.user.userStageInfo.clear_stage_id = 1;
        // Both times move an hour back, so the next sign-in finds an absence of 3600 s, which the
        // popup shows as 01:00:00.
        caller.user.userStageInfo.basic_stage_reward_last = caller.user.last_login_date = caller.realm.Now() - 3600;
    });
    auto catchUp = [this] {
        Lose(EnchantPlayerStatReq::path);
        Train();
        return CatchesUp();
    };
    ASSERT_TRUE(catchUp());
    // Gives a popup that opens wrongly the time to do so; without the wait the check could pass
    // too early.
    Wait(0.5);
    EXPECT_FALSE(IsShown("IdleRewardPopup")) << "over the fight of a mode";
    Scene().ReturnToBasicStage();
    ASSERT_TRUE(Shows("ContentPopup"));
    Wait(0.5);
    Hand::Back();
    ASSERT_TRUE(Shows("IdleRewardPopup"));
    // This second sign-in follows an absence of moments only, and must not replace the hour in the
    // open popup.
    ASSERT_TRUE(catchUp());
    EXPECT_THAT(TextOf("IdleRewardPopup/txt_acc_time"), testing::HasSubstr("01:00:00"));
}

TEST_F(CatchUpTest, TheNoticesOfANewDayOpenOnce) {
    OpenField();
    Give(gold, 100'000);
    BeginNextDay();
    ASSERT_TRUE(Shows("InGameNoticePopup"));
    AppManager::I().CloseAllUI();

    Lose(EnchantPlayerStatReq::path);
    Train();
    ASSERT_TRUE(CatchesUp());
    // The flag of the day's first login is still set after the sign-in, so the notices stay closed
    // although it is there.
    ASSERT_TRUE(MyTeam().User().today_login);
    Wait(0.5);
    EXPECT_FALSE(IsShown("InGameNoticePopup"));
}

TEST_F(CatchUpTest, AModeKeepsItsPresetsUntilTheBasicStageTakesTheActiveOnes) {
    // Only preset 1 is given a title here, so attributes from titles tell whether that preset is
    // in force.
    auto counts = [] { return !UserDataManager::I().playerAttribute->Attrs(eStatSource::Titles).empty(); };
    OnServer([](Caller& caller) {
        HeldOrNew<TitlePreset>(caller.user, 1)->statInfos = {std::make_shared<TitleStatInfo>(TitleStatInfo{1, 101})};
        // Main preset 0 now points to preset 1 throughout, but so far only on the server.
        for (auto& info : FindHeld<MainPreset>(caller.user, 0)->infos) info->index = 1;
    });
    Give(gold, 100'000);
    auto catchUp = [this] {
        Lose(EnchantPlayerStatReq::path);
        Train();
        return CatchesUp();
    };
    ASSERT_TRUE(catchUp());
    // The client knows the changed presets by now, yet the basic stage goes on with the active
    // ones.
    EXPECT_FALSE(counts());
    ASSERT_TRUE(Enter(eContentType::RazizBankStage));
    EXPECT_TRUE(counts());
    ASSERT_TRUE(catchUp());
    // A sign-in in the middle of the mode must not bring the active presets back; that happens
    // only with the return below.
    EXPECT_TRUE(counts());
    Scene().ReturnToBasicStage();
    ASSERT_TRUE(ComesBack());
    EXPECT_FALSE(counts());
}

}  // namespace

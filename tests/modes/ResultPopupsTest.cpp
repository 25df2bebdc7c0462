/*
 * Shows the popups that end a mode or announce a season, without a fight. The tests of results
 * open an empty field first, and all popups are called directly through NetLinks, GlobalEvent or
 * AppManager. Time then passes in measured waits, between which the texts and the visibility of
 * named objects are read. Where a popup leads back to the basic stage, the test also checks when
 * it does so and what holds it up.
 */
#include "game/core/app/AppManager.h"
#include "game/core/ui/UIBase.h"
#include "game/net/NetLinks.h"
#include "game/records/calls/StageCalls.h"
#include "game/userdata/queries/ContentInfoExtension.h"
#include "tests/support/ModeFixture.h"

namespace {

using namespace testing;
using enum eContentType;

// The results are shown over an empty field of their mode.
class ResultPopupsTest : public ModeFixture {
protected:
    // The limit is short, so that a popup which would close by itself later doesn't pass for one
    // that has closed already.
    bool IsBack() { return ComesBack(0.6); }
};

TEST_F(ResultPopupsTest, AScoreCountsUpAndThenTakesThePlaceOfALowerBest) {
    OpenField(ZirevBigBossStage);
    auto rewards = std::make_shared<RewardResult>();
    for (auto type : {eSubTypeResource::gold, eSubTypeResource::diamond})
        rewards->addStackReward.resourceInfos.push_back(std::make_shared<ResourceInfo>(ResourceInfo{type, 50}));
    // After the rewards come this run's level and score, 3 and 900, and then the best ones, 2 and
    // 500.
    NetLinks::ShowContentResult({ZirevBigBossStage, true, rewards, 3, 900, 2, 500});
    Wait(0.5);
    // At 0.5 seconds the count is still below 500, so the old best has to stand; by 2.2 seconds it
    // has reached 900 and replaced it.
    EXPECT_THAT(std::stoi(TextOf("txt_cur_score")), AllOf(Gt(400), Lt(500)));
    EXPECT_EQ(TextOf("txt_best_score"), "500");
    EXPECT_THAT(TextOf("txt_best_level"), testing::HasSubstr("level 2"));
    EXPECT_FALSE(IsShown("obj_score/obj_new"));
    Wait(1.7);
    EXPECT_EQ(TextOf("txt_cur_level"), "This run (level 3)");
    EXPECT_EQ(TextOf("txt_cur_score"), "900");
    EXPECT_EQ(TextOf("txt_best_score"), "900");
    EXPECT_THAT(TextOf("txt_best_level"), testing::HasSubstr("level 3"));
    EXPECT_TRUE(IsShown("obj_score/obj_new"));
    Photograph("result_score");

    // Neither an equal score is a record, nor one that the server hasn't got.
    for (auto [score, unreported] : {std::pair{500, false}, {900, true}}) {
        NetLinks::ShowContentResult(
            {.type = ClanRaidBigBossStage, .curScore = score, .bestScore = 500, .unreported = unreported});
        // The popup must outlast 9.5 seconds in both rounds, so the second call has to start its
        // time anew. After the last round it goes by itself within 1.2 more.
        Wait(9.5);
        EXPECT_EQ(TextOf("txt_cur_level"), "This run");
        EXPECT_EQ(TextOf("txt_best_score"), "500");
        EXPECT_EQ(IsShown("txt_unreported"), unreported);
        EXPECT_FALSE(IsShown("obj_score/obj_new") || IsShown("obj_failed") || IsShown("obj_reward"));
    }
    Photograph("result_unreported");
    EXPECT_TRUE(ComesBack(1.2));
}

TEST_F(ResultPopupsTest, OnlyModesWithASwitchOfTheirOwnRetry) {
    std::vector<std::pair<eContentType, int>> asked;
    GlobalEvent::ChangeContent.Add(listener, [&](eContentType type, int tid, bool, bool) {
        asked.push_back({type, tid});
    });
    OpenField(PuzzleStage);
    // Those without one share the key that has no name.
    ContentInfoExtension::SetAutoTry(PuzzleStage, true);
    // With a ticket at hand, a missing retry can't be put down to the lack of one.
    Give(eSubTypeResource::ticket_content_type6, 1);
    NetLinks::ShowContentResult({.type = PuzzleStage, .clear = true});
    ASSERT_TRUE(Tap("btn_close"));
    EXPECT_TRUE(IsBack());
    EXPECT_THAT(asked, ElementsAre(Pair(BasicStage, 1)));
}

TEST_F(ResultPopupsTest, APromotionHasFiveSecondsToItselfAndItsFailureNone) {
    OpenField(PromotionBigBossStage);
    NetLinks::ShowPromotion(4);
    Wait(4.5);
    // Neither CloseUI nor the back key may cut the promotion short.
    AppManager::I().GetOpenUI("01_Contents/UI/Dungeon/RES/Bundle/ClearPromotionPopup")->CloseUI();
    EXPECT_FALSE(Sees("btn_close"));
    EXPECT_FALSE(IsBack());
    Hand::Back();
    EXPECT_FALSE(IsBack());
    Photograph("promotion_won");
    ASSERT_TRUE(Tap("btn_close"));
    EXPECT_TRUE(IsBack());
    EXPECT_FALSE(IsShown("ClearPromotionPopup"));

    OpenField(PromotionBigBossStage);
    NetLinks::ShowPromotion(0);
    Wait(0.3);
    EXPECT_TRUE(IsShown("ClearPromotionPopup/obj_failed"));
    EXPECT_TRUE(Sees("btn_close"));
    Photograph("promotion_lost");
    // Nothing is pressed: the failure leads back by itself, at most 4.8 seconds after it was
    // shown.
    Wait(3.5);
    EXPECT_TRUE(ComesBack(1));
}

TEST_F(ResultPopupsTest, TheArenasResultStaysUntilTheServerLetsThePlayerBack) {
    OpenField(PvpStage);
    Give(eSubTypeResource::pvp_point, 640);
    GlobalEvent::PvpStageResultFlowUI(false, 12, 8);
    EXPECT_TRUE(IsShown("obj_lose"));
    EXPECT_THAT(TextOf("txt_score_add"), HasSubstr(">-8<"));
    GlobalEvent::PvpStageResultFlowUI(true, 12, 15);
    // The score is what the player holds, 640; the 15 points stand beside it and aren't added.
    EXPECT_EQ(TextOf("PvpStageResultPopup/txt_score"), "640");
    EXPECT_THAT(TextOf("txt_score_add"), HasSubstr(">+15<"));
    Wait(0.6);
    Photograph("arena_won");

    Silence(BasicStageEnterReq::path);
    EXPECT_FALSE(ComesBack(8));
    EXPECT_TRUE(IsShown("PvpStageResultPopup"));
    Mend(BasicStageEnterReq::path);
    EXPECT_TRUE(ComesBack(4));
    EXPECT_FALSE(IsShown("PvpStageResultPopup"));
}

TEST_F(ResultPopupsTest, TheSeasonsBannerGoesByItselfAndTheArenasTakesNoPresses) {
    for (std::string name : {"SeasonRankStartPopup", "PVPStartPopup"}) {
        AppManager::I().OpenUI("01_Contents/UI/Dungeon/RES/Bundle/" + name, false, UIRootLayer::Bottom);
        Wait(0.6);
        Photograph(name);
        EXPECT_TRUE(Sees("btn_zoom_in"));
        Wait(0.7);
        // After 1.3 seconds the season's banner is gone and the arena's still stands.
        EXPECT_EQ(IsShown(name), name == "PVPStartPopup");
    }
}

}  // namespace

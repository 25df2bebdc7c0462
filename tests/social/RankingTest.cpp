/*
 * Plays the ranking popup against the test's server and checks what its texts show, which objects
 * are visible and how many calls were made. Tests shape the boards in two ways: ChangeLists
 * rewrites list replies on their way out, and Change or ClearStage alters the player's record on
 * the server. The reward bands are tested apart from the popup, with rows made by hand.
 */
#include "game/core/ui/LoadingUIChecker.h"
#include "game/core/ui/UIBase.h"
#include "game/records/calls/AccountCalls.h"
#include "game/records/calls/RankCalls.h"
#include "game/tables/RankTables.h"
#include "game/ui/social/ranking/RankRewardViewer.h"
#include "server/social/Neighbours.h"
#include "tests/support/GrowthScreenFixture.h"

using testing::HasSubstr;
using testing::Not;

namespace {

const std::string popup = "01_Contents/UI/Ranking/RES/Bundle/RankingPopup";

class Rankings : public GrowthScreenFixture {
protected:
    void SetUp() override {
        GrowthScreenFixture::SetUp();
        // The boards need other players too: the first test looks for a fourth rank.
        server.With(GrowNeighbours);
    }
    // Decodes the list, lets the test change it and encodes it again. The body is written last, so
    // a change to reply.body itself would be lost, while delay and hangUp stay. A later call for
    // this path replaces the earlier one.
    void ChangeLists(std::function<void(RankListRes&, HttpServer::Reply&)> change) {
        server.Spoil(RankListReq::path, [change](HttpServer::Reply& reply) {
            auto list = FromJson<RankListRes>(reply.body);
            change(list, reply);
            reply.body = ToJson(list);
        });
    }
    void ClearStage(int tid) {
        // The daily reward is chosen by this stage, so a test sets it without playing.
        Change([&](Caller& caller) { caller.user.userStageInfo.clear_stage_id = tid; });
    }
};

}  // namespace

TEST_F(Rankings, TheFirstThreeWearMedalsAndATapOpensAProfile) {
    Open(popup);
    // The brackets tie the match to a whole text, so "14위" would not pass for "4위". Rank 3 must be
    // missing as text because a medal stands there.
    EXPECT_THAT(TextOf("scrollView"), testing::AllOf(HasSubstr(">4위<"), Not(HasSubstr(">3위<"))));
    EXPECT_THAT(TextOf("myRankingSlot"), HasSubstr(User().nick));

    const std::string profileCall = SelectTargetUserInfoReq::path;
    Press("myRankingSlot");
    ASSERT_TRUE(Shown("PlayerUserInfoPopup"));
    // The own profile opens without asking the server; somebody else's, below, costs one call.
    EXPECT_EQ(server.Count(profileCall), 0);
    Shown("PlayerUserInfoPopup")->Call("CloseUI");
    // Gives the first popup time to go, so that the next check can't find it in place of the new
    // one.
    Wait(0.4);
    Press("RankingSlot");
    EXPECT_TRUE(Shown("PlayerUserInfoPopup"));
    EXPECT_EQ(server.Count(profileCall), 1);
}

TEST_F(Rankings, ALateReplyDoesNotReplaceTheBoardThatWasAskedForLast) {
    Object& screen = Open(popup);
    ChangeLists([](RankListRes& list, HttpServer::Reply& reply) {
        // Writes the board's type into its first name, so that the screen's text tells which reply
        // it shows.
        list.rankInfos.at(0)->nick = NameOf(list.rankType);
        // Holds back the board asked for first, so that its reply comes in after the second one's.
        if (list.rankType == eRankType::user_lv) reply.delay = std::chrono::milliseconds(200);
    });
    screen.Call("RankingShortcut", std::to_string(int(eRankType::user_lv)));
    screen.Call("RankingShortcut", std::to_string(int(eRankType::power)));
    Settle();
    Steps(2);
    EXPECT_THAT(TextOf("scrollView"), testing::AllOf(HasSubstr("power"), Not(HasSubstr("user_lv"))));
}

TEST_F(Rankings, AnEmptyBoardSaysSoAndAFailedOneTakesItsCoverOff) {
    // Set before the popup opens, so that its very first board is already empty.
    ChangeLists([](RankListRes& list, auto&) { list.rankInfos.clear(), list.myRankInfo = nullptr; });
    Open(popup);
    EXPECT_TRUE(Shown("obj_no_rank"));
    EXPECT_FALSE(Shown("myRankingSlot"));
    Photograph("ranking-empty");

    Scope watching;
    bool isCovered = false;
    LoadingUIChecker::ActiveLoadingGlobalUIEvent.Add(watching, [&](bool isActive) { isCovered = isActive; });
    // The first time only one reply is lost.
    for (int lost : {1, 2}) {
        SCOPED_TRACE(lost);
        // The count lives on inside the stored function: with 1, the first reply is dropped and
        // the second gets through; with 2, both are dropped.
        ChangeLists([left = lost](auto&, HttpServer::Reply& reply) mutable { reply.hangUp = left-- > 0; });
        Press(lost == 1 ? "tab_level" : "tab_power");
        EXPECT_FALSE(isCovered);
        EXPECT_FALSE(Shown("obj_no_rank"));
        // After one loss the repeated call still fills the board. After two the call has failed:
        // the own slot is gone, and the board must not claim to be empty either.
        EXPECT_EQ(Shown("myRankingSlot") != nullptr, lost == 1);
    }
}

TEST_F(Rankings, BandsOfRanksAreLabelledAndTheOwnOneIsMarked) {
    Object& table = ShowFile("content/01_Contents/UI/Ranking/RES/Bundle/RankRewardViewer.xml");
    table.Get<RectTransform>()->width = table.Get<RectTransform>()->height = 500;
    Records<tc_rank_reward> rows;
    // Three kinds of label: a band of one rank shows "5", a closed one "6-999998", and the one
    // from 999999 on shows no upper end.
    for (auto [first, last] : {std::pair(5, 5), {6, 999998}, {999999, 9999999}})
        rows.push_back(std::make_shared<tc_rank_reward>(tc_rank_reward{.RANK_MIN = first, .RANK_MAX = last}));
    table.Get<RankRewardViewer>()->SetBands(rows, 5);
    Steps(2);
    EXPECT_EQ(TextOf("scrollView"), "5 6-999998 999999-");
    ASSERT_TRUE(Shown("obj_own"));
    // The mark sits inside its row, so the row's label is found by way of the parent. Rank 5
    // belongs to the band 5 to 5.
    EXPECT_EQ(Shown("obj_own")->Parent()->GetBelow<Text>()->text, "5");
}

TEST_F(Rankings, TheDailyRewardIsPaidOnceForTheBracketOfTheHighestStage) {
    Open(popup);
    Press("toggleStageDaily");
    Press("btn_reward");
    EXPECT_THAT(TextOf(), HasSubstr("스테이지를 클리어하여야"));
    EXPECT_FALSE(Shown("img_active"));

    ClearStage(40);  // the last stage of the second bracket
    Steps(2);
    EXPECT_TRUE(Shown("img_active"));
    EXPECT_FALSE(Shown("obj_ads"));
    auto before = Have(eSubTypeResource::diamond);
    Press("btn_reward");
    // Compares with the amount held before, so what the player starts with doesn't matter.
    EXPECT_EQ(Have(eSubTypeResource::diamond) - before, 250);
    EXPECT_TRUE(Shown("obj_ads"));

    // Calls the handler past the button, to show that a second claim is turned down even when it
    // gets that far.
    Shown("daily")->Call("OnClickSendBasicStageDailyRankReward");
    Steps(2);
    EXPECT_THAT(TextOf(), HasSubstr("오늘 보상은 이미 획득했습니다."));
}

TEST_F(Rankings, TheTextsFit) {
    // Both pictures below are taken with this stage and the reward flag set, so the changes come
    // before the popup opens.
    ClearStage(130);
    Change([](Caller& caller) { caller.user.userStageInfo.daily_stage_reward_flag = true; });
    LookAt("ranking", [&]() -> Object& { return Open(popup); });
    LookAt("ranking-daily", [&]() -> Object& {
        Object& screen = Open(popup);
        Press("toggleStageDaily");
        return screen;
    });
}

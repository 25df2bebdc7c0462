/*
 * Checks the season pass popup: claiming free and paid rewards, buying a pass, the change of month
 * and the hiding of finished categories. Tests prepare stages and progress on the account, open
 * the popup and press its slots and tabs by name. Results are read both from the screen and from
 * the claimed steps in the user data, which keep the order of claiming.
 */
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "game/core/app/AppManager.h"
#include "game/tables/AttendanceTables.h"
#include "game/tables/ConstTables.h"
#include "tests/shop/ShopFixture.h"

using testing::ElementsAre;
using testing::HasSubstr;
using namespace std::chrono_literals;

namespace {

class SeasonPassScreen : public ShopFixture {
protected:
    Object& OpenPasses() {
        Object& screen = Open("01_Contents/UI/SeasonPass/RES/Bundle/SeasonPassPopup");
        Wait(0.4);
        return screen;
    }
    // Presses what opens a reward popup or a message, and closes that.
    void Take(const std::string& name) {
        // The reward or message has to be closed before the next press, as it lies above the pass
        // screen.
        Press(name);
        AppManager::I().CloseUILast();
        Wait(0.4);
    }
    auto Progress(int tid) { return FindHeld<UserSeasonPassInfo>(User(), tid); }
    bool CanClaimAll() { return Shown("btn_rewardall")->Get<Button>()->interactable; }
};

}  // namespace

TEST_F(SeasonPassScreen, ReachedLevelsAreClaimedAndThePaidSideOpensWithThePass) {
    ClearStage(12);
    OpenPasses();
    EXPECT_EQ(TextOf("txt_my_point"), "2-2");
    // Only the last of these may reach the server: level 3 hasn't been reached with stage 2-2, and
    // the paid side needs the pass. That makes one request for three presses.
    for (auto* name : {"level_3/freeRewardSlot", "level_1/paidRewardSlot", "level_2/freeRewardSlot"}) Take(name);
    EXPECT_EQ(server.Count("api/v1/Common/SeasonPassReward"), 1);
    EXPECT_TRUE(CanClaimAll());
    Take("level_1/freeRewardSlot");
    // Level 2 was claimed before level 1, and the list keeps that order.
    EXPECT_THAT(Progress(1)->rewarded_free_reward_step, ElementsAre(2, 1));
    EXPECT_FALSE(CanClaimAll());
    EXPECT_FALSE(Shown("obj_pipmark"));

    EXPECT_EQ(TextOf("btn_buy"), "무료");
    Take("btn_buy");
    EXPECT_FALSE(Shown("btn_buy"));
    EXPECT_TRUE(Shown("obj_pipmark"));
    Take("btn_rewardall");
    // Claiming all takes only what is open and unclaimed. Both free steps are gone already, so the
    // two paid ones follow in ascending order.
    EXPECT_THAT(Progress(1)->rewarded_paid_reward_step, ElementsAre(1, 2));
    EXPECT_FALSE(CanClaimAll());
}

TEST_F(SeasonPassScreen, AWaveKeepsTheChosenPassAndItsScrollPosition) {
    OpenPasses();
    Press("tab_pass_2");
    auto* levels = Shown("scrollView")->Get<ScrollView>();
    levels->ScrollTo({500, 0});
    Wave();
    EXPECT_EQ(levels->Offset().x, 500);
    Press("btn_buy");
    // The message also proves that the second pass is still chosen after the refresh, since it is
    // the one that requires an earlier pass.
    EXPECT_THAT(TextOf(), HasSubstr("이전 패스를 구입해야만 구매할 수 있습니다."));
}

TEST_F(SeasonPassScreen, ANewMonthStartsTheOpenPassOver) {
    Change([](Caller& caller) { FindHeld<UserSeasonPassInfo>(caller.user, 5)->pass_point = 25; });
    OpenPasses();
    Press("tab_month");
    std::string period = TextOf("txt_date");
    EXPECT_THAT(period, testing::MatchesRegex("이벤트 기간 : ~....-..-.. 까지"));
    EXPECT_EQ(TextOf("txt_my_point"), "25");
    // No month is longer than 31 days, so this reaches the next one from any date.
    Pass(31 * 24h);
    EXPECT_EQ(TextOf("txt_name"), "모험 패스");
    // Comparing the texts works as comparing dates, because both have the same fixed form with the
    // year first.
    EXPECT_GT(TextOf("txt_date"), period);
    EXPECT_EQ(TextOf("txt_my_point"), "0");
    EXPECT_FALSE(CanClaimAll());
}

TEST_F(SeasonPassScreen, FinishedCategoriesHideWhereTheTablesAskForIt) {
    Change([](Caller& caller) {
        for (auto& level : TableMgr::GetAllList<tc_season_pass_reward>()) {
            // Passes 1 and 2 make up the stage category here; every step of both sides is marked
            // as claimed, so nothing is left to take.
            if (level->PASS_TID > 2) continue;
            auto progress = FindHeld<UserSeasonPassInfo>(caller.user, level->PASS_TID);
            progress->rewarded_free_reward_step.push_back(level->REWARD_STEP);
            progress->rewarded_paid_reward_step.push_back(level->REWARD_STEP);
        }
    });
    OpenPasses();
    EXPECT_TRUE(Shown("tab_stage"));
    // Finishing a category isn't enough: it stays visible until this constant is set. Then the
    // screen has to move on to the next category by itself.
    TableMgr::Put<tc_const>({{"sp_hide", 0, 1}});
    Wave();
    EXPECT_FALSE(Shown("tab_stage"));
    EXPECT_EQ(TextOf("txt_name"), "레벨 패스 I");
    // The row is copied out before the table is replaced. With only the finished first pass left,
    // there is no category to show and the closing message takes its place.
    TableMgr::Put<tc_season_pass>({*TableMgr::Get<tc_season_pass>(1)});
    Wave();
    EXPECT_TRUE(Shown("getAllSeasonPassReward"));
}

TEST_F(SeasonPassScreen, ItClosesWhenTheServerRefuses) {
    server.Spoil("api/v1/Common/GetSeasonPassInfo", [](auto& reply) { reply.body = R"({"result":-2100})"; });
    // The refusal must also take away the loading cover, or it would go on blocking the lobby.
    EXPECT_FALSE(OpenPasses().IsActive());
    EXPECT_FALSE(Shown("objLoadingBlurUI"));
}

TEST_F(SeasonPassScreen, ItsTextsFit) {
    ClearStage(22);
    Change([](Caller& caller) {
        FindHeld<UserSeasonPassInfo>(caller.user, 1)->rewarded_free_reward_step = {1, 2};
        caller.user.billingInfo.active_season_pass_tids = {5};
    });
    LookAt("pass", [&]() -> Object& { return OpenPasses(); });
    LookAt("pass-month", [&]() -> Object& {
        Object& screen = OpenPasses();
        Press("tab_month");
        return screen;
    });
}

// A new player's first week, by the game's own rules and means.
#include "game/tables/QuestTables.h"
#include "game/userdata/client/UserDataManager.h"
#include "server/social/Neighbours.h"
#include "tests/week/WeekFixture.h"

using namespace std::chrono_literals;
using testing::AllOf, testing::Ge, testing::Le;

namespace {

class WeekTest : public WeekFixture {
protected:
    const tc_quest& MainQuest() { return Row<tc_quest>(Const::MAIN_QUEST_GROUP_ID, MainStep()); }
    void Finish(const Network::SentCall& call, int line) override {
        Await(call);
        EXPECT_NE(call.Result(), eResult::unknown_error) << "the call in line " << line;
    }
};

TEST_F(WeekTest, ThePlayerGetsOnEveryDayAndTheClientKeepsUp) {
    server.With([](Realm& realm) {
        // A Tuesday noon; a month begins after the third day, and a week after the sixth.
        auto start = std::chrono::sys_days(std::chrono::year(2030) / 1 / 29) + 12h;
        realm.operation.clockAhead += start.time_since_epoch() / 1s - realm.Now();
        GrowNeighbours(realm);
    });
    SignIn("noa");
    int step = 0;
    for (int day = 1; day <= 8; ++day) {
        SCOPED_TRACE(fmt::format("day {}", day));
        Play(day == 1 ? 80 : 30);
        EXPECT_EQ(Differences(), "");
        if (day == 1) EXPECT_THAT(ClearedStage(), AllOf(Ge(40), Le(100)));
        // After the guide it catches up with him, and then asks for a stage that may take longer than a day.
        bool asksForStage = MainQuest().ACTION_TYPE == eQuestActionType::특정스테이지클리어하기;
        EXPECT_TRUE(MainStep() > step || asksForStage) << "the main quest is stuck at step " << step;
        step = MainStep();

        // He stays on over some midnights, and comes back after others.
        Pass(24h);
        if (day % 3 != 0) SignIn("noa");
        // The season's screen asks for its record when it opens.
        EXPECT_EQ(Differences({"userSeasonRankInfo"}), "") << "after midnight";
    }
    EXPECT_THAT(ClearedStage(), AllOf(Ge(100), Le(200))) << "a week's income pays for too little, or for too much";
    for (auto& part : TableMgr::GetAllList<tc_unlock>()) {
        EXPECT_TRUE(tc_unlock::IsOpen(part->CONTENTS_TYPE, User())) << part->NAME;
    }
    EXPECT_NE(UserDataManager::I().MyClanUid, 0);
    EXPECT_EQ(Errors(mLog), "");
}

}  // namespace

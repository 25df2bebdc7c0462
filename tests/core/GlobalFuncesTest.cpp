/*
 * Checks helpers used all over the game: size texts, camera shakes, critical tiers, the store page
 * and the names of animator states. Their effects are read from return values, from an event or
 * from the log.
 */
#include "game/core/app/GlobalFunces.h"

#include "game/core/app/AnimatorId.h"
#include "game/core/app/GlobalEvent.h"
#include "tests/support/AppFixture.h"

using testing::ElementsAre;

class GlobalFuncesTest : public AppFixture {};

TEST_F(GlobalFuncesTest, WritesSizesForPeople) {
    std::pair<int64_t, std::string> cases[] = {
        {-5, "0 Bytes"},
        {0, "0 Bytes"},
        {1023, "1023 Bytes"},
        {1024, "1 KB"},
        {1536, "1.5 KB"},
        {1049, "1.02 KB"},
        {1024 * 1024, "1 MB"},
        {1024 * 1024 * 1024, "1 GB"},
        {5000000000000, "4656.61 GB"},
    };
    for (auto& [bytes, text] : cases) EXPECT_EQ(GlobalFunces::GetFileSize(bytes), text);
}

TEST_F(GlobalFuncesTest, ShakesTheCameraAsFarAsItUnderstands) {
    Open();
    Scope life;
    std::vector<std::vector<float>> shakes;
    GlobalEvent::CamShake.Add(life, [&](auto& numbers) { shakes.push_back(numbers); });
    // Reading stops at the x, which loses the 3 as well. The text x alone still raises the event,
    // with an empty list; with the setting off none is raised, hence two entries.
    GlobalFunces::CamShake("0.2;0.5;x;3");
    GlobalFunces::CamShake("x");
    mEngine->settings->SetInt("IsShakeCam", 0);
    GlobalFunces::CamShake("1");
    EXPECT_THAT(shakes, ElementsAre(ElementsAre(0.2f, 0.5f), ElementsAre()));
}

TEST_F(GlobalFuncesTest, CriticalTiersNeedAllThoseBelow) {
    EXPECT_EQ(GlobalFunces::GetHighestCritical({100, 100, 100, 100, 100, 100, 100, 100}), 8);
    // The third tier is 0, so counting stops at 2 whatever the higher ones hold.
    EXPECT_EQ(GlobalFunces::GetHighestCritical({100, 100, 0, 100, 100, 100, 100, 100}), 2);
}

TEST_F(GlobalFuncesTest, OpensThePageOfTheStoreThatSoldTheGame) {
    Start();
    GlobalFunces::GoStore();
    EXPECT_TRUE(mLog.Has(LogLevel::Error, "market url null -1"));
    AppVersion::mVenderType = VenderType::Google;
    GlobalFunces::GoStore();
    EXPECT_TRUE(mLog.Has(LogLevel::Info, "opening https://google.example/game"));
    EXPECT_EQ(GlobalFunces::GetVersionText(), "v1.0.0 (45)_(B)_Shipping_KR");
}

TEST(AnimatorIdTest, NamesTheFirstConstantOfAState) {
    // The result is the name of a constant, not the text that was hashed, and an unknown hash
    // gives an empty one.
    EXPECT_EQ(AnimatorId::GetHashToName(StateHash("Mob_ATTACK")), "MONSTER_ATK_1");
    EXPECT_EQ(AnimatorId::GetHashToName(StateHash("ZOFFLE_DEATH_ANI")), "ZOFFLE_DEAD_ANI");
    EXPECT_EQ(AnimatorId::GetHashToName(1), "");
    EXPECT_EQ(GlobalConstants::AnimatorId::GetHashToName(-1), "NONE");
}

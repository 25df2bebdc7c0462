// The endless stage, and what every run does by itself.
#include "engine/math/Random.h"
#include "game/battle/stats/PlayerAttributeController.h"
#include "game/battle/units/effects/FxDropItem.h"
#include "game/core/assets/MonoPoolMgr.h"
#include "game/net/NetLinks.h"
#include "game/records/calls/StageCalls.h"
#include "game/tables/StageTables.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/ContentInfoExtension.h"
#include "tests/support/BattleFixture.h"

using enum eContentType;
using testing::ElementsAre;

namespace {

class StageTest : public BattleFixture {
protected:
    void SetUp() override {
        BattleFixture::SetUp();
        auto note = [this](std::string what) { return [this, what] { story.push_back(what); }; };
        GlobalEvent::OpenStageClearFlowUI.Add(listener, note("clear"));
        GlobalEvent::OpenStageFirstClearFlowUI.Add(listener, note("first clear"));
        GlobalEvent::OpenStageFailedUI.Add(listener, [this](bool open) {
            if (open) story.push_back("failed");
        });
        GlobalEvent::RefreshStageInfoUI.Add(listener, [this](eContentType type, int tid) {
            story.push_back(fmt::format("{} {}", type == BasicStage ? "stage" : "content", tid));
        });
        GlobalEvent::RefreshTryStage.Add(listener, [this](bool isOn) { tryStage = isOn; });
    }
    // Plays until so many things have happened.
    bool Follow(size_t count) {
        return PlayUntil([&] { return story.size() >= count; }, 200);
    }
    static void SetAll(BigInteger UnitStat::*field, BigInteger value) {
        for (Player* hero : MyTeam().Heroes()) hero->GetUnitStat().*field = value;
    }
    static UserStageInfo& Stages() { return MyTeam().User().userStageInfo; }

    std::vector<std::string> story;
};

TEST_F(StageTest, WavesAndTheBossLeadToTheSameStageOrToTheNext) {
    auto row = TableMgr::Get<tc_stage>(1);
    std::vector<int> banners;
    int kills = 0;
    GlobalEvent::OpenStageWaveInfoFlowUI.Add(listener, [&](int wave) { banners.push_back(wave); });
    GlobalEvent::MonsterKillEvent.Add(listener, [&](int count) { kills += count; });
    ASSERT_TRUE(Follow(1));
    EXPECT_THAT(banners, ElementsAre(2, 3, 0)) << "the first has been shown with the start";
    EXPECT_EQ(kills, std::reduce(row->WAVE.begin(), row->WAVE.end()) + 1);
    EXPECT_EQ(Stages().clear_stage_id, 1);

    float clock = Scene().CurStageCtrl()->RemainLimit();
    EXPECT_TRUE(World::I().Find<FxDropItem>());
    Wait(2.3);
    EXPECT_FALSE(World::I().Find<FxDropItem>()) << "the butler has them";
    EXPECT_EQ(Scene().CurStageCtrl()->RemainLimit(), clock);

    ASSERT_TRUE(Follow(2));
    tryStage = true;
    ASSERT_TRUE(Follow(4));
    EXPECT_THAT(story, ElementsAre("first clear", "stage 1", "clear", "stage 2"));
    EXPECT_EQ(Stages().cur_stage_id, 2);
}

TEST_F(StageTest, FallenHeroesAndTheClockLeadOneStageBack) {
    tryStage = true;
    ASSERT_TRUE(Follow(2));
    MyTeam().SetAllDie();
    ASSERT_TRUE(Follow(4));
    EXPECT_FALSE(tryStage);
    EXPECT_FALSE(MyTeam().IsAllDead());

    SetAll(&UnitStat::attack, 0);
    SetAll(&UnitStat::curHp, 1'000'000);
    ASSERT_TRUE(Follow(5));
    EXPECT_EQ(Scene().CurStageCtrl()->RemainLimit(), 0);
    ASSERT_TRUE(Follow(6));
    EXPECT_THAT(story, ElementsAre("first clear", "stage 2", "failed", "stage 1", "failed", "stage 1"));
    EXPECT_EQ(server.Count(BasicStageRewardReq::path), 1);
}

TEST_F(StageTest, AServerThatRefusesOrIsAwayOnlyDelaysTheNextStage) {
    expectsErrors = true;
    auto refuse = [](HttpServer::Reply& reply) { reply.body = R"({"result":-1})"; };
    server.Spoil(BasicStageRewardReq::path, refuse);
    server.Spoil(BasicStageEnterReq::path, refuse);
    ASSERT_TRUE(PlayUntil([&] { return server.Count(BasicStageEnterReq::path) == 2; }, 200));
    server.Stop();
    Wait(7);
    server.Start();
    server.Spoil(BasicStageEnterReq::path, nullptr);
    ASSERT_TRUE(Follow(1));
    EXPECT_THAT(story, ElementsAre("stage 1")) << "a clear that the server hasn't confirmed isn't shown";
}

TEST_F(StageTest, ANewPlayerIsLeftInPeaceUntilHeHasSteered) {
    auto quest = MyTeam().MainQuest();
    quest->step = 2;
    quest->currentValue = 0;
    Scene().MoveStage(1);
    Wait(1);
    float clock = Scene().CurStageCtrl()->RemainLimit();
    Wait(5);
    EXPECT_TRUE(Scene().monsters.GetAllMonsters().empty());
    EXPECT_EQ(Scene().CurStageCtrl()->RemainLimit(), clock);

    MyTeam().MainQuest()->currentValue = 1;
    EXPECT_TRUE(PlayUntil([] { return Scene().monsters.AnyStands(); }, 2));
}

TEST_F(StageTest, WhateverBreaksEndsInTheBasicStage) {
    expectsErrors = true;
    Scene().MoveStage(9999);
    ASSERT_TRUE(Follow(2));
    EXPECT_TRUE(mLog.Has(LogLevel::Error, "tc_stage has no row 9999"));

    ASSERT_TRUE(PlayUntil([] { return !Scene().IsChangeContent(); }));
    GlobalEvent::ChangeContent(eContentType(77), 1, true, false);
    GlobalEvent::ChangeContent(BasicStage, 5, true, false);
    ASSERT_TRUE(Follow(3));
    EXPECT_THAT(story, ElementsAre("stage 9999", "stage 1", "stage 1")) << "a second request meanwhile is dropped";
    EXPECT_TRUE(PlayUntil([] { return Scene().monsters.AnyStands(); }, 3));
    EXPECT_EQ(MyTeam().Units().size(), 5u);
}

// One monster to beat.
struct SmallRun : StageCtrlBase {
    void SetUp(int) override {}
    Task<> Intro() override { co_await Delay(1000); }
    Task<> Fight() override {
        if (hp == 0) throw std::runtime_error("no fight today");
        Spawn({.tid = 101, .pos = {0, -98}, .hp = hp});
        co_await Beaten();
    }
    int hp = 0;
};

TEST_F(StageTest, EveryEndOfAModeShowsItsResultOrLeadsBack) {
    expectsErrors = true;
    std::string result;
    NetLinks::ShowContentResult.Add(listener, [&](auto& shown) { result += shown.clear ? "won" : "lost"; });
    auto answer = [this](std::string body) {
        return [=, this] { server.Spoil(RewardContentReq::path, [body](auto& reply) { reply.body = body; }); };
    };
    struct Case {
        const char* name;
        int hp;
        std::function<void()> during;
        std::string result;
    };
    const Case cases[] = {
        {"cleared", 1, answer(R"({"result":0})"), "won"},
        {"refused", 1, answer(R"({"result":-1})"), ""},
        {"unanswered", 1, answer("<html>"), ""},
        {"fallen", 1'000'000, [] { MyTeam().SetAllDie(); }, "lost"},
        {"left", 1'000'000, [] { GlobalEvent::ExitContent(); }, ""},
        {"broken", 0, [] {}, ""},
    };
    for (auto& test : cases) {
        SCOPED_TRACE(test.name);
        result.clear();
        auto run = std::make_shared<SmallRun>();
        run->hp = test.hp;
        Scene().StartRun(run, JJMedicineStage, 1);
        float limit = run->RemainLimit();
        Wait(0.9);
        EXPECT_EQ(Hero(ePlayerType::zoffle).GetFSMState(), PlayerFSMState::Pause);
        EXPECT_EQ(run->RemainLimit(), limit);
        EXPECT_FALSE(GlobalEvent::IsPossibleChangeContent());
        Wait(0.15);
        test.during();
        ASSERT_TRUE(PlayUntil([&] { return run->IsOver(); }));
        // Too late.
        GlobalEvent::ExitContent();
        Wait(5);
        EXPECT_EQ(result, test.result);
        EXPECT_EQ(Scene().CurContent(), test.result.empty() ? BasicStage : JJMedicineStage);
    }
}

TEST_F(StageTest, TheFoesOfALeftFightStayUntilTheCurtainFalls) {
    auto run = std::make_shared<SmallRun>();
    run->hp = 1'000'000;
    Scene().StartRun(run, JJMedicineStage, 1);
    Wait(1.1);
    bool isCovered = false;
    GlobalEvent::MoveContentPlay.Add(listener, [&](auto&&...) { isCovered = true; });
    GlobalEvent::ExitContent();
    ASSERT_TRUE(PlayUntil([&] { return isCovered || !Scene().monsters.AnyStands(); }));
    EXPECT_TRUE(isCovered);
}

TEST_F(StageTest, AContentFightsWithItsOwnHeroesAndPresetsWhateverIsActive) {
    UserInfoClient& user = MyTeam().User();
    // Each of these presets has a stat of its own.
    const std::pair<int, int> lines[] = {{1, 101}, {3, 102}, {4, 103}};
    for (auto [preset, stat] : lines) {
        Records<TitleStatInfo> one{std::make_shared<TitleStatInfo>(TitleStatInfo{1, stat})};
        Hold(user, std::make_shared<TitlePreset>(TitlePreset{preset, one}));
    }
    auto countedLine = [] {
        auto& stats = UserDataManager::I().playerAttribute->Attrs(eStatSource::Titles);
        return stats.size() == 1 ? stats.begin()->first : eUserStatType::none;
    };
    user.userTitleInfo.activePresetID = 1;
    EXPECT_EQ(countedLine(), eUserStatType::attack_h);
    BigInteger power = user.total_power;
    ContentInfoExtension::SetPreset(LimitDungeonPelmora, 3);
    // Stands in for the mode as long as no class has its name.
    NamedClasses<StageCtrlBase>::Add("LimitDungeonStageCtrl", []() -> Shared<StageCtrlBase> {
        auto run = std::make_shared<SmallRun>();
        run->hp = 1'000'000;
        return run;
    });
    auto enter = [this](eContentType type, int tid) {
        GlobalEvent::ChangeContent(type, tid, true, false);
        return PlayUntil([] { return !Scene().IsChangeContent(); });
    };

    ASSERT_TRUE(enter(LimitDungeonPelmora, int(LimitDungeonPelmora)));
    EXPECT_THAT(MyTeam().Units(), ElementsAre(MyTeam().Get(ePlayerType::pelmora)));
    EXPECT_EQ(Scene().SelectPlayer(), ePlayerType::pelmora);
    EXPECT_EQ(countedLine(), eUserStatType::hp_f);
    EXPECT_EQ(user.userTitleInfo.activePresetID.Value(), 1);
    EXPECT_EQ(user.total_power, power) << "the presets of a mode don't count in it";
    user.userTitleInfo.activePresetID = 4;
    EXPECT_EQ(countedLine(), eUserStatType::hp_f);

    ASSERT_TRUE(enter(BasicStage, 1));
    EXPECT_EQ(MyTeam().Units().size(), 5u);
    EXPECT_EQ(countedLine(), eUserStatType::critical_damage_1);
    EXPECT_NE(user.total_power, power);
}

TEST_F(StageTest, AKindOfMonsterGoesWhenNoStageAsksForIt) {
    std::string kind = TableMgr::Get<tc_monster>(101)->PATH;
    Scene().MoveStage(1);
    Wait(0.2);
    EXPECT_TRUE(MonoPoolMgr::I().ContainsKey(kind));
    OpenField();
    Frame();
    EXPECT_FALSE(MonoPoolMgr::I().ContainsKey(kind));
    EXPECT_FALSE(World::I().Find<Monster>(true));
}

TEST_F(StageTest, StageAfterStageLeavesNothingBehind) {
    autoSkill = true;
    auto things = [] { return World::I().ActiveScene().Roots().size(); };
    ASSERT_TRUE(Follow(6));
    size_t early = things();
    ASSERT_TRUE(Follow(16));
    EXPECT_LE(things(), early + 10) << "pools grow only with the busiest moment";
}

TEST_F(StageTest, NobodyKeepsTurningToAndFro) {
    constexpr int threeMinutes = 3 * 60 * 60, rightAfter = 8, never = -100;
    struct Turn {
        float angle;
        int frame;
    };
    std::map<WorldUnit*, Turn> last;
    int turnedBack = 0;
    autoSkill = true;
    for (int frame = 0; frame < threeMinutes; ++frame, Frame()) {
        std::map<WorldUnit*, Turn> now;
        auto look = [&](WorldUnit* unit) {
            float angle = unit->Host().Angles().y;
            Turn turn = last.contains(unit) ? last[unit] : Turn{angle, never};
            if (turn.angle != angle) {
                if (frame - turn.frame <= rightAfter) ++turnedBack;
                turn = {angle, frame};
            }
            now[unit] = turn;
        };
        std::ranges::for_each(MyTeam().Units(), look);
        std::ranges::for_each(Scene().monsters.GetAllMonsters(), look);
        last = std::move(now);
    }
    EXPECT_LE(turnedBack, 25);
}

TEST_F(StageTest, TheSameSeedGivesTheSameFightHoweverOftenTheNetworkHoldsIt) {
    autoSkill = true;
    std::vector<std::string> blows;
    double begin = 0;
    GlobalEvent::AddContentDamage.Add(listener, [&](ePlayerType hero, auto& damage, bool) {
        blows.push_back(fmt::format("{:.2f} {} {}", Clock::I().Now() - begin, int(hero), damage));
    });
    auto fight = [&](int emptyFrames) {
        GlobalEvent::ChangeContent(BasicStage, 1, true, false);
        PlayUntil([] { return !Scene().IsChangeContent(); });
        Random::Seed(1);
        Scene().MoveStage(1);
        blows.clear();
        begin = Clock::I().Now();
        for (int frame = 0; frame < 500; ++frame) {
            mEngine->Step(World::physicsStep);
            for (int i = 0; i < emptyFrames; ++i) mEngine->Step(0);
        }
        return blows;
    };
    auto undisturbed = fight(0);
    EXPECT_GT(undisturbed.size(), 10u);
    EXPECT_EQ(fight(2), undisturbed);
}

}  // namespace

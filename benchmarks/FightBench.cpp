// The real game in its battle: what a frame of a full fight takes, and
// whether a day of fighting leaves anything behind in memory.
#include <malloc.h>

#include "benchmarks/Budget.h"
#include "benchmarks/Game.h"
#include "engine/math/Random.h"
#include "engine/reflect/Json.h"
#include "game/battle/scene/StageCtrlBase.h"
#include "game/battle/units/Player.h"
#include "game/records/UserInfoClient.h"
#include "game/tables/StageTables.h"

namespace {

// 65 monsters that never fall press on the five, under the closest camera. Beside what the heroes' own blows and skills
// show, some 40 numbers and sparks are always in the air.
class FullFight : public StageCtrlBase {
    void SetUp(int background) override { SetBG(background); }
    Task<> Intro() override { co_return; }
    bool IsLost() const override { return false; }

    static Vec2 Around() { return {Random::Range(-9.f, 9.f), Random::Range(-3.f, 3.f)}; }

    Task<> Fight() override {
        Player& hero = *MyTeam().Get(Scene().SelectPlayer());
        Vec2 middle{0, Scene().mapInfo.max.y - 3};
        for (Player* each : MyTeam().Heroes()) each->Host().SetWorldPosition(middle + Around() / 2);
        const BigInteger billion = 1'000'000'000, endless = billion * billion * billion * billion;
        std::vector<Monster*> crowd;
        for (int i = 0; i < 65; ++i) {
            int tid = i == 0 ? 210 : 201 + i % 3;
            crowd.push_back(&Scene().monsters.Spawn({.tid = tid, .pos = middle + Around(), .hp = endless}));
        }
        for (size_t blow = 0;; ++blow) {
            for (Player* each : MyTeam().Heroes()) each->GetUnitStat().curHp = each->GetUnitStat().maxHp;
            Monster& taker = *crowd[blow % crowd.size()];
            auto kind = eDamageType(blow % 3);
            if (blow % 4) {
                Scene().effects.ShowEnemyDamage(Random::Range(100, 99'999), taker.Pos(), kind, hero.playerType);
                Scene().effects.ShowHitEffect(taker, taker.Pos(), hero.Pos(), kind);
            }
            co_await NextTick();
        }
    }
};

void BeginFullFight(Game& game, int background) {
    bool isLair = TableMgr::Get<tc_stage_bg>(background)->BOSS > 0;
    auto& scene = Game::Scene();
    scene.StartRun(std::make_shared<FullFight>(), isLair ? eContentType::ZirevBigBossStage : eContentType::BasicStage,
                   background);
    if (isLair) {
        // From where all four layers show.
        game.engine.world.Find<TrackingCamera>()->Init(*Camera::Main(), scene.Center(), scene.mapInfo, false);
        GlobalEvent::ChangeTrackingTarget(&scene.Center());
    }
    GlobalEvent::ChangeCamZoom(0);
    game.Play(10);
    if (scene.monsters.GetAllMonsters().size() != 65) throw std::runtime_error("the fight isn't full");
}

constexpr int forest = 2, swamp = 5, vault = 21, arcade = 22, playroom = 23, lair = 1001;
// Twenty seconds, in which every skill has its turn.
constexpr int frames = 1200;

constexpr GameSetup fullestLobby{.isGrown = true}, largeScreen{.width = 1920, .height = 1080};

void FightLogic(benchmark::State& state, GameSetup setup) {
    Game game(setup);
    BeginFullFight(game, forest);
    for (auto _ : state) game.engine.Step(1 / 60.);
    SetBudget(state, 1e6);
}
BENCHMARK_CAPTURE(FightLogic, new_player, {})->Iterations(frames);
BENCHMARK_CAPTURE(FightLogic, fullest_lobby, fullestLobby)->Iterations(frames);

void FightDrawing(benchmark::State& state, int background, bool zooms = false, GameSetup setup = {}) {
    Game game(setup);
    BeginFullFight(game, background);
    for (auto _ : state) {
        state.PauseTiming();
        int64_t frame = Clock::I().Frame();
        if (zooms && frame % 30 == 0) GlobalEvent::ChangeCamZoom(int(frame / 30 % 2));
        game.engine.Step(1 / 60.);
        state.ResumeTiming();
        game.Draw();
    }
    SetBudget(state, 10e6);
}
BENCHMARK_CAPTURE(FightDrawing, forest, forest)->Iterations(frames);
BENCHMARK_CAPTURE(FightDrawing, swamp, swamp)->Iterations(frames);
BENCHMARK_CAPTURE(FightDrawing, vault, vault)->Iterations(frames);
BENCHMARK_CAPTURE(FightDrawing, arcade, arcade)->Iterations(frames);
BENCHMARK_CAPTURE(FightDrawing, playroom, playroom)->Iterations(frames);
BENCHMARK_CAPTURE(FightDrawing, lair, lair)->Iterations(frames);
BENCHMARK_CAPTURE(FightDrawing, zooming, forest, true)->Iterations(frames / 4);
BENCHMARK_CAPTURE(FightDrawing, fullest_lobby, forest, false, fullestLobby)->Iterations(frames);
BENCHMARK_CAPTURE(FightDrawing, 1920x1080, forest, false, largeScreen)->Iterations(frames);

// A real mode from the end of its entrance on, with heroes who don't fall.
void ModeDrawing(benchmark::State& state, eContentType type, int seasonsBoss = 0) {
    Game game;
    auto& scene = Game::Scene();
    scene.RankBossTid = seasonsBoss;
    scene.RankBossBgTid = lair;
    scene.enemyInfo = FromJson<Shared<UserInfoClient>>(ToJson(scene.MyTeam().User()));
    GlobalEvent::ChangeContent(type, 1, true, false);
    game.Play(5);
    for (auto _ : state) {
        state.PauseTiming();
        for (Player* hero : scene.MyTeam().Heroes()) hero->GetUnitStat().curHp = hero->GetUnitStat().viewMaxHp;
        game.engine.Step(1 / 60.);
        state.ResumeTiming();
        game.Draw();
    }
    if (scene.CurContent() != type || scene.CurStageCtrl()->IsOver()) state.SkipWithError("the fight has ended");
    SetBudget(state, 10e6);
}
BENCHMARK_CAPTURE(ModeDrawing, express, eContentType::ZazodaExpressStage)->Iterations(frames);
BENCHMARK_CAPTURE(ModeDrawing, zirev, eContentType::ZirevBigBossStage)->Iterations(frames);
BENCHMARK_CAPTURE(ModeDrawing, drills, eContentType::SeasonRankBigBossStage, 950002)->Iterations(frames);
BENCHMARK_CAPTURE(ModeDrawing, lasers, eContentType::SeasonRankBigBossStage, 950001)->Iterations(frames);
BENCHMARK_CAPTURE(ModeDrawing, raid, eContentType::ClanRaidBigBossStage)->Iterations(frames);
BENCHMARK_CAPTURE(ModeDrawing, promotion, eContentType::PromotionBigBossStage)->Iterations(frames);
BENCHMARK_CAPTURE(ModeDrawing, arena, eContentType::PvpStage)->Iterations(frames);

double HeapMegabytes() {
    auto heap = mallinfo2();
    return double(heap.uordblks + heap.hblkhd) / (1 << 20);
}

// How much more of the heap is in use after a day than after its second hour, by when the player has come as far as he
// gets and all pools have grown. He keeps trying the next stage; frames are long, and one a minute is drawn.
void GrowthOverADay(benchmark::State& state) {
    Game game;
    game.SkipFirstQuests();
    GlobalEvent::IsTryStage.Add(game.scope, [] { return true; });
    int stages = 0;
    GlobalEvent::RefreshStageInfoUI.Add(game.scope, [&](eContentType, int) { ++stages; });
    auto playHours = [&](int hours) {
        for (int minute = 0; minute < hours * 60; ++minute) {
            game.Play(60, 1 / 10.);
            game.Draw();
        }
    };
    for (auto _ : state) {
        playHours(2);
        double before = HeapMegabytes();
        stages = 0;
        playHours(22);
        SetMemory(state, HeapMegabytes() - before, 5);
    }
    if (stages < 22 * 10) state.SkipWithError("the battle has stood still");
}
BENCHMARK(GrowthOverADay)->Iterations(1);

}  // namespace

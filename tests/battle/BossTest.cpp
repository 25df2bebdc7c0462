// The big bosses and their skills.
#include "game/battle/bosses/BigBoss.h"

#include "game/battle/bosses/BossEffects.h"
#include "game/tables/SkillTables.h"
#include "game/tables/StageTables.h"
#include "tests/support/BattleFixture.h"

using enum ePlayerType;
using State = MonsterFSMState;

namespace {

class BossTest : public BattleFixture {
protected:
    // A boss who has made his entrance, against a team that stands still and can bear much.
    Monster& Face(int tid, eContentType type = eContentType::ZirevBigBossStage) {
        OpenField(type);
        MyTeam().PausePlayerFSM(true);
        // Current and greatest health are both set to the same amount, because Lost measures
        // damage as the distance from it.
        for (Player* hero : MyTeam().Heroes()) hero->GetUnitStat().curHp = hero->GetUnitStat().viewMaxHp = plenty;
        Monster& boss = Spawn({.tid = tid, .hp = plenty, .attack = 100}, eFSMType::Boss);
        listener.Run(EnterBigBoss(&boss, eBigBossType::zirev));
        Frame();
        // The entrance has to be over before a test moves heroes or counts time, since the boss is
        // still in his Intro state until then.
        EXPECT_TRUE(PlayUntil([&] { return boss.GetMobFSMState() != State::Intro; }, 5));
        return boss;
    }
    // The same with this skill alone, cast at once, and without attacks.
    Monster& Cast(int tid, int skill) {
        // With an attack time of 1000 no attack comes due within a test, so whatever a hero loses
        // comes from the skill.
        ChangeRow<tc_monster>(tid, [&](auto& row) { row.SKILL = {skill}, row.ATTACK_TIME = 1000; });
        ChangeRow<tc_skill>(skill, [](auto& row) { row.COOLTIME = 3; });
        Monster& boss = Face(tid);
        EXPECT_TRUE(PlayUntil([&] { return boss.IsSkill; }, 5));
        return boss;
    }
    // The marker lives only as long as its blow needs it. A test that plays on and still needs it
    // has to hold it as Lent.
    FxBossMarker& NextMarker() {
        EXPECT_TRUE(PlayUntil([] { return World::I().Find<FxBossMarker>(); }, 5));
        return *Ref(World::I().Find<FxBossMarker>());
    }
    // Walks the roots of every scene, because Find gives a single marker and a skill may lay
    // several at once.
    static std::vector<FxBossMarker*> Markers() {
        std::vector<FxBossMarker*> markers;
        for (auto* scene : World::I().Scenes()) {
            for (auto& root : scene->Roots())
                std::ranges::copy(root->GetAllBelow<FxBossMarker>(), std::back_inserter(markers));
        }
        return markers;
    }
    // Right only after Face, which gives the heroes this much health to begin with.
    static int64_t Lost(ePlayerType hero) { return plenty - Stat(hero).curHp.ToInt64(); }

    static constexpr int plenty = 1'000'000'000, zirev = 920001, cookie = 930001, mecha = 950001, dragon = 960010;
};

TEST_F(BossTest, EveryBossEntersCanBeReachedStrikesCastsAndDies) {
    for (auto& row : TableMgr::GetAllList<tc_monster>()) {
        // The ids of the bosses begin with zirev; rows below it are other monsters.
        if (row->TID < zirev) continue;
        SCOPED_TRACE(row->PATH);
        // Held as Lent because he is gone at the end of the round, which is what the last
        // expectation waits for.
        Lent<Monster> boss = &Face(row->TID);
        // Face brings in every boss as the zirev type, so all of them stand at that one spot.
        EXPECT_EQ(boss->Pos(), Scene().Map().GetBigBossSpawnPos(eBigBossType::zirev));
        // Face has paused the team; the heroes must move again to reach the boss.
        MyTeam().PausePlayerFSM(false);
        // The scope and both sets belong to one turn of the loop, so each boss is counted afresh.
        Scope counting;
        std::set<int> ended;
        std::set<ePlayerType> reached;
        GlobalEvent::EndSkill.Add(counting, [&](int tid, int useID) {
            // Heroes end skills too; only those used under the boss's own id count.
            if (useID == row->TID) ended.insert(tid);
        });
        GlobalEvent::AddContentDamage.Add(counting, [&](ePlayerType hero, auto&, bool) {
            // The butler is left out, so that a count of 4 means all four heroes.
            if (hero != ruzaz) reached.insert(hero);
        });
        EXPECT_TRUE(PlayUntil([&] { return ended.size() == row->SKILL.size() && reached.size() == 4; }, 30));
        ASSERT_TRUE(PlayUntil([] { return Lost(zoffle) > 0; }, 20));
        // This equals the health he was spawned with, so it kills him however much the heroes have
        // already taken.
        boss->TakeDamage(plenty);
        EXPECT_TRUE(PlayUntil([&] { return !boss; }, 20));
    }
}

TEST_F(BossTest, ItsAttackFindsEveryHeroAndEndsWithItsVictory) {
    // Without skills the only losses are from his attack, so one blow of 100 shows as exactly 100
    // on each hero.
    ChangeRow<tc_monster>(mecha, [](auto& row) { row.SKILL = {}; });
    Monster& boss = Face(mecha);
    ASSERT_TRUE(PlayUntil([] { return Lost(zoffle) > 0; }, 5));
    for (ePlayerType hero : {zoffle, dorvik, pelmora, quillo}) EXPECT_EQ(Lost(hero), 100);
    // If his victory didn't stop the attacks, the wait that follows would bring a second blow and
    // a loss of 200.
    boss.Retire(State::Win);
    Wait(10);
    EXPECT_EQ(Lost(zoffle), 100);
    EXPECT_EQ(boss.GetMobFSMState(), State::Win);
}

TEST_F(BossTest, ASkillThatIsDueWithAnAttackWaitsItsTurn) {
    // Both times pass in steps that floats hold exactly, and the skill is taken up one step after it is ready.
    constexpr double step = 1 / 64.;
    ChangeRow<tc_monster>(zirev, [](auto& row) { row.SKILL = {10000}, row.ATTACK_TIME = float(2 + step); });
    ChangeRow<tc_skill>(10000, [](auto& row) { row.COOLTIME = 2; });
    OpenField(eContentType::ZirevBigBossStage);
    Monster& boss = Spawn({.tid = zirev, .hp = plenty}, eFSMType::Boss);
    // The skill's 2 are 128 steps of 1/64 and the attack's time is 129. The skill is ready after
    // step 128 and would be taken up in step 129, just when the attack falls due. The attack goes
    // first and the skill stays reserved.
    for (int i = 0; i < 129; ++i) mEngine->Step(step);
    ASSERT_EQ(boss.ReservedTid(), 10000);
    ASSERT_EQ(boss.GetMobFSMState(), State::Attack);
    EXPECT_TRUE(PlayUntil([&] { return boss.IsSkill; }, 2));
}

TEST_F(BossTest, EveryMarkerWarnsOfABlowThatOnlyThoseOnItTake) {
    for (auto& row : TableMgr::GetAllList<tc_monster>()) {
        // Dividing by 10 takes in all ids from 950000 to 950009, while the dragon is matched by
        // his id alone.
        if (row->TID / 10 != mecha / 10 && row->TID != dragon) continue;
        for (int skill : row->SKILL) {
            SCOPED_TRACE(TableMgr::Get<tc_skill>(skill)->NAME_CLASS);
            Cast(row->TID, skill);
            // Stands the heroes 100 apart before the marker appears, so that it can belong to the
            // place of one of them at most.
            for (Player* hero : MyTeam().Heroes()) hero->Host().SetWorldPosition({100.f * float(hero->playerType), 0});
            Lent<FxBossMarker> marker = &NextMarker();
            Object* lane = marker->Host().Find("Lane");
            // Where there is a lane, the blow falls along it, so its middle is the spot to stand
            // on and not the marker's own origin.
            Vec2 spot = (lane ? *lane : marker->Host()).WorldPosition();
            // Takes everybody off the spot. It also tells the two kinds of marker apart: one that
            // follows a hero will now be at a height of 100.
            for (Player* hero : MyTeam().Heroes()) hero->Host().SetWorldPosition({0, 100});
            // One that follows a hero has come along.
            Frame();
            if (marker->Host().WorldPosition().y == 100) {
                // By now the marker no longer follows, so the others can step 50 aside without
                // drawing it along, and only dorvik is put back on it.
                Wait(1.3);
                spot = {0, 100};
                for (Player* hero : MyTeam().Heroes()) hero->Host().SetWorldPosition({50, 100});
            }
            Hero(dorvik).Host().SetWorldPosition(spot);
            ASSERT_TRUE(PlayUntil([] { return Lost(dorvik) > 0; }, 4));
            EXPECT_EQ(Lost(dorvik), int(TableMgr::Get<tc_skill>(skill)->BASE_DAMAGE));
            EXPECT_EQ(Lost(zoffle) + Lost(pelmora) + Lost(quillo), 0);
        }
    }
}

TEST_F(BossTest, EveryMarkerLiesWhereItsBlowCanReachAHero) {
    for (auto& row : TableMgr::GetAllList<tc_skill>()) {
        // Skills with a player type belong to the heroes' side, not to the bosses.
        if (row->PLAYER_TYPE != none || row->NAME_CLASS == "EventBossMeteor") continue;
        SCOPED_TRACE(row->NAME_CLASS);
        // One cast may happen to lay its markers well, so each skill gets three.
        for (int cast = 0; cast < 3; ++cast) {
            Monster& boss = Cast(zirev, row->TID);
            const MapInfo& floor = Scene().mapInfo;
            // Looks in every frame of the cast, since markers can appear late or move.
            for (; boss.IsSkill; Frame()) {
                for (FxBossMarker* marker : Markers()) {
                    auto [x, y] = marker->Host().WorldPosition();
                    EXPECT_TRUE(x >= floor.min.x && x <= floor.max.x && y >= floor.min.y && y <= floor.max.y)
                        << x << ", " << y;
                }
            }
        }
    }
}

TEST_F(BossTest, TheEventsMeteorsStunTheButlerAndSpareHeroes) {
    Cast(cookie, 10101);
    Vec2 spot = NextMarker().Host().WorldPosition();
    // Both stand on the same spot, so the difference in what happens to them can't come from their
    // places.
    for (ePlayerType unit : {ruzaz, dorvik}) Hero(unit).Host().SetWorldPosition(spot);
    EXPECT_TRUE(PlayUntil([] { return Hero(ruzaz).GetFSMState() == PlayerFSMState::Sturn; }, 3));
    EXPECT_EQ(Lost(dorvik), 0);
}

TEST_F(BossTest, MarkersEndWithTheirSkillAndDeathWaitsForACast) {
    Monster& retired = Cast(zirev, 10000);
    NextMarker();
    retired.Retire(State::Win);
    // Fails if a marker is found at any time in the wait, so the old one may not linger and no new
    // one may come.
    EXPECT_FALSE(PlayUntil([] { return World::I().Find<FxBossMarker>(); }, 5));

    Monster& killed = Cast(zirev, 10000);
    // Takes all his health before the first marker is out. The skill must still go on and show its
    // marker, and only then may he die.
    killed.TakeDamage(plenty);
    NextMarker();
    EXPECT_EQ(killed.GetMobFSMState(), State::SkillPlay);
    EXPECT_TRUE(PlayUntil([&] { return killed.GetMobFSMState() == State::Dying; }, 5));
}

}  // namespace

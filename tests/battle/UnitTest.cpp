// Heroes, the butler and monsters on an open field.
#include "game/battle/units/Damage.h"
#include "game/battle/units/UnitView.h"
#include "game/battle/units/effects/FxBase.h"
#include "game/battle/units/skills/PlayerSkillManager.h"
#include "game/tables/SkillTables.h"
#include "game/tables/StageTables.h"
#include "tests/support/BattleFixture.h"

using enum ePlayerType;
using State = PlayerFSMState;

namespace {

// Plays short battles frame by frame and checks where units end up, what health they lose and
// which state they are in. A test starts from the field that SetUp opens, arranges heroes and
// spawned monsters, then lets game time pass with Wait, Frame, PlayUntil or direct engine steps.
// Orders such as steering or casting go through GlobalEvent, and the results are read back from
// the units. Targets that must outlast the test get huge health, so that a death doesn't end the
// situation being watched.
class UnitTest : public BattleFixture {
protected:
    // GoogleTest calls this before each test, so the open field is the common starting state. A
    // test that needs a new run calls OpenField again itself.
    void SetUp() override {
        BattleFixture::SetUp();
        OpenField();
    }
    static constexpr int shotgun = 2000;
};

TEST_F(UnitTest, AHeroWalksToTheNearestMonsterAndStrikesUntilItIsGone) {
    Player& hero = Alone(dorvik);
    Lent<Monster> far = &Spawn({.pos = hero.Pos() + Vec2{-12, 0}, .hp = 1000});
    // At 9 against 12 this monster is the nearer one. Its health is four times the hero's damage,
    // so exactly four full blows must end it.
    Lent<Monster> near = &Spawn({.pos = hero.Pos() + Vec2{9, 0}, .hp = hero.GetDamage() * 4});
    int blows = 0;
    // Counts blows on whichever monster they land. Together with the untouched 1000 health of the
    // far one, the count shows that no blow went astray.
    GlobalEvent::AddContentDamage.Add(listener, [&](auto, auto&, bool) { ++blows; });
    // The bare address has to be taken now, because the Lent reads as empty once the monster is
    // gone. It serves only for comparison.
    Monster* copy = near.Get();
    ASSERT_TRUE(PlayUntil([&] { return !near; }, 10));
    EXPECT_EQ(blows, 4);
    EXPECT_EQ(far->GetUnitStat().curHp, 1000);

    // Spawn hands out the same object again, so the address matches. The old Lent must stay empty
    // all the same, as it stands for the earlier life and not for the address.
    EXPECT_EQ(&Spawn({.hp = 5}), copy);
    EXPECT_FALSE(near) << "the copy is another monster now";
}

TEST_F(UnitTest, HeroesOnOneSpotMakeRoomForEachOtherWithinReachOfTheirFoe) {
    const Vec2 spot{0, -99};
    Monster& foe = Spawn({.pos = spot + Vec2{6, 0}, .hp = 1'000'000});
    for (auto type : {zoffle, dorvik}) Hero(type).Host().SetWorldPosition(spot);
    MyTeam().PausePlayerFSM(false);
    // These two are held only after the whole team is released, so that the release can't undo
    // their pause.
    for (auto type : {pelmora, quillo}) Hero(type).SetState(State::Pause, true);
    Wait(4);
    EXPECT_GT((Hero(zoffle).Pos() - Hero(dorvik).Pos()).Length(), 2);
    // The distance runs to the point the hero aims at, not to the centre of the foe, and may lie
    // between 3.45 and 3.65.
    for (auto type : {zoffle, dorvik}) EXPECT_NEAR((Hero(type).AimAt(foe) - Hero(type).Pos()).Length(), 3.55, 0.1);
}

TEST_F(UnitTest, AHeroStandsWhileHeStrikesHoweverNearHisFoesCome) {
    Player& hero = Alone(zoffle);
    Vec2 spot = hero.Pos();
    // One foe starts about 0.7 away and two about 3. They need the Basic behaviour to come and
    // strike, which the health check at the end relies on.
    for (float x : {-3.f, 0.5f, 3.f})
        Spawn({.pos = spot + Vec2{x, 0.5f}, .hp = 1'000'000, .attack = 1}, eFSMType::Basic);
    Wait(6);
    EXPECT_EQ(hero.Pos(), spot);
    // Without lost health the unmoved position would prove little, since nobody might have come
    // near.
    EXPECT_LT(hero.GetUnitStat().curHp, hero.GetUnitStat().viewMaxHp);
}

TEST_F(UnitTest, HeroesOnTopOfTheirFoeFindTheirPlacesEvenInLongFrames) {
    Monster& foe = Spawn({.pos = {3, -99}, .hp = 1'000'000});
    // With everybody on the same point the distance is zero, so positions alone give no direction
    // in which to part.
    for (Player* hero : MyTeam().Heroes()) hero->Host().SetWorldPosition(foe.Pos());
    MyTeam().PausePlayerFSM(false);
    // Sixty frames of a twelfth make five seconds for finding places. The two seconds after that
    // are checked frame by frame, which also catches a hero who only sets off now and then.
    for (int frame = 0; frame < 60; ++frame) mEngine->Step(1 / 12.);
    for (int frame = 0; frame < 24; ++frame) {
        mEngine->Step(1 / 12.);
        for (Player* hero : MyTeam().Heroes())
            EXPECT_NE(hero->GetFSMState(), State::Move) << UnitNameOf(hero->playerType);
    }
}

TEST_F(UnitTest, HeroesMakeRoomJustAsFastInLongFrames) {
    Monster& foe = Spawn({.pos = {6, -99}, .hp = 1'000'000});
    // Measures in game time, not in frames, so that different frame lengths can be compared. Each
    // call puts both heroes back on one spot first, so neither depends on which of them runs
    // earlier.
    auto secondsToMakeRoom = [&](double frame) {
        for (auto type : {zoffle, dorvik}) Hero(type).Host().SetWorldPosition(foe.Pos() - Vec2{3, 0});
        MyTeam().PausePlayerFSM(false);
        for (auto type : {pelmora, quillo}) Hero(type).SetState(State::Pause, true);
        double begin = Clock::I().Now();
        // The limit of nine seconds ends the loop if the heroes never get 2 apart.
        while ((Hero(zoffle).Pos() - Hero(dorvik).Pos()).Length() < 2 && Clock::I().Now() < begin + 9)
            mEngine->Step(frame);
        return Clock::I().Now() - begin;
    };
    // Time is read in whole frames, so the coarser run can be late by up to 1/15, about 0.07. The
    // tolerance of 0.2 leaves room for that.
    EXPECT_NEAR(secondsToMakeRoom(1 / 60.), secondsToMakeRoom(1 / 15.), 0.2);
}

TEST_F(UnitTest, NobodyTremblesBetweenThreeHeroes) {
    const Vec2 middle{0, -98};
    // Three heroes stand about 2.6 from the butler on different sides and close him in, while
    // zoffle is 9 away and out of the crowd.
    const std::pair<ePlayerType, Vec2> places[] = {
        {ruzaz, {}}, {quillo, {-2.6f, 0}}, {dorvik, {0.15f, 2.6f}}, {pelmora, {1.8f, -1.9f}}, {zoffle, {9, 0}}};
    for (auto [type, place] : places) Hero(type).Host().SetWorldPosition(middle + place);
    Monster& monster = Spawn({.pos = middle, .hp = 1'000'000}, eFSMType::Basic);
    Wait(2);
    // Taken after two seconds of settling. Later frames are compared with these spots and not with
    // the frame before, so a slow drift fails as well as a tremble.
    Vec2 butlersSpot = Hero(ruzaz).Pos(), monstersSpot = monster.Pos();
    for (int frame = 0; frame < 60; ++frame, Frame()) {
        EXPECT_LT((Hero(ruzaz).Pos() - butlersSpot).Length(), 0.01f);
        EXPECT_LT((monster.Pos() - monstersSpot).Length(), 0.01f);
    }
}

TEST_F(UnitTest, NobodyStaysHiddenBehindALargeFoe) {
    constexpr int slimeKing = 110;
    constexpr float halfAHero = 0.7f;
    Monster& foe = Spawn({.tid = slimeKing, .pos = {3, -99}, .hp = 1'000'000});
    // The enum value spreads the heroes along x, one unit apart for neighbouring values, and all
    // start 3 from the foe in y.
    for (Player* hero : MyTeam().Heroes())
        hero->Host().SetWorldPosition(foe.Pos() + Vec2{float(hero->playerType) - 2, 3});
    MyTeam().PausePlayerFSM(false);
    Wait(6);
    for (Player* unit : MyTeam().Units())
        EXPECT_LT(foe.HiddenDepth(unit->Pos()), halfAHero) << UnitNameOf(unit->playerType);
}

TEST_F(UnitTest, AHeroBetweenTwoLargeFoesEndsHisSearchForRoom) {
    constexpr int slimeKing = 110;
    Player& hero = Alone(zoffle);
    // The foes stand about 0.9 and 3.3 from the hero on either side, so a step away from one can
    // bring him closer to the other.
    for (Vec2 beside : {Vec2{-0.75f, -0.55f}, {2.93f, -1.44f}})
        Spawn({.tid = slimeKing, .pos = hero.Pos() + beside, .hp = 1'000'000'000});
    Wait(8);
    for (int frame = 0; frame < 60; ++frame, Frame()) EXPECT_NE(hero.GetFSMState(), State::Move);
}

TEST_F(UnitTest, MonstersOfOneHeroStandApartWithinTheirReach) {
    Player& hero = Alone(zoffle);
    // The hero is paused so that he stays in place and doesn't kill the monsters, which have only
    // 9 health.
    MyTeam().PausePlayerFSM(true);
    std::vector<Monster*> crowd;
    for (float y : {0.f, 0.1f, 0.2f})
        crowd.push_back(&Spawn({.pos = hero.Pos() + Vec2{6, y}, .hp = 9}, eFSMType::Basic));
    Wait(4);
    for (size_t i = 0; i < crowd.size(); ++i) {
        EXPECT_LT((crowd[i]->Pos() - hero.Pos()).Length(), 3.6f);
        // The remainder wraps the last index to the first: 0 with 1, 1 with 2, 2 with 0. For three
        // monsters these are all the pairs.
        EXPECT_GT((crowd[i]->Pos() - crowd[(i + 1) % crowd.size()]->Pos()).Length(), 1.8f);
    }
}

TEST_F(UnitTest, MonstersComeAndStrikeByTheirTimeButATowerStays) {
    Player& hero = Alone(dorvik);
    MyTeam().PausePlayerFSM(true);
    Vec2 spot = hero.Pos() + Vec2{8, 0};
    // The different attacks tell who struck: a loss of exactly 1 and then 2 can only come from the
    // walker, as one blow of the tower would take 100.
    Monster &walker = Spawn({.pos = spot, .hp = 9, .attack = 1}, eFSMType::Basic),
            &tower = Spawn({.pos = spot, .hp = 9, .attack = 100}, eFSMType::Tower);
    auto lost = [&] { return hero.GetUnitStat().viewMaxHp - hero.GetUnitStat().curHp; };
    ASSERT_TRUE(PlayUntil([&] { return lost() == 1; }, 10));
    double first = Clock::I().Now();
    ASSERT_TRUE(PlayUntil([&] { return lost() == 2; }, 10));
    EXPECT_GT(Clock::I().Now() - first, TableMgr::Get<tc_monster>(walker.GetTid())->ATTACK_TIME + 0.3)
        << "the time of the blow itself doesn't count";
    EXPECT_EQ(tower.Pos(), spot);
}

TEST_F(UnitTest, AFallenHeroHandsTheSelectionOnAndRisesWithTheNextRun) {
    Monster& monster = Spawn({.hp = 9, .isTarget = false});
    // Set by hand to stand in the middle of a cast, where a deadly blow must leave 1 health.
    Hero(zoffle).IsSkill = true;
    Damage::Apply({1'000'000}, monster, Hero(zoffle));
    EXPECT_EQ(Stat(zoffle).curHp, 1) << "nobody falls in the middle of a cast";

    Hero(zoffle).IsSkill = false;
    Damage::Apply({1'000'000}, monster, Hero(zoffle));
    // The selection passes on within the blow itself, before any frame runs. The Dead state is
    // reached only in the frames that follow.
    EXPECT_EQ(Scene().SelectPlayer(), dorvik);
    ASSERT_TRUE(PlayUntil([] { return Hero(zoffle).GetFSMState() == State::Dead; }, 3));
    GlobalEvent::SetSelectPlayer(zoffle);
    EXPECT_EQ(Scene().SelectPlayer(), dorvik);
    // Measured from his own position the fallen hero would be nearest at distance zero, so this
    // shows that the search passes him over.
    EXPECT_NE(MyTeam().GetNearstPlayer(Hero(zoffle).Pos()), &Hero(zoffle));

    Stat(dorvik).curHp = 1;
    // The argument divides the full health: with a maximum of 100, dorvik goes from 1 to 26. The
    // dead stay at 0 and the unhurt don't rise above their maximum.
    MyTeam().ApplyHeal(4);
    EXPECT_EQ(Stat(zoffle).curHp, 0);
    EXPECT_EQ(Stat(dorvik).curHp, 1 + Stat(dorvik).maxHp / 4);
    EXPECT_EQ(Stat(quillo).curHp, Stat(quillo).maxHp);

    OpenField();
    MyTeam().PausePlayerFSM(true);
    Frame();
    EXPECT_FALSE(Hero(zoffle).IsDead());
    MyTeam().SetAllDie();
    EXPECT_TRUE(PlayUntil([] { return Hero(zoffle).GetFSMState() == State::Dead; }, 3)) << "also without a blow";
}

TEST_F(UnitTest, OnlyTheSelectedHeroIsSteeredAndStopsWhenAnotherIsChosen) {
    Vec2 start = Hero(zoffle).Pos(), others = Hero(dorvik).Pos();
    // A push of 14 is too small to move the hero, while the 40 below does.
    GlobalEvent::MovePlayer({14, 0}, false);
    Wait(0.2);
    EXPECT_EQ(Hero(zoffle).Pos(), start);

    // One call is enough for the whole walk, which goes on until the edge of the map stops him
    // with x unchanged.
    GlobalEvent::MovePlayer({0, -40}, false);
    Wait(4);
    EXPECT_EQ(Hero(zoffle).Pos(), (Vec2{start.x, Scene().mapInfo.min.y}));
    EXPECT_EQ(Hero(dorvik).Pos(), others);

    GlobalEvent::SetSelectPlayer(dorvik);
    Wait(0.1);
    EXPECT_EQ(Hero(zoffle).GetFSMState(), State::Idle);
    EXPECT_FALSE(Hero(zoffle).IsManualMove());
}

TEST_F(UnitTest, SteeringDoesntReplaceAPauseOrAStunThatIsDue) {
    // Repeats the order every frame, like a stick that is held, so a pause or stun has to
    // withstand it each time.
    auto steer = [this](double seconds) {
        for (double end = Clock::I().Now() + seconds; Clock::I().Now() < end; Frame())
            GlobalEvent::MovePlayer({40, 0}, false);
    };
    Player& hero = Alone(zoffle);
    steer(0.5);
    MyTeam().PausePlayerFSM(true);
    Vec2 spot = hero.Pos();
    steer(0.5);
    // Letting go of the stick must not end the pause either.
    GlobalEvent::MovePlayer({}, true);
    Frame();
    EXPECT_EQ(hero.GetFSMState(), State::Pause);
    EXPECT_EQ(hero.Pos(), spot);

    Player& butler = Alone(ruzaz);
    butler.SetFSM(eFSMType::EventRuzaz);
    steer(0.5);
    // Even a blow without damage stuns. The spot is read after it because the butler was still
    // walking before.
    butler.TakeDamage(0);
    spot = butler.Pos();
    steer(0.9);
    EXPECT_EQ(butler.GetFSMState(), State::Sturn);
    EXPECT_EQ(butler.Pos(), spot);
    // The stun still holds after 0.9 seconds of steering and is over by 1.2, when the same order
    // takes effect.
    steer(0.3);
    EXPECT_EQ(butler.GetFSMState(), State::ManualMove);
}

TEST_F(UnitTest, TheButlerKeepsUpWithQuillo) {
    Hero(quillo).Host().SetWorldPosition({-10, -100});
    // His place is 4 to the side of quillo, who stands at x -10.
    EXPECT_TRUE(PlayUntil([] { return (Hero(ruzaz).Pos() - Vec2{-6, -100}).Length() < 0.21f; }, 6));
}

TEST_F(UnitTest, AReadySkillWaitsForItsButtonAndForAFoeInRange) {
    Player& hero = Alone(dorvik, {shotgun});
    auto row = TableMgr::Get<tc_skill>(shotgun);
    GlobalEvent::UseSkill(dorvik, shotgun);
    EXPECT_FALSE(hero.IsSkill) << "it is cooling down";
    // A fresh skill starts with at most 0.3 of its cooldown: for a COOLTIME of 10 the wait would
    // be 3.1.
    Wait(row->COOLTIME * 0.3 + 0.1);
    GlobalEvent::UseSkill(dorvik, shotgun);
    EXPECT_FALSE(hero.IsSkill) << "nobody is there";

    // With an attack of 100 the loss equals BASE_DAMAGE, so a row of 250 would leave 750 of 1000.
    hero.GetUnitStat().attack = 100;
    // The one behind is nearer than the further one, 5 against about 6.1, so only its direction
    // spares it.
    Monster &ahead = Spawn({.pos = hero.Pos() + Vec2{4, 0}, .hp = 1000}),
            &further = Spawn({.pos = hero.Pos() + Vec2{6, 1}, .hp = 1000}),
            &behind = Spawn({.pos = hero.Pos() + Vec2{-5, 0}, .hp = 1000});
    GlobalEvent::UseSkill(dorvik, shotgun);
    ASSERT_TRUE(hero.IsSkill);
    ASSERT_TRUE(PlayUntil([&] { return !hero.IsSkill; }, 3));
    EXPECT_EQ(ahead.GetUnitStat().curHp, 1000 - int(row->BASE_DAMAGE));
    EXPECT_EQ(further.GetUnitStat().curHp, ahead.GetUnitStat().curHp);
    EXPECT_EQ(behind.GetUnitStat().curHp, 1000);
    EXPECT_EQ(MyTeam().UseSkill, 0) << "only casts that come by themselves are counted";

    const SkillBase& skill = *hero.SkillMgr()->Skills().front();
    // The cooldown is still full when the cast ends, and the pause below keeps it from running.
    EXPECT_EQ(skill.CurCoolTime(), row->COOLTIME);
    MyTeam().PausePlayerFSM(true);
    Wait(1);
    EXPECT_EQ(skill.CurCoolTime(), row->COOLTIME);
}

TEST_F(UnitTest, ASkillPutsAwayOnlyTheEffectsThatAreStillItsOwn) {
    Player& hero = Alone(dorvik, {shotgun});
    // Plays the effect under the hero's current SkillUseID without a real cast.
    GlobalEvent::ImpactSkill(nullptr, shotgun, hero.SkillUseID);
    Lent<FxBase> first = World::I().Find<FxBase>();
    FxBase* copy = first.Get();
    ASSERT_TRUE(PlayUntil([&] { return !first; }, 3));

    Monster& other = Spawn({.hp = 9, .isTarget = false});
    std::string path = "01_Contents/World/EffectSkill/RES/Bundle/Prefabs/Dorvik/FxShotgun";
    Lent<FxBase> lentAgain = &FxManager::I().Play(path, {}, other, shotgun);
    // The test means something only if the same object is lent again, now for another unit.
    // ResetSkill must then leave it alone.
    ASSERT_EQ(lentAgain.Get(), copy);
    hero.ResetSkill();
    EXPECT_TRUE(lentAgain);
}

TEST_F(UnitTest, BuffsRunOutByGameTime) {
    // Both buffs last 1 second. The first is renewed at 0.7 and so ends at 1.7, the second at 1.
    // At 1.4 one is left, and at 1.8 none.
    MyTeam().AddBuff(1, 1);
    MyTeam().AddBuff(2, 1);
    Wait(0.7);
    MyTeam().AddBuff(1, 1);
    Wait(0.7);
    auto& buffs = MyTeam().User().buffInfos;
    ASSERT_EQ(buffs.size(), 1u);
    EXPECT_EQ(buffs[0]->tid, 1);
    Wait(0.4);
    EXPECT_TRUE(buffs.empty());
}

}  // namespace

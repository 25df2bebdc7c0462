// The skills of the heroes and the butler, with their clips, shots and hit areas.
#include "engine/draw/SpriteRenderer.h"
#include "game/battle/units/UnitView.h"
#include "game/battle/units/effects/FxBase.h"
#include "game/battle/units/skills/PlayerSkillManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/tables/ArenaTables.h"
#include "game/tables/HeroTables.h"
#include "game/tables/SkillTables.h"
#include "tests/support/BattleFixture.h"

using enum ePlayerType;
using State = PlayerFSMState;

namespace {

constexpr int windmill = 1400, beast = 1600, kindle = 1800, picket = 2200, tripleKick = 2400, airShow = 3400,
              food = 4200, hops = 4400, hare = 4600, teacup = 5000, tray = 5200, firecracker = 5600, cheer = 5800,
              teaTime = 6000;

class SkillTest : public BattleFixture {
protected:
    // A normal attack takes 1 of a foe's hit points, and a blow of the skill under test so many.
    static constexpr int blow = 1'000'000;
    static constexpr int64_t whole = 1'000'000'000'000;

    void SetUp() override {
        BattleFixture::SetUp();
        OpenField();
        autoSkill = true;
    }

    // The skill's owner alone on the field. It is ready at once, and then not for a long time.
    Player& With(int tid) {
        ChangeRow<tc_skill>(tid, [](auto& row) { row.BASE_DAMAGE = blow * 100.f, row.COOLTIME = 100; });
        Player& unit = Alone(TableMgr::Get<tc_skill>(tid)->PLAYER_TYPE, {tid});
        unit.GetUnitStat().attack = 1;
        SkillOf(unit).StartSkillCoolTime(0.01f);
        start = unit.Pos();
        return unit;
    }
    static SkillBase& SkillOf(Player& unit) { return *unit.SkillMgr()->Skills().front(); }
    Monster& Foe(Vec2 way) { return Spawn({.pos = start + way, .hp = whole}); }
    static BigInteger BlowsOn(const WorldUnit& foe) {
        return (BigInteger(whole) - foe.GetUnitStat().curHp + blow / 2) / blow;
    }

    bool Begins(Player& unit) {
        return PlayUntil([&] { return unit.IsSkill; }, 2);
    }
    bool Ends(Player& unit) {
        return PlayUntil([&] { return !unit.IsSkill && unit.IsFree(); }, 10);
    }
    bool Casts(Player& unit) { return Begins(unit) && Ends(unit); }

    // Casts each skill at the foes that `bring` puts at these places around its owner.
    void CastEverySkill(const std::function<std::vector<WorldUnit*>(std::array<Vec2, 2>)>& bring) {
        auto rows = TableMgr::GetAllList<tc_skill>();
        for (auto& row : rows) {
            if (row->PLAYER_TYPE == none) continue;
            SCOPED_TRACE(fmt::format("{} {}", row->TID, row->NAME_CLASS));
            Player& unit = With(row->TID);
            auto foes = bring({Vec2{3, 0}, Vec2{-7, 2}});
            EXPECT_TRUE(Casts(unit)) << "a clip that doesn't raise EndSkillAni freezes its hero";
            EXPECT_GT(SkillOf(unit).CurCoolTime(), 99);
            auto isHit = [&] { return std::ranges::any_of(foes, [](auto* foe) { return BlowsOn(*foe) > 0; }); };
            EXPECT_EQ(PlayUntil(isHit, 2), row->BASE_DAMAGE > 0);
            Wait(row->PLAY_TIME + 1);
            EXPECT_FALSE(AnEffectIsLeft(unit));
        }
    }
    bool AnEffectIsLeft(Player& unit) {
        unit.SetState(State::Pause, true);
        return !PlayUntil([] { return !World::I().Find<FxBase>(); }, 2);
    }

    Vec2 start;
};

TEST_F(SkillTest, EverySkillIsCastHurtsMonstersAndComesToItsEnd) {
    CastEverySkill([&](auto ways) {
        Scene().monsters.ClearAllMob();
        return std::vector<WorldUnit*>{&Foe(ways[0]), &Foe(ways[1])};
    });
}

TEST_F(SkillTest, EverySkillIsCastHurtsAnArenaTeamAndComesToItsEnd) {
    TableMgr::Put<tc_pvp_correct>({{0, 0, 1}});
    OpenField(eContentType::PvpStage);
    Scene().enemyInfo = std::make_shared<UserInfoClient>(MyTeam().User());
    listener.Run(Scene().CreateEnemyPlayer());
    ASSERT_TRUE(PlayUntil([] { return bool(MyTeam().opponent); }));
    CastEverySkill([&](auto ways) {
        std::vector<WorldUnit*> foes;
        for (Player* hero : Scene().EnemyTeam()->Heroes()) {
            hero->Host().SetWorldPosition(start + ways[foes.size() % 2]);
            hero->GetUnitStat().curHp = hero->GetUnitStat().viewMaxHp = whole;
            foes.push_back(hero);
        }
        return foes;
    });
}

TEST_F(SkillTest, FoodAndCheerStrengthenTheTeamAndTeaHealsIt) {
    for (int tid : {food, cheer}) {
        Player& unit = With(tid);
        Foe({3, 0});
        ASSERT_TRUE(Begins(unit));
        Wait(0.1);
        auto& buffs = MyTeam().User().buffInfos;
        EXPECT_TRUE(buffs.empty()) << "not before the clip says";
        ASSERT_TRUE(Ends(unit));
        ASSERT_EQ(buffs.size(), 1u);
        EXPECT_EQ(buffs[0]->tid, TableMgr::Get<tc_skill>(tid)->BUFF_TID);
    }
    Player& butler = With(teaTime);
    UnitStat& guest = MyTeam().Create(dorvik, 2000).GetUnitStat();
    guest.viewMaxHp = 1000, guest.curHp = 1;
    ASSERT_TRUE(Casts(butler));
    EXPECT_EQ(guest.curHp, 201);
}

TEST_F(SkillTest, ACastThatTheStageInterruptsLeavesNothingBehindAndComesAgain) {
    for (int tid : {windmill, beast, picket, airShow, hops, hare, firecracker}) {
        SCOPED_TRACE(tid);
        Player& unit = With(tid);
        Scene().monsters.ClearAllMob();
        Foe({tid == windmill || tid == hare ? 5.5f : 17, 0});
        ASSERT_TRUE(Begins(unit));
        Wait(0.9);
        ASSERT_TRUE(unit.IsSkill);
        MyTeam().PausePlayerFSM(true);
        Vec2 heldAt = unit.Pos();
        Wait(7);
        EXPECT_EQ(unit.GetFSMState(), State::Pause);
        EXPECT_EQ(unit.Pos(), heldAt);
        EXPECT_FALSE(World::I().Find<FxBase>());
        EXPECT_TRUE(unit.Host().GetBelow<CircleCollider>()->IsEnabled());
        EXPECT_EQ(SkillOf(unit).CurCoolTime(), 100);
    }
}

TEST_F(SkillTest, TheBeastChargesThroughTheFarthestFoeAndBack) {
    Player& hero = With(beast);
    Foe({8, 0}), Foe({-4, 0});
    for (float goal : {9, -5, 9})
        ASSERT_TRUE(PlayUntil([&] { return (hero.Pos() - start - Vec2{goal, 0}).Length() <= 0.2f; }, 3)) << goal;
}

TEST_F(SkillTest, TheBeastStrikesWhileItChargesAndItsPortraitCalmsDownAfterwards) {
    Scope portrait;
    FaceState face = FaceState::Idle;
    GlobalEvent::FaceUIAnimation.Add(portrait, [&](ePlayerType, FaceState state) { face = state; });
    Player& hero = With(beast);
    Monster& foe = Foe({8, 0});
    int impacts = 0;
    GlobalEvent::ImpactSkill.Add(portrait, [&](Object*, int, int) { ++impacts; });
    ASSERT_TRUE(PlayUntil([&] { return hero.GetFSMState() == State::Transform_DashAttack; }, 3));
    EXPECT_EQ(BlowsOn(foe), 0) << "his roar hurts nobody";
    EXPECT_EQ(face, FaceState::Transform);
    ASSERT_TRUE(Ends(hero));
    EXPECT_GT(impacts, 5);
    EXPECT_EQ(face, FaceState::Idle);
}

TEST_F(SkillTest, DorvikRunsUpToHisFoeAndKicksThreeTimes) {
    Player& hero = With(tripleKick);
    Monster &near = Foe({12, 0}), &far = Foe({-15, 0});
    ASSERT_TRUE(Casts(hero));
    EXPECT_NEAR(hero.Pos().x, near.Pos().x - 3.4, 0.3);
    EXPECT_EQ(BlowsOn(near), 3);
    EXPECT_EQ(BlowsOn(far), 0);
}

TEST_F(SkillTest, QuilloHopsFromEndToEndAndHomeAndOnTheSpotWhenNobodyIsLeft) {
    Player& hero = With(hops);
    Monster &first = Foe({12, 0}), &second = Foe({-9, 2});
    ASSERT_TRUE(Casts(hero));
    EXPECT_EQ(BlowsOn(first), 2);
    EXPECT_EQ(BlowsOn(second), 1);
    EXPECT_LT((hero.Pos() - start).Length(), 0.01);

    SkillOf(hero).StartSkillCoolTime(0.01f);
    ASSERT_TRUE(Begins(hero));
    Scene().monsters.ClearAllMob();
    start = hero.Pos();
    EXPECT_FALSE(PlayUntil([&] { return hero.Pos() != start; }, 5));
    EXPECT_FALSE(hero.IsSkill);
}

TEST_F(SkillTest, QuillosShotHurtsOneOfACrowdAndFindsAnotherWhenThatHasGone) {
    Player& hero = Alone(quillo);
    hero.GetUnitStat().attack = blow;
    start = hero.Pos();
    Monster &gone = Foe({-7, 0}), &one = Foe({12, 0}), &other = Foe({12, 0.1f});
    ASSERT_TRUE(PlayUntil([] { return World::I().Find<FxBase>(); }, 2));
    MyTeam().PausePlayerFSM(true);
    gone.SetActive(false);
    Wait(2);
    EXPECT_EQ(BlowsOn(one) + BlowsOn(other), 1);
}

TEST_F(SkillTest, TheTrayCutsThroughItsLineAndTheCupHitsOne) {
    for (auto [tid, behindBlows] : {std::pair{tray, 1}, {teacup, 0}}) {
        Player& butler = With(tid);
        Scene().monsters.ClearAllMob();
        Monster &first = Foe({10, 1}), &behind = Foe({11.5f, 1}), &aside = Foe({11, -5});
        ASSERT_TRUE(Casts(butler));
        Wait(1);
        EXPECT_EQ(BlowsOn(first), 1) << tid;
        EXPECT_EQ(BlowsOn(behind), behindBlows) << tid;
        EXPECT_EQ(BlowsOn(aside), 0) << tid;
    }
}

TEST_F(SkillTest, AnOnHitBuffOutlastsItsCastButNotItsTimeOrAReset) {
    Player& hero = With(kindle);
    Monster& foe = Foe({2, 0});
    ASSERT_TRUE(Casts(hero));
    Wait(TableMgr::Get<tc_skill>(kindle)->PLAY_TIME);
    BigInteger blows = BlowsOn(foe);
    EXPECT_GT(blows, 5);
    Wait(2);
    EXPECT_EQ(BlowsOn(foe), blows);

    SkillOf(hero).StartSkillCoolTime(0.01f);
    ASSERT_TRUE(Casts(hero));
    hero.ResetSkill();
    EXPECT_EQ(hero.OnHitBuffID, 0);
}

TEST_F(SkillTest, EveryCardAndEveryButlerLooksDifferent) {
    std::set<std::vector<SpritePtr>> looks;
    auto isNew = [&](ePlayerType type, int tid) {
        MyTeam().DestoryPlayer();
        std::vector<SpritePtr> look;
        for (auto& part : MyTeam().Create(type, tid).PlayerView().BodyPictures()) look.push_back(part->sprite);
        return looks.insert(look).second;
    };
    for (auto& card : TableMgr::GetAllList<tc_player>()) EXPECT_TRUE(isNew(card->TYPE, card->TID)) << card->TID;
    for (auto& butler : TableMgr::GetAllList<tc_ruzaz>()) EXPECT_TRUE(isNew(ruzaz, butler->TID)) << butler->TID;
}

}  // namespace

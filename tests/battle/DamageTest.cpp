/*
 * Checks how a blow becomes lost health. The first test feeds hand-made stats to the formulas
 * alone; the others open a field, send blows through Damage::Apply and read the units' health, or
 * look for the numbers and effects shown. The arena tests add a second team made from the player's
 * own data, so both sides have the same heroes. That team is created over several frames, and
 * nothing may ask for it before it is there.
 */
#include "game/battle/units/Damage.h"

#include "game/battle/units/effects/SmallEffects.h"
#include "game/tables/ArenaTables.h"
#include "tests/support/BattleFixture.h"

using enum ePlayerType;

TEST(DamageStepsTest, BonusesMultiplyBeforeAnythingIsDropped) {
    UnitStat stat{.addSkillDamage = 10, .addDamage_content = {0, 50}, .addDamage_bodyType = {0, 0, 20}};
    AtkData blow{1001}, skill{1001, 150, 2000};
    using enum eContentType;
    EXPECT_EQ(Damage::ComputeDamage(blow, stat, BasicStage, 0), 1001);
    // 1001 at 150 per cent and 10 per cent more for a skill is 1651.65, and the fraction is
    // dropped at the end.
    EXPECT_EQ(Damage::ComputeDamage(skill, stat, BasicStage, 1), 1651);
    // The content adds 50 per cent and body type 3 reads the third entry, 20: 1001 * 1.5 * 1.2 =
    // 1801.8.
    EXPECT_EQ(Damage::ComputeDamage(blow, stat, JJMedicineStage, 3), 1801);
    // Body type 11 lies past the end of the list and this content has no bonus, so nothing is
    // added.
    EXPECT_EQ(Damage::ComputeDamage(blow, stat, ClanDungeonStage, 11), 1001);

    stat.criticalDamage = {50, 50, 100};
    EXPECT_EQ(Damage::ComputeCriticalDamage(0, stat, 7), 7);
    // Three tiers multiply 7 by 1.5, 1.5 and 2, which is 31.5. Dropping fractions at each tier
    // would give 10, 15 and 30.
    EXPECT_EQ(Damage::ComputeCriticalDamage(3, stat, 7), 31) << "30 if each tier were rounded";
    // A double would lose the final 2, so this holds only if the sum is done in whole numbers
    // throughout.
    BigInteger huge = *BigInteger::Parse("1000000000000000000000000000002");
    EXPECT_EQ(Damage::ComputeCriticalDamage(1, stat, huge).ToString(), "1500000000000000000000000000003");
}

using DamageTest = BattleFixture;

TEST_F(DamageTest, LackOfPierceAndDefenceCostsAtMostHalf) {
    OpenField();
    Player& hero = Alone(dorvik);
    UnitStat& stat = hero.GetUnitStat();
    struct Case {
        int own, dealt, taken;
    };
    // The other side has 64 of both. A lack of 8 takes 250 off the 1000 dealt and adds 250 to the
    // 1000 taken; a lack of 16 reaches the limit of 500, where 64 stays too. A surplus, as with
    // 99, gains nothing.
    for (auto [own, dealt, taken] :
         {Case{0, 500, 1500}, {48, 500, 1500}, {56, 750, 1250}, {64, 1000, 1000}, {99, 1000, 1000}}) {
        Monster& monster = Spawn({.pos = hero.Pos(), .hp = 5000, .pierce = 64, .defence = 64});
        stat.pierce = stat.defence = own;
        // Health is filled up for each case, so that the loss is that of one blow.
        stat.curHp = stat.viewMaxHp = 5000;
        Damage::Apply({1000}, hero, monster);
        Damage::Apply({1000}, monster, hero);
        EXPECT_EQ(5000 - monster.GetUnitStat().curHp, dealt) << own;
        EXPECT_EQ(5000 - stat.curHp, taken) << own;
    }
}

TEST_F(DamageTest, FriendsTheButlerAndWhoMayNotBeAimedAtAreSpared) {
    OpenField();
    Monster &guarded = Spawn({.hp = 50, .isTarget = false}), &other = Spawn({.hp = 50});
    // Four blows that must do nothing: at one who is no target, between monsters, from the butler
    // at a hero, and at the butler.
    Damage::Apply({10}, Hero(zoffle), guarded);
    Damage::Apply({10}, guarded, other);
    Damage::Apply({10}, Hero(ruzaz), Hero(dorvik));
    Damage::Apply({10}, other, Hero(ruzaz));
    // Gives a stun that was wrongly begun a frame in which to show.
    Frame();
    EXPECT_EQ(guarded.GetUnitStat().curHp + other.GetUnitStat().curHp, 100);
    EXPECT_EQ(MyTeam().GetAllCurHp(), MyTeam().GetAllMaxHp());
    EXPECT_NE(Hero(ruzaz).GetFSMState(), PlayerFSMState::Sturn);
}

TEST_F(DamageTest, HitsLandUnseenWhileTheGameSleeps) {
    OpenField();
    Player& hero = Alone(dorvik);
    Monster& monster = Spawn({.hp = 50});
    Scene().effects.IsSleeping = true;
    Damage::Apply({10}, hero, monster);
    EXPECT_EQ(monster.GetUnitStat().curHp, 40);
    // The blow counts, but neither its number nor its effect is made. The second blow, after
    // waking, must make both.
    EXPECT_FALSE(World::I().Find<DamageHud>() || World::I().Find<HitEffect>());

    Scene().effects.IsSleeping = false;
    Damage::Apply({10}, hero, monster);
    EXPECT_TRUE(World::I().Find<DamageHud>() && World::I().Find<HitEffect>());
}

TEST_F(DamageTest, NumbersOfOnePlaceStandInLinesAndTheOldestGiveWay) {
    // Numbers left from before would take up lines and be counted below.
    Scene().effects.Clear();
    auto show = [](int value, float x, ePlayerType hero) {
        Scene().effects.ShowEnemyDamage(value, {x, -80}, eDamageType::Normal, hero);
    };
    // One place has three lines. 11 replaces 10 on the lowest, 22 and 33 stand above it, and 44
    // finds them full and takes the line of 11, the oldest. 55 is far enough away to begin at the
    // lowest line of a place of its own.
    show(10, 0, zoffle);
    show(11, 0, zoffle);  // his next blow, whose number takes the place of the last
    show(22, 0, dorvik);
    show(33, 0, pelmora);
    show(44, 0, quillo);
    show(55, 6, quillo);

    std::map<std::string, float> heights;
    for (auto* scene : World::I().Scenes()) {
        for (auto& root : scene->Roots()) {
            for (auto* number : root->GetAllBelow<DamageHud>()) {
                // A number that is switched off isn't on show, even if it still hangs in the
                // scene.
                if (!number->Host().IsActive()) continue;
                Text& text = *number->Host().GetBelow<Text>();
                heights[text.text] = text.Host().WorldPosition().y;
            }
        }
    }
    // Asserted first, because the brackets used below would add a missing number at height 0.
    ASSERT_EQ(heights.size(), 4u);
    EXPECT_FALSE(heights.contains("10") || heights.contains("11"));
    EXPECT_GT(heights["22"], heights["44"] + 0.5f);
    EXPECT_GT(heights["33"], heights["22"] + 0.5f);
    EXPECT_NEAR(heights["55"], heights["44"], 0.01);
}

// The player's own copy is the opponent.
class ArenaTeamsTest : public BattleFixture {
protected:
    void SetUp() override {
        BattleFixture::SetUp();
        OpenField(eContentType::PvpStage);
        Scene().enemyInfo = std::make_shared<UserInfoClient>(MyTeam().User());
        Scene().enemyInfo->userPresetInfo.presets.clear();
        // Runs over several frames, hence the wait; Enemy dereferences the team without asking.
        listener.Run(Scene().CreateEnemyPlayer());
        ASSERT_TRUE(PlayUntil([] { return bool(MyTeam().opponent); }));
    }
    static Team& Enemy() { return *Scene().EnemyTeam(); }
};

TEST_F(ArenaTeamsTest, BlowsFollowTheArenasOwnRule) {
    TableMgr::Put<tc_pvp_correct>({{0, 0, 1}, {0, 1, 2}, {1, 0, 0}});
    Player &mine = Hero(zoffle), &theirs = *Enemy().Get(zoffle);
    // Without critical hits the damage is the same in every run.
    for (Player* hero : {&mine, &theirs}) hero->GetUnitStat().criticalProb = {};
    // 1000 per cent is added to the whole: 1 + 10 = 11.
    EXPECT_EQ(theirs.GetUnitStat().viewMaxHp, theirs.GetUnitStat().maxHp * 11) << "pvp_correct_hp is 1000 per cent";

    mine.GetUnitStat().attackContent[eContentType::PvpStage] = 10;
    mine.GetUnitStat().pierce = 0;
    MyTeam().UseSkill = 5;
    BigInteger before = MyTeam().GetAllCurHp();
    Damage::Apply({100}, mine, theirs);
    Damage::Apply({100}, theirs, mine);
    // 100 with 10 per cent for the content is 110, doubled by the last row for my side. Having no
    // pierce takes nothing off here, unlike on the field.
    EXPECT_EQ(Enemy().GetAllMaxHp() - Enemy().GetAllCurHp(), 220) << "past the table its last row holds";
    // The factor for the other side is 0, but a blow takes at least 1.
    EXPECT_EQ(before - MyTeam().GetAllCurHp(), 1) << "no blow is worth nothing";
}

TEST_F(ArenaTeamsTest, TheSameSkillOfTheOtherTeamDoesNotAnswerMine) {
    Player &mine = Hero(dorvik), &theirs = *Enemy().Get(dorvik);
    MyTeam().PausePlayerFSM(true);
    theirs.Host().SetWorldPosition(mine.Pos() + Vec2{1, 0});
    BigInteger before = MyTeam().GetAllCurHp();
    // Both teams have a dorvik with this skill, standing side by side. The event names its caster,
    // and if theirs answered as well, my team would lose health.
    GlobalEvent::ImpactSkill(&mine.Host(), 2000, mine.SkillUseID);
    Wait(0.5);
    EXPECT_LT(Enemy().GetAllCurHp(), Enemy().GetAllMaxHp());
    EXPECT_EQ(MyTeam().GetAllCurHp(), before);
}

TEST_F(ArenaTeamsTest, TheTeamsFightUntilOneHasFallenAndTheOpponentGoesWithTheContent) {
    // Little health keeps the fight short.
    for (Player* hero : Enemy().Heroes()) hero->GetUnitStat().curHp = hero->GetUnitStat().viewMaxHp = 200;
    Enemy().PausePlayerFSM(false);
    EXPECT_TRUE(PlayUntil([] { return Enemy().IsAllDead(); }));
    EXPECT_LT(MyTeam().GetAllCurHpPercent(), 1);

    // Becomes null when the opponent is destroyed, which is how the test sees that he went with
    // the arena.
    Ref<Player> opponent = Enemy().Get(quillo);
    GlobalEvent::ChangeContent(eContentType::BasicStage, 1, true, false);
    ASSERT_TRUE(PlayUntil([] { return !Scene().IsChangeContent(); }));
    EXPECT_FALSE(opponent);
    EXPECT_FALSE(Hero(zoffle).PvpMode());
    // The arena's elevenfold health must be gone again.
    EXPECT_EQ(Stat(zoffle).viewMaxHp, Stat(zoffle).maxHp);
}

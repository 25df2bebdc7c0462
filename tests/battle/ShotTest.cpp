// The effects that fly, each in the barest template that it works with.
#include "engine/asset/TemplateReader.h"
#include "game/battle/units/effects/FxBase.h"
#include "game/core/assets/MonoPoolMgr.h"
#include "game/net/Reconnect.h"
#include "game/tables/SkillTables.h"
#include "tests/support/BattleFixture.h"

using testing::ElementsAre;

namespace {

class ShotTest : public BattleFixture {
protected:
    void SetUp() override {
        BattleFixture::SetUp();
        OpenField();
        hero = &Alone(ePlayerType::quillo);
        MyTeam().PausePlayerFSM(true);
        hero->GetUnitStat().attack = 10;
        // 300 per cent of an attack of 10 makes 30 for each hit of the skill; a normal attack does
        // 10.
        ChangeRow<tc_skill>(skill, [](auto& row) { row.BASE_DAMAGE = 300; });
        GlobalEvent::HitEffect.Add(listener, [this](Vec2 pos, int, int) { landings.push_back(pos); });
        // Shots open this hit effect by its path, so it needs a template as well.
        Describe("01_Contents/World/Effect/RES/Bundle/Prefabs/FxMeleeBulletHit", "FxBase");
    }
    static void Describe(const std::string& path, const std::string& type) {
        std::string text = fmt::format(R"(<{} with="CircleCollider" radius="0.6"/>)", type);
        // A pool of one copy, so a shot that has ended is handed out again by the next Fire of its
        // type.
        MonoPoolMgr::I().RegistPool(path, *TemplateReader::Read(path, type, text), 1);
    }
    Lent<FxBase> Fire(const std::string& type, int tid = skill) {
        // The type serves as the path too, and has to be registered before Play can find it.
        Describe(type, type);
        return &FxManager::I().Play(type, hero->Pos() + Vec2{0, 0.6f}, *hero, tid);
    }
    bool Ends(Lent<FxBase> shot) {
        // The handle becomes empty when the shot returns to its pool.
        return PlayUntil([&] { return !shot; }, 4);
    }
    Monster& Put(float x, float y = 0) {
        monsters.push_back(&Spawn({.pos = hero->Pos() + Vec2{x, y}, .hp = 1000}));
        return *monsters.back();
    }
    // What each monster has lost since the last look.
    std::vector<int64_t> Wounds() {
        // Listed in the order of Put. Each look fills the health up to 1000 again, so shots are
        // measured one by one.
        std::vector<int64_t> wounds;
        for (Monster* monster : monsters)
            wounds.push_back(1000 - std::exchange(monster->GetUnitStat().curHp, 1000).ToInt64());
        return wounds;
    }

    static constexpr int skill = 2000;
    Player* hero = nullptr;
    std::vector<Monster*> monsters;
    std::vector<Vec2> landings;
};

TEST_F(ShotTest, EachKindHurtsWhomItShould) {
    hero->target = &Put(8);
    // Only 0.3 behind the target, near enough to be caught by the same bullet.
    Put(8.3f);
    ASSERT_TRUE(Ends(Fire("FxBullet")));
    EXPECT_THAT(Wounds(), ElementsAre(30, 30));
    ASSERT_TRUE(Ends(Fire("FxMeleeBullet", 0)));
    // A single monster is hit, but either may be the one, as they stand so close.
    EXPECT_THAT(Wounds(), testing::UnorderedElementsAre(10, 0));
    EXPECT_EQ(landings.size(), 1u) << "a normal attack tells no skill";

    Put(14);
    // Off the line of the other three, so even the piercing shot must miss it.
    Put(4, 5);
    ASSERT_TRUE(Ends(Fire("FxBulletRuzaz")));
    EXPECT_THAT(Wounds(), ElementsAre(30, 0, 0, 0));
    ASSERT_TRUE(Ends(Fire("FxPierceRuzaz")));
    EXPECT_THAT(Wounds(), ElementsAre(30, 30, 30, 0));

    ASSERT_TRUE(Ends(Fire("FxDrop")));
    EXPECT_THAT(Wounds(), ElementsAre(0, 0, 0, 0));
    ASSERT_EQ(landings.size(), 3u);
    // The drop goes to the nearest foe: this one is about 6.4 away, the first one 8. It does no
    // damage itself, but tells where it came down.
    EXPECT_LT((landings.back() - monsters[3]->GetNearHitPos(hero->Pos())).Length(), 0.21f);
}

TEST_F(ShotTest, AShotLooksForItsNextTargetInTheFrameInWhichTheSessionEnds) {
    Monster& target = Put(20);
    Fire("FxBullet");
    target.TakeDamage(1000);
    // Follows the kill with no frame between, so the shot has lost its target when the session
    // goes down.
    Network::ForceDisconnectPopup("", true);
    // Long enough for a step of physics.
    mEngine->Step(0.1);
    EXPECT_TRUE(Until("mBtn1"));
    EXPECT_FALSE(GameSceneManager::Find());
}

TEST_F(ShotTest, AShotMissesWhoWalksAwayAndTurnsFromWhoFalls) {
    Monster& runner = Put(10);
    auto shot = Fire("FxBullet");
    // To the other side of the hero, far from the shot's path. It still lands and tells so, but
    // wounds nobody.
    runner.Host().SetWorldPosition(hero->Pos() + Vec2{-10, 0});
    ASSERT_TRUE(Ends(shot));
    EXPECT_THAT(Wounds(), ElementsAre(0));
    EXPECT_EQ(landings.size(), 1u);

    // Not made with Put, so Wounds leaves it out and the 30 must be the runner's.
    Monster& falling = Spawn({.pos = hero->Pos() + Vec2{12, 0}, .hp = 1});
    hero->target = &falling;
    shot = Fire("FxBulletRuzaz");
    falling.TakeDamage(1);
    ASSERT_TRUE(Ends(shot));
    EXPECT_THAT(Wounds(), ElementsAre(30));

    // The pointers in monsters are of no use from here on, so Wounds may not be called again.
    Scene().monsters.ClearAllMob();
    for (const char* type : {"FxBullet", "FxBulletRuzaz", "FxOnHitBullet", "FxPierceRuzaz", "FxDrop"})
        EXPECT_TRUE(Ends(Fire(type))) << type;
    EXPECT_EQ(landings.size(), 2u) << "without a foe they vanish";
}

TEST_F(ShotTest, AnEffectOnAHeroGoesWithHimAndComesBackFree) {
    auto aura = Fire("FxBase");
    aura->FollowOwner();
    hero->MoveTo({3, -100});
    Frame();
    EXPECT_EQ(aura->Host().WorldPosition(), hero->Pos());

    // Kept only to recognise the copy when the pool hands it out again.
    FxBase* copy = aura.Get();
    MyTeam().DestoryPlayer();
    Frame();
    EXPECT_FALSE(aura);
    // The old hero is destroyed, so the pointer must be renewed before Fire uses it.
    hero = &Alone(ePlayerType::dorvik);
    ASSERT_EQ(Fire("FxBase").Get(), copy);
    hero->MoveTo({3, -100});
    Frame();
    // This time nobody called FollowOwner, so the reused copy must stay behind when the new hero
    // moves.
    EXPECT_NE(copy->Host().WorldPosition(), hero->Pos());
}

}  // namespace

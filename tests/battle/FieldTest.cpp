// The map, the camera, and the monsters and backgrounds that come and go on the field.
#include "engine/asset/Assets.h"
#include "engine/physics/Collider.h"
#include "game/battle/map/BackgroundLayer.h"
#include "game/battle/scene/ContentMode.h"
#include "game/tables/StageTables.h"
#include "tests/support/BattleFixture.h"

namespace {

class FieldTest : public BattleFixture {
protected:
    void SetUp() override {
        BattleFixture::SetUp();
        OpenField();
    }
    static MainBGCtrler& Map() { return Scene().Map(); }
    static void SetBG(int tid) { Map().SetBG(*TableMgr::Get<tc_stage_bg>(tid)); }
    // Of a template: pictures open their bundles on demand.
    static bool IsOpen(const std::string& path) { return Assets::I().Find<Object>(path) != nullptr; }

    static Camera& Cam() { return *Camera::Main(); }
    // The size at which the camera comes to rest.
    float SettledSize() {
        // The camera glides to a new size, so it is read only after it has had time to arrive.
        Wait(2);
        return Cam().size;
    }
};

TEST_F(FieldTest, SpotsPastTheLastAreUsedAgainOrFallBack) {
    // Indexes past the last spot start over, so 14 comes round to the same spot as 2.
    EXPECT_EQ(Map().GetSpawnPos(1, 14), Map().GetSpawnPos(1, 2));
    EXPECT_NE(Map().GetSpawnPos(3, 0), Map().GetSpawnPos(0, 0));
    // The waves run from 0 to 3; a number just outside on either side is treated as wave 0.
    for (int unknown : {-1, 4}) EXPECT_EQ(Map().GetSpawnPos(unknown, 1), Map().GetSpawnPos(0, 1));
    EXPECT_EQ(Map().GetExplosionPos(99), Map().GetExplosionPos(0));
    // Unlike the others, this one gives the origin for an index past the end.
    EXPECT_EQ(Map().GetEventMeteorPos(Map().GetEventMeteorCount()), Vec2());
    // The same index is asked for twice on purpose: each call scatters the place anew.
    EXPECT_NE(Map().GetEventMeteorPos(0), Map().GetEventMeteorPos(0));
}

TEST_F(FieldTest, EverySpotLiesWhereHeroesCanGo) {
    auto isOn = [](int type, Vec2 spot) {
        MapInfo map = MapInfo::Of(type);
        return spot.x >= map.min.x && spot.x <= map.max.x && spot.y >= map.min.y && spot.y <= map.max.y;
    };
    // Twenty goes past the spots of a wave, so indexes that start over are covered too.
    for (int i = 0; i < 20; ++i) {
        for (int wave = 0; wave < 4; ++wave) EXPECT_TRUE(isOn(0, Map().GetSpawnPos(wave, i))) << i;
        for (int wave = 0; wave < 3; ++wave) {
            EXPECT_TRUE(isOn(0, Map().GetTimeAttackSpawnPos(wave, i))) << i;
            // Each wave of this dungeon has its own map, 3 to 5, while the others above use map 0.
            EXPECT_TRUE(isOn(3 + wave, Map().GetLimitDungeonSpawnPos(wave, i))) << i;
        }
        EXPECT_TRUE(isOn(0, Map().GetDemolitionSpawnPos(i)) && isOn(0, Map().GetPuzzleSpawnPos(i))) << i;
    }
    // These lists are walked only up to their counts, as an index past the end may give no real
    // spot.
    for (int i = 0; i < Map().GetBossMeteorCount(); ++i) EXPECT_TRUE(isOn(1, Map().GetBossMeteorPos(i))) << i;
    for (int i = 0; i < Map().GetEventMeteorCount(); ++i) EXPECT_TRUE(isOn(2, Map().GetEventMeteorPos(i))) << i;
    for (int i = 0; i < Map().GetEventCardCount(); ++i) EXPECT_TRUE(isOn(2, Map().GetEventCardPos(i))) << i;
    for (int i = 0; i < Map().GetEventFlexCount(); ++i) EXPECT_TRUE(isOn(2, Map().GetEventFlexPos(i))) << i;
}

TEST_F(FieldTest, EveryUnitBeginsWhereItCanStand) {
    for (auto type : {eContentType::PvpStage, eContentType::ClanRaidBigBossStage, eContentType::SpacePoliceStage}) {
        const ContentMode& mode = ContentMode::Of(type);
        MyTeam().InitPlayer(mode.places, mode.fsmType, MapInfo::Of(mode.mapType));
        // Within moves a place into the bounds of the unit's map, so a unit that is already inside
        // comes back unchanged.
        for (Player* unit : MyTeam().Units()) EXPECT_EQ(unit->Pos(), unit->Within(unit->Pos())) << int(type);
    }
}

TEST_F(FieldTest, FencesOpenOneByOneAndGoWithTheNextBackground) {
    auto closed = [] { return Map().Host().GetAllBelow<BoxCollider>().size(); };
    Map().ShowFence(true);
    Map().OffFence(0);
    // There are three fences, 0 to 2, so this one doesn't exist and must change nothing. That
    // leaves two closed here and three after OnFenceAll.
    Map().OffFence(3);
    EXPECT_EQ(closed(), 2u);
    Map().OnFenceAll();
    EXPECT_EQ(closed(), 3u);
    // The fences are not carried over to a new background.
    SetBG(1);
    EXPECT_EQ(closed(), 0u);
}

TEST_F(FieldTest, EveryBackgroundShowsAndClosesWithTheNext) {
    std::string before;
    for (auto& row : TableMgr::GetAllList<tc_stage_bg>()) {
        SetBG(row->TID);
        Frame();
        EXPECT_EQ(Map().Host().Find("mBossStage")->IsActive(), row->BOSS > 0);
        EXPECT_TRUE(Map().Host().GetBelow<BackgroundLayer>()) << row->TID;
        // Still the path of the previous round, whose picture must be closed by now; in the first
        // round there is none.
        EXPECT_FALSE(!before.empty() && IsOpen(before)) << before;
        before = fmt::format("01_Contents/World/WorldMainBG/{0}/RES/Bundle/Textures/Scenery_{0}", row->TID);
        EXPECT_TRUE(IsOpen(before)) << before;
    }
}

TEST_F(FieldTest, EveryMonsterOfTheLandscapesStrikesDiesAndIsLetGo) {
    for (auto& row : TableMgr::GetAllList<tc_monster>()) {
        // The landscapes' monsters have ids up to 1010; the rest are left to other tests.
        if (row->TID > 1010) continue;
        SCOPED_TRACE(row->PATH);
        Player& hero = Hero(ePlayerType::zoffle);
        // Taken anew for each monster, since the hero may already be wounded by the one before.
        BigInteger whole = hero.GetUnitStat().curHp;
        // A hero who fought back could kill the monster before it strikes.
        MyTeam().PausePlayerFSM(true);
        Lent<Monster> monster =
            &Spawn({.tid = row->TID, .pos = hero.Pos() + Vec2{5, -2}, .hp = 100, .attack = 5}, eFSMType::Basic);
        ASSERT_TRUE(PlayUntil([&] { return hero.GetUnitStat().curHp < whole; }, 6));
        // Waits until the strike is over, so that the monster dies from rest and not in the middle
        // of an attack.
        ASSERT_TRUE(PlayUntil([&] { return monster->GetMobFSMState() == MonsterFSMState::Idle; }, 1));
        monster->TakeDamage(100);
        ASSERT_TRUE(PlayUntil([&] { return !monster; }, 2));

        std::string path = fmt::format("01_Contents/World/Monster/{0}/RES/Bundle/Monster_{0}", row->PATH);
        // The monster is gone, but its template stays open for the next one until the field is
        // opened again.
        EXPECT_TRUE(IsOpen(path));
        OpenField();
        EXPECT_FALSE(IsOpen(path));
    }
}

TEST_F(FieldTest, TheCameraZoomsByStepsAndButtonsWithinLimits) {
    GlobalEvent::ChangeCamZoom(1);
    EXPECT_FLOAT_EQ(SettledSize(), 9.6f);
    GlobalEvent::ChangeTrackingZoomInOut(-1);
    // The buttons add to the size that the step has set: 9.6 - 1 = 8.6.
    EXPECT_FLOAT_EQ(SettledSize(), 8.6f);
    for (auto [step, limit] : {std::pair{-1.f, 3.f}, {1.f, 16.f}}) {
        // Thirty presses are more than enough for the whole way from 3 to 16, so the size must
        // stop at the limit.
        for (int press = 0; press < 30; ++press) GlobalEvent::ChangeTrackingZoomInOut(step);
        EXPECT_FLOAT_EQ(SettledSize(), limit);
    }
    GlobalEvent::MainCamZoomSE("3;5;0;1");
    // Half of the way from 3 to 5 is done in half of the time, which makes 4.
    Wait(0.5);
    EXPECT_NEAR(Cam().size, 4, 0.1);
    EXPECT_FLOAT_EQ(SettledSize(), 5);
    // One unreadable part spoils the whole text: the camera stays at 5 and doesn't go to 3.
    GlobalEvent::MainCamZoom("3;oops");
    EXPECT_FLOAT_EQ(SettledSize(), 5);
    GlobalEvent::ChangeCamZoom(0);
    EXPECT_FLOAT_EQ(SettledSize(), 6.6f);
}

TEST_F(FieldTest, TheCameraFollowsUpToTheEdgeOfTheMap) {
    Object& target = Object::New("Target");
    GlobalEvent::ChangeCamZoom(0);
    GlobalEvent::ChangeTrackingTarget(&target);
    target.SetWorldPosition({5, -99});
    Wait(4);
    EXPECT_NEAR(Cam().Sight().Center().x, 5, 0.01);
    // Far outside the map, so the camera has to stop before it reaches the target.
    target.SetWorldPosition({100, -99});
    Wait(4);
    const MapInfo& map = Scene().mapInfo;
    // The size of a map is measured from its centre to its edge, so their sum is the right border,
    // where the view must end.
    EXPECT_NEAR(Cam().Sight().x + Cam().Sight().w, map.center.x + map.size.x, 0.01);
    GlobalEvent::ChangeTrackingTarget(nullptr);
    // Without a target the camera is back at the centre at once, with no wait.
    EXPECT_NEAR(Cam().Sight().Center().x, Scene().Center().WorldPosition().x, 0.01);
}

TEST_F(FieldTest, AShakeEndsWhereItBeganAndCanBeSwitchedOff) {
    // The shake moves the camera's parent and not the camera, which keeps it apart from following.
    // At rest the parent is at zero.
    auto isDisplaced = [] { return Vec2(Cam().Host().Parent()->Position()) != Vec2(); };
    GlobalEvent::CamShake({1, 1, 5});
    // Replaces the longer shake. If the first one went on for its 5, the camera would still be
    // displaced after 0.4.
    GlobalEvent::CamShake({0.2f, 0.2f, 0.3f});
    EXPECT_TRUE(isDisplaced());
    Wait(0.4);
    EXPECT_FALSE(isDisplaced());
    GlobalEvent::CamShake({1, 1});
    Scene().effects.Options().IsShakeCam.Set(false);
    // With the option off, this call must start nothing and also leave nothing of the shake that
    // was running.
    GlobalEvent::CamShake({1, 1, 1});
    EXPECT_FALSE(isDisplaced());
}

}  // namespace

/*
 * Brings a new player from the first screen into the battle, and then sets up fights under
 * control. SetUp taps through the terms, and GetIn signs in, seeds the rolls and waits for a
 * running stage. From there a test can call OpenField for a quiet run, Alone for its one hero and
 * Spawn for monsters. All waiting goes frame by frame and is limited in game time.
 */
#include "tests/support/BattleFixture.h"

#include "engine/math/Random.h"
#include "game/tables/HeroTables.h"
#include "game/tables/StageTables.h"
#include "game/userdata/queries/PresetInfoExtension.h"
#include "tests/support/Seed.h"

namespace {

// Its Fight waits for a condition that never holds and IsLost stays false, so the run neither ends
// nor brings anything onto the field.
class OpenRun : public StageCtrlBase {
    void SetUp(int) override {}
    Task<> Intro() override { co_return; }
    Task<> Fight() override {
        co_await Until([] { return false; });
    }
    bool IsLost() const override { return false; }
};

}  // namespace

void BattleFixture::SetUp() {
    Start();
    for (const char* step : {"Terms", "Privacy", "btn_ok"}) ASSERT_TRUE(Tap(step)) << step;
    GetIn();
    // A failed ASSERT leaves only GetIn itself, so SetUp has to stop here on its own.
    if (HasFatalFailure()) return;
    GlobalEvent::GetAutoSkill.Add(listener, [this] { return autoSkill; });
    GlobalEvent::IsTryStage.Add(listener, [this] { return tryStage; });
}

void BattleFixture::GetIn() {
    for (double end = Clock::I().RealNow() + 120; !GameSceneManager::Find(); Frame()) {
        ASSERT_LT(Clock::I().RealNow(), end) << "the player doesn't get in";
        for (const char* way : {"mBtn1", "btn_connect", "btnGuest"}) {
            // At most one tap that works per frame; then the screen gets a frame to react.
            if (Sees(way) && Play(Hand::Tap(way))) break;
        }
    }
    // Seeded after signing in, so that rolls used up on the way don't shift those of the battle.
    Random::Seed(TestSeed());
    ASSERT_TRUE(PlayUntil([] { return Scene().CurStageCtrl() && !Scene().IsChangeContent(); }));
}

void BattleFixture::TearDown() {
    listener.End();
    for (auto& line : mLog.Lines()) EXPECT_TRUE(expectsErrors || line.level != LogLevel::Error) << line.text;
}

bool BattleFixture::PlayUntil(const std::function<bool()>& holds, double seconds) {
    // Checks before the first step: a condition that holds already costs no frame.
    for (double end = Clock::I().RealNow() + seconds; !holds(); Frame()) {
        if (Clock::I().RealNow() > end) return false;
    }
    return true;
}

void BattleFixture::OpenField(eContentType type) {
    Scene().StartRun(std::make_shared<OpenRun>(), type, 1);
}

Player& BattleFixture::Alone(ePlayerType type, std::vector<int> skills) {
    PlayerEquipInfo party = PresetInfoExtension::GetPlayerEquipInfo(MyTeam().User(), -1);
    // The array has to follow the order of ePlayerType, which counts from 1: type 1 takes index 0,
    // zoffle.
    int tid = std::array{party.zoffle, party.dorvik, party.pelmora, party.quillo, party.ruzaz}[size_t(type) - 1];
    if (type == ePlayerType::ruzaz) {
        ChangeRow<tc_ruzaz>(tid, [&](auto& row) { row.SKILL = skills; });
    } else {
        ChangeRow<tc_player>(tid, [&](auto& row) { row.ACTIVE_SKILL_TID = skills; });
    }
    // The skills are in the table by now, so the new unit is created from the changed row.
    MyTeam().DestoryPlayer();
    Player& unit = MyTeam().Create(type, tid);
    EntryPlaces middle;
    middle.fill((Scene().mapInfo.min + Scene().mapInfo.max) / 2);
    MyTeam().InitPlayer(middle, eFSMType::Basic, Scene().mapInfo);
    // The handler can outlive the unit, so it checks its reference before each use.
    auto withoutCriticals = [unit = Ref(&unit)](auto&&...) {
        if (unit) unit->GetUnitStat().criticalProb = {};
    };
    withoutCriticals();
    // Every buff has the stats reckoned anew.
    MyTeam().User().buffInfos.changed.Add(listener, withoutCriticals);
    GlobalEvent::SetSelectPlayer(type);
    return unit;
}

Monster& BattleFixture::Spawn(MonsterInitParam param, eFSMType type) {
    // A tid of 0 means the first monster in the table.
    if (!param.tid) param.tid = TableMgr::GetAllList<tc_monster>().front()->TID;
    param.type = type;
    return Scene().monsters.Spawn(param);
}

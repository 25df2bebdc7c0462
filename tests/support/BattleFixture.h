// The whole game with a new player in its battle, stepped frame by frame. A test either watches the basic stage, or
// opens an empty field and puts onto it what it wants to see:
//
//     OpenField();
//     Player& dorvik = Alone(ePlayerType::dorvik, {2000});
//     Monster& slime = Spawn({.pos = dorvik.Pos() + Vec2{3, 0}, .hp = 1000});
//     autoSkill = true;
//     ASSERT_TRUE(PlayUntil([&] { return dorvik.IsSkill; }));
#pragma once

#include "game/battle/scene/GameSceneManager.h"
#include "game/battle/scene/StageCtrlBase.h"
#include "game/battle/units/Player.h"
#include "game/core/app/GlobalEvent.h"
#include "tests/support/PlayFixture.h"

class BattleFixture : public PlayFixture {
protected:
    // Signs in, and plays up to the first frame of the first stage. The rolls from there on are always the same.
    void SetUp() override;
    // Like SetUp, after the game has been restarted.
    void GetIn();
    // Fails the test on errors in the log, unless `expectsErrors` is set.
    void TearDown() override;
    bool expectsErrors = false;

    static GameSceneManager& Scene() { return *GameSceneManager::Find(); }
    static Team& MyTeam() { return Scene().MyTeam(); }
    static Player& Hero(ePlayerType type) { return *MyTeam().Get(type); }
    // The record that a hero fights with.
    static UnitStat& Stat(ePlayerType type) { return Hero(type).GetUnitStat(); }

    // Plays until this holds; false when it doesn't within so many seconds of game time.
    bool PlayUntil(const std::function<bool()>& holds, double seconds = 60);

    // Begins a run in which nothing happens by itself and that never ends.
    void OpenField(eContentType type = eContentType::BasicStage);
    // Leaves only this unit on the field, in the middle, with just these skills and without critical hits.
    Player& Alone(ePlayerType type, std::vector<int> skills = {});
    // A monster of the first kind that stands still and never strikes, unless the test says otherwise.
    Monster& Spawn(MonsterInitParam param, eFSMType type = eFSMType::Damage);

    // Changes a row of a table, for the client and the server.
    template <class Row>
    static void ChangeRow(int tid, const std::function<void(Row&)>& change) {
        std::vector<Row> rows;
        for (auto& row : TableMgr::GetAllList<Row>()) {
            rows.push_back(*row);
            if (row->TID == tid) change(rows.back());
        }
        TableMgr::Put(std::move(rows));
    }

    // The player's switches.
    bool autoSkill = false, tryStage = false;
    // Owns the handlers of a test.
    Scope listener;
};

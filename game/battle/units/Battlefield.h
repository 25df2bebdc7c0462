// What the units, skills and effects see of the battlefield: the map, both teams and the monsters. GameSceneManager
// derives from it and leads from one run to the next; nobody who fights needs to know of that.
#pragma once

#include "game/battle/map/MainBGCtrler.h"
#include "game/battle/units/MonsterField.h"
#include "game/battle/units/Team.h"
#include "game/battle/units/effects/BattleEffects.h"
#include "game/core/app/SceneManagerBase.h"

class Battlefield : public SceneManagerBase {
    COMPONENT(Battlefield, mMainBGCtrler)

public:
    // The loaded battlefield, or null.
    static Battlefield* Find();

    MonsterField monsters;
    BattleEffects effects;
    MapInfo mapInfo;
    MainBGCtrler& Map() const { return *mMainBGCtrler; }
    // The content mode that is being fought.
    eContentType CurContent() const { return mCurContent; }

    Team& MyTeam() const { return *mMyTeam; }
    // The hero whom the player steers.
    ePlayerType SelectPlayer() const { return mSelectPlayer; }
    // The opponent's team; null outside the arena.
    Team* EnemyTeam() const { return mEnemyTeam.get(); }

    // A monster reports that it was hit, and that it starts dying.
    virtual void TakeDamageMonster(Monster& monster, const BigInteger& damage) = 0;
    virtual void DyingMonster(Monster& monster) = 0;

protected:
    void RunScene() override;
    void OnDestroyed() override;

    std::unique_ptr<Team> mMyTeam, mEnemyTeam;
    ePlayerType mSelectPlayer = ePlayerType::zoffle;
    eContentType mCurContent = eContentType::BasicStage;

private:
    Ref<MainBGCtrler> mMainBGCtrler;
};

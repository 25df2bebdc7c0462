// The base class of modes with waves, and five such modes.
#include "game/battle/modes/WaveStageCtrl.h"

#include <numeric>

#include "engine/math/Random.h"
#include "game/battle/scene/ContentMode.h"
#include "game/battle/scene/GameSceneManager.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/GaugeType.h"
#include "game/core/app/GlobalEvent.h"
#include "game/net/ClanCalls.h"
#include "game/tables/ConstTables.h"
#include "game/tables/ModeTables.h"
#include "game/tables/NeededRow.h"
#include "game/userdata/queries/ContentInfoExtension.h"

using ContentInfoExtension::GetClearedLevel;

// Makes the monster kinds ready before any of them is spawned. It may run several times in a run,
// as the puzzle calls it for each level.
void WaveStageCtrl::AddMonsters(const std::vector<int>& kinds) {
    for (int kind : kinds) Scene().monsters.AddMonster(kind);
}

void WaveStageCtrl::ShowWave(int wave, size_t waves) {
    GlobalEvent::RefreshGauge(wave + 1, waves, 0, 0, eGaugeType::normal);
}

std::vector<int> WaveStageCtrl::ShuffledWaves(size_t count) {
    std::vector<int> waves(count);
    std::iota(waves.begin(), waves.end(), 0);
    std::ranges::shuffle(waves, Random::Generator());
    return waves;
}

// The monsters appear one by one, and only after the last one does the task wait for their defeat.
// The kinds take turns: with three kinds, the monster with i = 4 is of kind 1. For an empty list,
// the divisor 1 avoids a division by zero, and at() throws instead.
Task<> WaveStageCtrl::FightWave(int wave, int count) {
    co_await Announce(wave + 1);
    for (int i = 0; i < count; ++i) {
        Spawn({.tid = mKinds.at(size_t(i) % std::max<size_t>(mKinds.size(), 1)),
               .pos = Scattered(SpawnPos(wave, i)),
               .hp = mHp,
               .attack = mAttack});
        if (mPace.gap > 0) {
            co_await Delay(mPace.gap);
        } else {
            co_await NextTick();
        }
    }
    // Ends the hold that Announce may have placed on the clock. The pause after the last monster
    // is already over by then.
    mPause = false;
    co_await Beaten();
}

Task<> WaveStageCtrl::FightBoss(int tid, BigInteger hp, BigInteger attack) {
    // The gauge is full before the banner opens, so it doesn't show the last wave's number during
    // the announcement.
    GlobalEvent::RefreshGauge(hp, hp, 0, 0, eGaugeType::percent);
    // Waves are announced from 1 upwards, so 0 sets the boss apart from them.
    co_await Announce(0);
    Spawn({.tid = tid, .pos = Map().GetBossSpawnPos(), .hp = hp, .attack = attack, .refrshGauge = true});
    mPause = false;
    co_await Beaten();
}

Task<> WaveStageCtrl::Announce(int number) {
    // This comes before the check for a banner, so that a pace without one can still hold the
    // clock while its monsters appear.
    mPause = mPace.holdsClock;
    if (mPace.bannerTime <= 0) co_return;
    GlobalEvent::OpenStageWaveInfoFlowUI(number);
    co_await Delay(mPace.bannerTime);
}

// Picks a random direction and then a distance of at most mPace.scatter. With 0.7 a monster stands
// no further than 0.7 from its spot, and with 0 exactly on it.
Vec2 WaveStageCtrl::Scattered(Vec2 spot) const {
    Vec2 aside = Vec2{Random::Range(-1.f, 1.f), Random::Range(-1.f, 1.f)}.Normalized();
    return spot + aside * Random::Range(0.f, mPace.scatter);
}

// The bank: each wave appears deeper in the vault. The gauge counts down the monsters of all waves.
class RazizBankStageCtrl : public WaveStageCtrl {
public:
    RazizBankStageCtrl() : WaveStageCtrl({.bannerTime = 2000, .gap = 50, .scatter = 0.7f, .holdsClock = true}) {}

private:
    void SetUp(int) override {
        // Replaces the level that the run was entered with by the one after the highest cleared.
        // The row and the report of a clear both depend on it.
        mLevel = GetClearedLevel(Mode().type) + 1;
        mTcStage = NeededRow<tc_raziz_bank_stage>(mLevel);
        SetBG(mTcStage->BG_TID);
        SetMobs(*mTcStage);
        ShowGauge();
    }

    Task<> Fight() override {
        for (int wave = 0; int count : mTcStage->WAVE) {
            co_await FightWave(wave, count);
            ++wave;
        }
    }

    Vec2 SpawnPos(int wave, int index) const override { return Map().GetTimeAttackSpawnPos(wave, index); }

    void DyingMonster(Monster& monster) override {
        // The base class counts the kill, so it has to come before the gauge is drawn.
        WaveStageCtrl::DyingMonster(monster);
        ShowGauge();
    }

    void ShowGauge() const {
        // mKillMob runs on through all waves, so it is measured against their sum. With waves of
        // 5, 8 and 10 monsters, the gauge stands at 5 of 23 after the first.
        int total = std::reduce(mTcStage->WAVE.begin(), mTcStage->WAVE.end());
        GlobalEvent::RefreshGauge(mKillMob, total, 0, 0, eGaugeType::reverse);
    }

    Shared<const tc_raziz_bank_stage> mTcStage;
};
NAMED_CLASS(StageCtrlBase, RazizBankStageCtrl)

// A floor of the game center. The gauge shows the hit points of the whole wave.
class GameCenterStageCtrl : public WaveStageCtrl {
public:
    GameCenterStageCtrl() : WaveStageCtrl({.bannerTime = 1000, .gap = 50, .scatter = 0.7f, .holdsClock = true}) {}

private:
    void SetUp(int) override {
        mLevel = GetClearedLevel(Mode().type) + 1;
        mTcStage = NeededRow<tc_game_center_stage>(mLevel);
        // A floor with a single wave needs no announcement. Announce then skips the banner but
        // still holds the clock until the wave has spawned.
        if (mTcStage->WAVE.size() < 2) mPace.bannerTime = 0;
        SetBG(mTcStage->BG_TID);
        SetMobs(*mTcStage);
        GlobalEvent::RefreshStageInfoUI(Mode().type, mLevel);
        // Fills the gauge for the time before the fight, which then fills it again for each wave.
        // A row without waves throws here.
        FillGauge(mTcStage->WAVE.at(0));
    }

    Task<> Fight() override {
        for (int wave = 0; int count : mTcStage->WAVE) {
            FillGauge(count);
            co_await FightWave(wave, count);
            ++wave;
        }
    }

    Vec2 SpawnPos(int, int index) const override { return Map().GetDemolitionSpawnPos(index); }

    void FillGauge(int count) {
        // All monsters of a wave have the same hit points, so 8 monsters with 1000 each make a
        // gauge of 8000. It must be set before the wave spawns, as each hit is measured against
        // it.
        mTotalHp = mTcStage->MOB_HP * count;
        GlobalEvent::RefreshGauge(mTotalHp, mTotalHp, 0, 0, eGaugeType::normal);
    }

    void TakeDamageMonster(Monster&, const BigInteger&) override {
        BigInteger left;
        // Adds up what the monsters have left instead of subtracting the damage.
        for (Monster* monster : Scene().monsters.GetAllMonsters()) left += monster->GetUnitStat().curHp;
        GlobalEvent::RefreshGauge(left, mTotalHp, 0, 0, eGaugeType::normal);
    }

    Shared<const tc_game_center_stage> mTcStage;
    BigInteger mTotalHp;
};
NAMED_CLASS(StageCtrlBase, GameCenterStageCtrl)

// The clan's dungeon works like a basic stage, but the time only runs while there are monsters to fight.
class ClanDungeonStageCtrl : public WaveStageCtrl {
public:
    ClanDungeonStageCtrl() : WaveStageCtrl({.bannerTime = 1200, .gap = 50, .scatter = 0.7f, .holdsClock = true}) {}

private:
    void SetUp(int level) override {
        mTcStage = NeededRow<tc_clan_dungeon_stage>(level);
        // Each wave gets a set of spawn points of its own, in an order that changes from run to
        // run. With {2, 0, 1}, the first wave appears at set 2.
        mLstWave = ShuffledWaves(mTcStage->WAVE.size());
        SetBG(mTcStage->BG_TID);
        SetMobs(*mTcStage);
        if (mTcStage->BOSS_TID >= 1) AddMonsters({mTcStage->BOSS_TID});
        ShowWave(0, mTcStage->WAVE.size());
    }

    Task<> Fight() override { return FightLevel(mTcStage); }

    Vec2 SpawnPos(int wave, int index) const override { return Map().GetSpawnPos(mLstWave.at(size_t(wave)), index); }

    Task<bool> Cleared() override {
        // SetUp leaves mLevel alone, so this reports the level that the dungeon was entered with.
        auto report = co_await Network::SendClearClanDungeon(mLevel);
        // A reply leads on, and so does a missing one, after the server has been asked. Only a
        // refusal yields false, which sends the run back to the basic stage.
        co_return bool(report) || FindsOutAbout(report);
    }

    Shared<const tc_clan_dungeon_stage> mTcStage;
    // For each wave, the number of the map's set of spawn points.
    std::vector<int> mLstWave;
};
NAMED_CLASS(StageCtrlBase, ClanDungeonStageCtrl)

// The puzzle goes on from level to level within one time limit. It starts a few levels below the player's best. If the
// heroes die, the last cleared level is still paid.
class PuzzleStageCtrl : public WaveStageCtrl {
public:
    PuzzleStageCtrl() : WaveStageCtrl({.bannerTime = 2000, .gap = 50}) {}

private:
    void SetUp(int) override {
        // If the constant were 5, a player who has cleared level 20 would start at 16. One who has
        // cleared level 2 would get -2, which is raised to 1.
        int start = std::max(GetClearedLevel(Mode().type) + 1 - tc_const::Value("puzzle_wave_correct"), 1);
        // SetUp runs once but the fight passes through many levels, so the monsters of all levels
        // are made ready here.
        for (auto& row : TableMgr::GetAllList<tc_puzzle_stage>()) AddMonsters(row->MOB_TID);
        // Has to come before SetBG, which reads the row that BeginLevel stores.
        BeginLevel(NeededRow<tc_puzzle_stage>(start));
        SetBG(mTcStage->BG_TID);
    }

    void BeginLevel(Shared<const tc_puzzle_stage> row) {
        mTcStage = std::move(row);
        mLevel = mTcStage->LEVEL;
        // The gauge counts the kills of one level, so the count starts again with each.
        mKillMob = 0;
        SetMobs(*mTcStage);
        GlobalEvent::RefreshStageInfoUI(Mode().type, mLevel);
        ShowGauge();
    }

    Task<> Fight() override {
        while (true) {
            // FightWave adds 1 for the banner, which therefore shows the level itself.
            co_await FightWave(mLevel - 1, mTcStage->MOB_COUNT);
            auto next = TableMgr::Get<tc_puzzle_stage>(mLevel + 1);
            // Without a further level the fight ends as a clear. This is checked before mExit, so
            // a wish to leave during the last level doesn't cost the player the report.
            if (!next) co_return;
            if (mExit) co_return WaveStageCtrl::ExitContent();
            BeginLevel(next);
        }
    }

    Vec2 SpawnPos(int, int index) const override { return Map().GetPuzzleSpawnPos(index); }

    // If monsters are on the field, the player leaves after this level. If that ends the run anyway, it is reported as
    // usual.
    void ExitContent() override {
        mExit = true;
        // During the banner and while monsters are still appearing, the run is left at once.
        if (!IsWaitingForBeaten()) return WaveStageCtrl::ExitContent();
        AppManager::I().OpenMsgFlow("이번 단계가 끝나면 모험으로 돌아갑니다.");
    }

    Task<bool> Failed() override {
        // Below level 1 there is nothing to pay, so this is an ordinary failure.
        if (mLevel == 1) return WaveStageCtrl::Failed();
        Scene().monsters.ClearAllMob();
        // Cleared reports mLevel, so it must be lowered first. Heroes who fall at level 16 are
        // paid for 15, even if the run began at 16.
        --mLevel;
        return Cleared();
    }

    void DyingMonster(Monster& monster) override {
        WaveStageCtrl::DyingMonster(monster);
        ShowGauge();
    }

    void ShowGauge() const { GlobalEvent::RefreshGauge(mKillMob, mTcStage->MOB_COUNT, 0, 0, eGaugeType::reverse); }

    Shared<const tc_puzzle_stage> mTcStage;
    bool mExit = false;
};
NAMED_CLASS(StageCtrlBase, PuzzleStageCtrl)

// A dungeon for a single hero. Each wave that he defeats opens a fence. The boss waits behind the last fence from the
// start, and the time never stops.
class LimitDungeonStageCtrl : public WaveStageCtrl {
public:
    LimitDungeonStageCtrl() : WaveStageCtrl({.bannerTime = 2000}) {}

private:
    void SetUp(int) override {
        mLevel = GetClearedLevel(Mode().type) + 1;
        // The dungeons share one table, whose first key is the distance of the content type from
        // the first dungeon: 0 for that one, 1 for the next.
        mTcStage = NeededRow<tc_limit_stage>(int(Mode().type) - int(eContentType::LimitDungeonZoffle), mLevel);
        // Lets the clock run during the start banner too. The pace doesn't hold it, so Announce
        // won't stop it later.
        mPause = false;
        SetBG(mTcStage->BG_TID);
        Map().ShowFence(true);
        Map().OnFenceAll();
        SetMobs(*mTcStage);
        // As it is no target yet, Beaten doesn't wait for it during the waves. It is spawned after
        // SetMobs because monsters demand the pierce and defence that were set before they came.
        mBoss = &Spawn({.tid = mTcStage->BOSS_TID,
                        .pos = Map().GetLimitDungeonBossSpawnPos(),
                        .hp = mTcStage->BOSS_HP,
                        .attack = mTcStage->BOSS_ATK,
                        .type = eFSMType::Tower,
                        .refrshGauge = true,
                        .isTarget = false});
        ShowWave(0, mTcStage->WAVE.size());
    }

    Task<> Fight() override {
        constexpr double fenceTime = 1000;
        for (int wave = 0; int count : mTcStage->WAVE) {
            ShowWave(wave, mTcStage->WAVE.size());
            co_await FightWave(wave, count);
            Map().OffFence(wave);
            co_await Delay(fenceTime);
            // The map changes only after the fence has had its second to open. After wave 0, fence
            // 0 is gone and the map is mapType + 1. The increment also moves the loop on to the
            // next wave.
            Scene().ChangeMapInfo(Mode().mapType + ++wave);
        }
        GlobalEvent::RefreshGauge(mTcStage->BOSS_HP, mTcStage->BOSS_HP, 0, 0, eGaugeType::percent);
        // Must come before Beaten, which would otherwise find nothing to fight and end the run as
        // a clear.
        mBoss->IsTarget = true;
        co_await Beaten();
    }

    Vec2 SpawnPos(int wave, int index) const override { return Map().GetLimitDungeonSpawnPos(wave, index); }

    void DyingMonster(Monster& monster) override {
        WaveStageCtrl::DyingMonster(monster);
        GlobalEvent::MonsterKillEvent(1);
    }

    Shared<const tc_limit_stage> mTcStage;
    Lent<Monster> mBoss;
};
NAMED_CLASS(StageCtrlBase, LimitDungeonStageCtrl)

// The modes with a single boss: four races for damage, and the promotion.
#include "game/battle/bosses/BigBoss.h"
#include "game/battle/scene/ContentMode.h"
#include "game/battle/scene/GameSceneManager.h"
#include "game/battle/scene/StageCtrlBase.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/GaugeType.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/assets/SoundManager.h"
#include "game/core/ui/UIBase.h"
#include "game/net/ClanCalls.h"
#include "game/net/NetLinks.h"
#include "game/net/RankCalls.h"
#include "game/net/StageCalls.h"
#include "game/tables/ClanTables.h"
#include "game/tables/ConstTables.h"
#include "game/tables/ModeTables.h"
#include "game/tables/NeededRow.h"
#include "game/tables/StageTables.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"

namespace {

// The base class of all boss fights. A big boss appears before the banner, and the camera doesn't move during the
// fight.
class BossStageCtrl : public StageCtrlBase {
protected:
    void SpawnBigBoss(eBigBossType lair, MonsterInitParam param) {
        param.pos = Map().GetBigBossSpawnPos(lair);
        param.type = eFSMType::Boss;
        mBoss = &Spawn(std::move(param));
        mLair = lair;
        GlobalEvent::ChangeTrackingTarget(&Scene().Center());
    }

    virtual Task<> ShowBanner() { return StageCtrlBase::Intro(); }

    // Stops the heroes, and plays the boss's animation for victory or defeat.
    void EndFight(MonsterFSMState state) {
        MyTeam().PausePlayerFSM(true);
        if (mBoss) mBoss->Retire(state);
    }

    // Tests false once the boss's death animation has ended.
    Lent<Monster> mBoss;

private:
    Task<> Intro() final {
        if (mLair) co_await EnterBigBoss(mBoss, *mLair);
        co_await ShowBanner();
        if (!mLair) co_return;
        GlobalEvent::ChangeTrackingSelectPlayer();
        GlobalEvent::CameraSize(Map().GetBigBossIntroCameraSize(*mLair));
    }

    std::optional<eBigBossType> mLair;
};

// ---- Races for damage ----

// The boss can't be killed, and the damage done to him is the score. A table lists ascending scores; with each one that
// is reached, the boss takes the strength of the next row. There is no defeat: the score is reported however the fight
// ends.
class ScoreStageCtrl : public BossStageCtrl {
protected:
    // Reads the levels from a table and returns its first row.
    template <class Row>
    const Row& SetLadder() {
        auto rows = TableMgr::GetAllList<Row>();
        if (rows.empty()) throw std::runtime_error(fmt::format("{} has no rows", Row::Describe().name));
        for (auto& row : rows)
            mLst.push_back({row->LEVEL, row->VALUE, row->MOB_ATK, row->NEED_PIERCE, row->NEED_DEFENCE});
        SetNeedStat(Next().pierce, Next().defence);
        ShowGauge();
        return *rows.front();
    }

    void SpawnInvincible(eBigBossType lair, int tid) {
        SpawnBigBoss(lair, {.tid = tid, .hp = 1, .attack = Next().attack, .invincible = true});
    }

    Task<> Fight() override {
        while (!IsTimeOver() && !MyTeam().IsAllDead()) co_await NextTick();
    }

    // Sends the final score. Returns true if a result is shown from which the player leaves the stage.
    virtual Task<bool> Report() = 0;
    int CurLevel() const { return mReached ? mLst[mReached - 1].level : 0; }

    BigInteger mCurScore;

private:
    struct Rung {
        int level;
        BigInteger value, attack;
        int64_t pierce, defence;
    };

    // After the last level, this stays the last.
    const Rung& Next() const { return mLst[std::min(mReached, mLst.size() - 1)]; }

    void TakeDamageMonster(Monster& boss, const BigInteger& damage) final {
        mCurScore += damage;
        size_t before = mReached;
        while (mReached < mLst.size() && mLst[mReached].value <= mCurScore) ++mReached;
        if (mReached > before) Strengthen(boss.GetUnitStat());
        ShowGauge();
    }

    void Strengthen(UnitStat& boss) {
        const Rung& next = Next();
        boss.attack = next.attack;
        boss.pierce = next.pierce;
        boss.defence = next.defence;
        SetNeedStat(next.pierce, next.defence);
        GlobalEvent::RefreshStageInfoNameUI(Mode().type, next.level);
    }

    // The gauge covers the range from the last level reached to the next.
    void ShowGauge() const {
        BigInteger from = mReached ? mLst[mReached - 1].value : 0;
        const BigInteger& to = Next().value;
        GlobalEvent::RefreshGauge(mCurScore - from, to - from, mCurScore, to, eGaugeType::score);
    }

    bool IsLost() const final { return false; }

    Task<bool> Cleared() final {
        EndFight(IsTimeOver() ? MonsterFSMState::Dying : MonsterFSMState::Win);
        return Report();
    }

    std::vector<Rung> mLst;
    size_t mReached = 0;  // the number of levels reached
};

// A race on the content screen, with a reward for the level reached.
class RewardedScoreStageCtrl : public ScoreStageCtrl {
    Task<bool> Report() final {
        auto record = FindHeld<ContentInfo>(MyTeam().User(), Mode().type);
        return Reported(Network::SendRewardContent(Mode().type, true, CurLevel(), mCurScore, record ? record->level : 0,
                                                   record ? record->GetValue() : 0));
    }
};

class ZirevBigBossStageCtrl : public RewardedScoreStageCtrl {
    void SetUp(int) override {
        SetBG(SetLadder<tc_zirev_bigboss_stage>().BG_TID);
        SpawnInvincible(eBigBossType::zirev, tc_const::Value("zirev_tid"));
    }
};

// The boss of the express doesn't fight back. The first level has no required stats.
class ZazodaExpressStageCtrl : public RewardedScoreStageCtrl {
    void SetUp(int) override {
        SetBG(SetLadder<tc_zazoda_express_stage>().BG_TID);
        mBoss = &Scene().monsters.Spawn({.tid = tc_const::Value("zazoda_tid"),
                                         .pos = {2.3f, -95},
                                         .hp = 1,
                                         .type = eFSMType::Damage,
                                         .hitType = MonsterInitParam::HitType::Clip,
                                         .invincible = true});
        SoundManager::I().PlayMONSTERVOICEOneShot(greeting);
    }

    Task<> Fight() override {
        for (float due = RemainLimit() - patience; !IsTimeOver(); co_await NextTick()) {
            if (RemainLimit() > due) continue;
            SoundManager::I().PlayMONSTERVOICEOneShot(complaint);
            due -= patience;
        }
    }

    static constexpr int greeting = 500015, complaint = 500016;
    static constexpr float patience = 10;  // seconds
};

// Seconds to wait for the server's reply at the end of the season's and the raid's fights.
constexpr double answerTime = 5;

class SeasonRankBigBossStageCtrl : public ScoreStageCtrl {
    void SetUp(int) override {
        SetLadder<tc_season_rank_bigboss_stage>();
        SetBG(Scene().RankBossBgTid);
        SpawnInvincible(eBigBossType::season_rank, Scene().RankBossTid);
        mBestScore = BigInteger(Scene().seasonRankScore);
    }

    Task<> ShowBanner() override {
        AppManager::I().OpenUI("01_Contents/UI/Dungeon/RES/Bundle/SeasonRankStartPopup", false, UIRootLayer::Bottom);
        co_await Delay(1200);
    }

    // Sending a score twice does no harm, so it is repeated until the server replies.
    Task<bool> Report() override {
        while (true) {
            double again = Clock::I().Now() + answerTime;
            auto report = co_await Network::SendLeaveSeasonRankStage(mCurScore, mBestScore);
            if (report || report.GetOutcome() == Network::Outcome::Refused) co_return bool(report);
            while (Clock::I().Now() < again) co_await NextTick();
        }
    }

    BigInteger mBestScore;
};

class ClanRaidStageCtrl : public ScoreStageCtrl {
    void SetUp(int) override {
        auto& raid = MyTeam().User().userClanRaidInfo;
        auto boss = TableMgr::Get<tc_clan_raid_boss>(raid.week);
        SetBG(SetLadder<tc_clan_raid_bigboss_stage>().BG_TID);
        SpawnInvincible(eBigBossType::clan_raid, boss ? boss->BOSS_TID : tc_const::Value("default_clan_raid_boss"));
        mBestScore = BigInteger(raid.best_score);
        if (auto clan = UserDataManager::I().myClanInfo) clan_uid = clan->clan_uid;
    }

    // The result popup is the only way out of the stage, so it also opens if the server doesn't take the score.
    Task<bool> Report() override {
        double end = Clock::I().Now() + answerTime;
        if (co_await Network::ReportClanRaid(clan_uid, mCurScore, mBestScore)) co_return true;
        co_await Until([end] { return Clock::I().Now() >= end; });
        NetLinks::ShowContentResult(
            {.type = Mode().type, .curScore = mCurScore, .bestScore = mBestScore, .unreported = true});
        co_return true;
    }

    int64_t clan_uid = 0;
    BigInteger mBestScore;
};

// ---- The promotion ----

// The boss of the next tier. The player is promoted if he is killed in time. A defeat isn't reported.
class PromotionBigBossStageCtrl : public BossStageCtrl {
    void SetUp(int tier) override {
        auto row = NeededRow<tc_promotion>(tier);
        SetBG(row->BG_TID);
        SetNeedStat(row->NEED_PIERCE, row->NEED_DEFENCE);
        SpawnBigBoss(eBigBossType::promotion,
                     {.tid = row->BOSS_TID, .hp = row->MOB_HP, .attack = row->MOB_ATK, .refrshGauge = true});
        GlobalEvent::RefreshGauge(row->MOB_HP, row->MOB_HP, 0, 0, eGaugeType::percent);
    }

    Task<> Fight() override {
        while (mBoss) co_await NextTick();
    }

    void DyingMonster(Monster& boss) override {
        StageCtrlBase::DyingMonster(boss);
        mPause = true;
    }

    Task<bool> Cleared() override {
        EndFight(MonsterFSMState::Dying);
        return Reported(Network::SendClearPromotion(mLevel));
    }

    Task<bool> Failed() override {
        EndFight(MonsterFSMState::Win);
        NetLinks::ShowPromotion(0);
        co_return true;
    }
};

NAMED_CLASS(StageCtrlBase, ZazodaExpressStageCtrl)
NAMED_CLASS(StageCtrlBase, ZirevBigBossStageCtrl)
NAMED_CLASS(StageCtrlBase, SeasonRankBigBossStageCtrl)
NAMED_CLASS(StageCtrlBase, ClanRaidStageCtrl)
NAMED_CLASS(StageCtrlBase, PromotionBigBossStageCtrl)

}  // namespace

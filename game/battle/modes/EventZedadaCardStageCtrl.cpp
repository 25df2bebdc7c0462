// The card event, which can't be won or lost. Only the butler takes part. The player steers him to cards that appear on
// the field, while a boss throws meteors that stun him. When the time is up, the player gets the collected cards.
#include "engine/math/Random.h"
#include "game/battle/bosses/BigBoss.h"
#include "game/battle/scene/GameSceneManager.h"
#include "game/battle/scene/StageCtrlBase.h"
#include "game/battle/units/Player.h"
#include "game/battle/units/effects/FxDropItem.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/assets/SoundManager.h"
#include "game/core/ui/UIBase.h"
#include "game/net/EventCalls.h"
#include "game/tables/ConstTables.h"

namespace {

const std::string prefabs = "01_Contents/World/Effect/RES/Bundle/Prefabs/";
// Built from prefabs, which must stay defined above it: globals of one file are initialized in the
// order of their definitions.
const std::string getCardEffect = prefabs + "GetCardEffect";

// Places the cards of one kind, one after each interval, as long as not too many are on the field. A position repeats
// only after all have been used.
class Dealer {
public:
    // The table gives the interval in thousandths, so 1500 makes 1.5 seconds. The body uses mPath
    // because path has already been moved from.
    Dealer(int kind, std::string path, int copies, std::vector<Vec2> spots)
        : mKind(kind),
          mPath(std::move(path)),
          mSpots(std::move(spots)),
          mInterval(float(tc_const::Value("event_zedada_card_time", kind)) / 1000),
          mFreePlaces(tc_const::Value("event_zedada_card_count", kind)) {
        FxManager::I().RegistPool(mPath, copies);
    }

    void Tick(float seconds) {
        // Time adds up even while the field is full, so after a long wait the next card comes on
        // the first tick after a pickup. The test for empty spots also keeps the modulo below from
        // dividing by zero.
        if ((mWaited += seconds) < mInterval || mFreePlaces <= 0 || mSpots.empty()) return;
        mWaited = 0;
        --mFreePlaces;
        size_t turn = mDealt++ % mSpots.size();
        // With 3 spots the turns run 0, 1, 2, 0, and each 0 starts a newly shuffled round. The
        // last spot of one round can therefore be the first of the next.
        if (turn == 0) std::ranges::shuffle(mSpots, Random::Generator());
        FxManager::I().Show<FxEventDropItem>(mPath, mSpots[turn]).Play(mKind);
    }

    void OnPickedUp() { ++mFreePlaces; }

private:
    int mKind;
    std::string mPath;
    std::vector<Vec2> mSpots;
    float mInterval, mWaited = 0;
    int mFreePlaces;
    size_t mDealt = 0;
};

}  // namespace

class EventZedadaCardStageCtrl : public StageCtrlBase {
    // The values are also the positions in mDealers, so SetUp must add the dealers in this order.
    enum Kind { normal, flex };

    void SetUp(int) override {
        SetBG(tc_const::Value("event_ruzaz_map"));
        GlobalEvent::ChangeTrackingTarget(&Scene().Center());
        mDealers.emplace_back(normal, prefabs + "NormalCardItem", 10,
                              Spots(Map().GetEventCardCount(), &MainBGCtrler::GetEventCardPos));
        mDealers.emplace_back(flex, prefabs + "FlexCardItem", 4,
                              Spots(Map().GetEventFlexCount(), &MainBGCtrler::GetEventFlexPos));
        FxManager::I().RegistPool(getCardEffect, 4);
        GlobalEvent::GetEventCardEffect.Add(mListener, [this](Vec2 pos, int kind) {
            // A kind of 0 or less counts as normal and 1 or more as flex, so the index stays
            // within the two dealers. A pickup frees a place for its own kind only.
            mDealers[kind < flex ? normal : flex].OnPickedUp();
            FxManager::I().Show(getCardEffect, pos);
        });
        mBoss = &Spawn({.tid = tc_const::Value("event_ruzaz_monster"),
                        .pos = Map().GetBigBossSpawnPos(eBigBossType::promotion),
                        .hp = 10000,
                        .type = eFSMType::Boss});
    }

    std::vector<Vec2> Spots(int count, Vec2 (MainBGCtrler::*spot)(int) const) const {
        std::vector<Vec2> spots;
        for (int i = 0; i < count; ++i) spots.push_back((Map().*spot)(i));
        return spots;
    }

    Task<> Intro() override {
        // The boss enters while the camera target is still the centre, as SetUp left it. Only
        // after the base intro does it change to the butler.
        co_await EnterBigBoss(mBoss, eBigBossType::promotion);
        co_await StageCtrlBase::Intro();
        GlobalEvent::ChangeTrackingTarget(&Ref(MyTeam().Get(ePlayerType::ruzaz))->Host());
        GlobalEvent::CameraSize(Map().GetBigBossIntroCameraSize(eBigBossType::promotion));
    }

    Task<> Fight() override {
        // The time is tested after each wait and before dealing, so no card appears once the time
        // is up.
        for (co_await NextTick(); !IsTimeOver(); co_await NextTick()) {
            for (Dealer& dealer : mDealers) dealer.Tick(Clock::I().Delta());
        }
    }

    bool IsLost() const override { return false; }
    void ShowTimer(float remain, float limit) override { GlobalEvent::RefreshTimerEvent(remain, limit); }

    Task<bool> Cleared() override {
        constexpr double bannerTime = 2000;
        mBoss->Retire(MonsterFSMState::Win);
        MyTeam().PausePlayerFSM(true);
        // This popup closes by itself.
        AppManager::I().OpenUI("01_Contents/UI/Dungeon/RES/Bundle/EventZedadaStageResultPopup");
        SoundManager::I().PlaySFXOneShot(SOUND::reward_result);
        co_await Delay(bannerTime);
        // The counts are read only after the delay, so they include whatever was added while the
        // popup was showing.
        auto report =
            co_await Network::SendUseZedadaCoin(GlobalEvent::GetCardCount(normal), GlobalEvent::GetCardCount(flex));
        co_return FindsOutAbout(report);
    }

    Lent<Monster> mBoss;
    // Indexed by Kind.
    std::vector<Dealer> mDealers;
    // Declared last and so destroyed first: the handler registered with it uses mDealers.
    Scope mListener;
};
NAMED_CLASS(StageCtrlBase, EventZedadaCardStageCtrl)

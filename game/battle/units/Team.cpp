/*
 * Builds and runs one side's units: heroes and a butler are cloned from templates into slots, and
 * the rest of the code reaches them through those slots, skipping empty ones. CreatePlayer has to
 * set up the stats before it fills the slots, and InitPlayer then makes whoever is there ready for
 * a battle. Pausing, defeat, healing and buffs are passed on to the units, while the running buffs
 * are kept in the user's data. Target searches go to the opposing team if there is one, otherwise
 * to the monsters.
 */
#include "game/battle/units/Team.h"

#include "game/battle/stats/PlayerAttributeController.h"
#include "game/battle/units/Monster.h"
#include "game/battle/units/MonsterField.h"
#include "game/battle/units/Player.h"
#include "game/battle/units/UnitView.h"
#include "game/core/app/GaugeType.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/assets/ResourceMgr.h"
#include "game/userdata/Held.h"
#include "game/userdata/queries/PresetInfoExtension.h"
#include "game/util/Const.h"
#include "game/util/UtilBigInteger.h"

using enum ePlayerType;

// Makes the last part of a template's path by raising the first letter, so zoffle gives "Zoffle".
std::string UnitNameOf(ePlayerType type) {
    std::string name(NameOf(type));
    name.at(0) = char(std::toupper(name[0]));
    return name;
}

Team::Team(Side side, Shared<UserInfoClient> user, Shared<PlayerAttributeController> attribute,
           const MonsterField& monsters)
    : mSide(side), mUser(std::move(user)), mAttribute(std::move(attribute)), mMonsters(monsters) {}

const UnitStat& Team::StatOf(ePlayerType hero) const {
    return *mAttribute->unitStats.at(hero);
}

Shared<QuestInfo> Team::MainQuest() const {
    return FindHeld<QuestInfo>(*mUser, Const::MAIN_QUEST_GROUP_ID);
}

// ---- Units ----

Task<> Team::CreatePlayer(int mainPreset, ePlayerType only) {
    auto main = FindHeld<MainPreset>(*mUser, mainPreset);
    mParty = PresetInfoExtension::GetPlayerEquipInfo(*mUser, mainPreset);
    // Comes before the loop, because Create takes each unit's stats from this controller.
    mAttribute->FightWith({mParty, main ? main->infos : Records<PresetInfo>()});
    const std::pair<ePlayerType, int> cards[] = {{zoffle, mParty.zoffle},
                                                 {dorvik, mParty.dorvik},
                                                 {pelmora, mParty.pelmora},
                                                 {quillo, mParty.quillo},
                                                 {ruzaz, mParty.ruzaz}};
    for (auto [type, tid] : cards) {
        // With `none` the whole party is built. Only the butler may be left out for want of a
        // card; a hero without a valid one makes Init throw.
        if ((only != none && type != only) || (type == ruzaz && tid < 1)) continue;
        Create(type, tid);
        // Only one unit is built per frame, so until the task ends other code can meet a team that
        // is partly there.
        co_await NextFrame();
    }
}

Player& Team::Create(ePlayerType type, int tid) {
    std::string path = Player::FolderOf(type) + UnitNameOf(type);
    auto original = ResourceMgr::I().Load<Player>(path);
    if (!original) throw std::runtime_error("there is no unit " + path);
    Player& unit = *original->Host().Clone().Get<Player>();
    try {
        unit.Init(*this, type, tid);
    } catch (...) {
        // The slot is filled only after Init has succeeded, so a failed clone has to be removed
        // here; nothing else would find it.
        unit.SetActive(false);
        unit.Host().Destroy();
        throw;
    }
    // The slot is the type's value less one, as in Get and in the places for InitPlayer. It must
    // be filled before RefreshRuzazStat, which looks the butler up through Get.
    mUnits.at(size_t(type) - 1) = &unit;
    if (type == ruzaz) {
        RefreshRuzazStat();
    } else {
        unit.SetStat(mAttribute->unitStats.at(type));
        unit.ResetHp(false);
    }
    return unit;
}

void Team::DestoryPlayer() {
    for (Player* unit : Units()) {
        unit->SetActive(false);
        unit->Host().Destroy();
    }
    mUnits = {};
}

Player* Team::Get(ePlayerType type) const {
    // Null both for a type outside the range, such as `none`, and for an empty slot.
    return type >= zoffle && type <= ruzaz ? mUnits[size_t(type) - 1].Get() : nullptr;
}

// Keeps the order of the slots. The dead are included, so callers who want only the living must
// check.
static std::vector<Player*> Present(std::span<const Ref<Player>> slots) {
    std::vector<Player*> units;
    for (auto& unit : slots) {
        if (unit) units.push_back(unit.Get());
    }
    return units;
}

std::vector<Player*> Team::Heroes() const {
    return Present(HeroSlots());
}

std::vector<Player*> Team::Units() const {
    return Present(mUnits);
}

void Team::InitPlayer(const EntryPlaces& places, eFSMType fsmType, const MapInfo& map) {
    bool isPvp = fsmType == eFSMType::Pvp;
    UseSkill = 0;
    ClearBuff();
    // Must precede the loop, where Within fits each starting place into the new map.
    SetMapLimits(map);
    for (Player* unit : Units()) {
        unit->Host().SetWorldPosition(unit->Within(places[size_t(unit->playerType) - 1]));
        if (isPvp) unit->LookTarget({MyTeam() ? 1.f : -1.f, 0});
        // Hit points come back before the unit's next tick, or else the state machine would turn
        // the requested Idle into Dying.
        if (!unit->IsButler()) unit->ResetHp(isPvp);
        unit->target = {};
        unit->PlayerView().CollisonActive(true);
        unit->SetFSM(fsmType);
        unit->ResetSkill();
        unit->ResetState();
    }
}

void Team::SetMapLimits(const MapInfo& map) {
    for (Player* unit : Units()) {
        unit->minPos = map.min;
        unit->maxPos = map.max;
    }
}

void Team::PausePlayerFSM(bool pause) {
    for (Player* unit : Units()) {
        // Dead heroes keep their state.
        if (unit->IsDead()) continue;
        // Forced, so that it also ends a Stop. Resuming leads to Idle rather than to the state
        // before the pause, as the cast is broken off either way.
        unit->SetState(pause ? PlayerFSMState::Pause : PlayerFSMState::Idle, true);
        unit->BreakCast();
    }
}

void Team::SetAllDie() {
    for (Player* hero : Heroes()) {
        hero->BreakCast();
        // No state is requested here: the hero's own tick sees that he is dead and enters Dying.
        hero->GetUnitStat().curHp = 0;
    }
    ShowDefeat();
}

void Team::ShowDefeat() {
    Player* butler = Get(ruzaz);
    if (!butler) return;
    butler->ResetSkill();
    // The butler's hit points are left alone, so his tick wouldn't start the fall by itself and
    // the state must be requested.
    butler->SetState(PlayerFSMState::Dying);
}

void Team::ActivePlayerSprite(bool active) {
    for (Player* hero : Heroes()) hero->PlayerView().SetViewSpriteActive(active);
}

// Gives the butler a new stat object with the mean of the four hero types, whether or not they are
// on the field: attacks of 100, 200, 300 and 400 make 250. It is a snapshot, so it must be
// refreshed when the heroes' stats change. Critical tiers beyond the third keep their defaults.
void Team::RefreshRuzazStat() {
    constexpr size_t butlersTiers = 3;
    Player* butler = Get(ruzaz);
    if (!butler) return;
    auto mean = std::make_shared<UnitStat>();
    for (ePlayerType hero : {zoffle, dorvik, pelmora, quillo}) {
        // Buffs from skills are left out, because the butler would keep them after they have ended.
        UnitStat stat = mAttribute->StatOf(hero, true);
        mean->attack += stat.attack;
        mean->pierce += stat.pierce;
        mean->addSkillDamage += stat.addSkillDamage / 4;
        for (size_t tier = 0; tier < butlersTiers; ++tier) {
            mean->criticalProb[tier] += stat.criticalProb[tier] / 4;
            mean->criticalDamage[tier] += stat.criticalDamage[tier] / 4;
        }
    }
    mean->attack /= 4;
    mean->pierce /= 4;
    mean->maxHp = mean->curHp = 9999999;
    butler->SetStat(mean);
}

// ---- Hit points ----

bool Team::IsDead(ePlayerType hero) const {
    // The butler and absent heroes count as dead.
    return hero == ruzaz || !Get(hero) || Get(hero)->IsDead();
}

bool Team::IsAllDead() const {
    // Also true if no hero has been created yet.
    return std::ranges::all_of(HeroSlots(), [](auto& hero) { return !hero || hero->IsDead(); });
}

BigInteger Team::GetAllCurHp() const {
    BigInteger sum;
    for (Player* hero : Heroes()) sum += hero->GetUnitStat().curHp;
    return sum;
}

BigInteger Team::GetAllMaxHp() const {
    BigInteger sum;
    for (Player* hero : Heroes()) sum += hero->GetUnitStat().viewMaxHp;
    return sum;
}

double Team::GetAllCurHpPercent() const {
    return UtilBigInteger::BitintegerDivide(GetAllMaxHp(), GetAllCurHp());
}

void Team::RefreshHpGauge() const {
    GlobalEvent::RefreshHpGauge(GetAllCurHp(), GetAllMaxHp(), MyTeam(), eGaugeType::pvp);
}

void Team::ApplyHeal(float heal) {
    for (Player* hero : Heroes()) {
        // Healing doesn't revive the fallen.
        if (!hero->IsDead()) hero->TakeHeal(heal);
    }
}

// ---- Buffs of skills ----

void Team::AddBuff(int tid, float seconds) {
    Hold(*mUser, std::make_shared<BuffInfo>(BuffInfo{tid, seconds}));
    for (Player* hero : Heroes()) {
        if (!hero->IsDead()) hero->PlayerView().ShowBuff();
    }
}

void Team::UpdateBuff(float seconds) {
    auto& buffs = mUser->buffInfos;
    if (buffs.empty()) return;
    // Runs backwards, so that removing an entry doesn't shift those still to be visited.
    for (size_t i = buffs.size(); i-- > 0;) {
        if ((buffs[i]->remain_time -= seconds) <= 0) buffs.RemoveAt(i);
    }
    // The effect is shared by all buffs and so stays until the last one has run out.
    if (buffs.empty()) HideBuffEffect();
}

void Team::ClearBuff() {
    mUser->buffInfos.clear();
    HideBuffEffect();
}

void Team::HideBuffEffect() {
    for (Player* hero : Heroes()) hero->PlayerView().HideBuff();
}

// ---- Targets ----

// The best living hero by `isBetter`, or null if none is better than `limit`. If several are equal, the first one
// counts.
template <class Better>
static Player* BestHero(std::span<const Ref<Player>> heroes, Vec2 from, float limit, Better isBetter) {
    Player* best = nullptr;
    for (auto& slot : heroes) {
        Player* hero = slot.Get();
        if (!hero || hero->IsDead()) continue;
        float distance = (hero->Pos() - from).Length();
        // `limit` is also the best distance so far. Seeking the nearest among 5, 3 and 3, it falls
        // to 5, then 3, and the second 3 no longer beats it.
        if (!isBetter(distance, limit)) continue;
        best = hero;
        limit = distance;
    }
    return best;
}

Player* Team::GetNearstPlayer(Vec2 from) const {
    return BestHero(HeroSlots(), from, std::numeric_limits<float>::max(), std::less());
}

Player* Team::GetFarthestPlayer(Vec2 from) const {
    // Starting from 0, a hero exactly at `from` is never chosen, so the result can be null
    // although he lives.
    return BestHero(HeroSlots(), from, 0, std::greater());
}

Vec2 Team::WayOut(Vec2 from, float room) const {
    Vec2 way;
    for (Player* hero : Heroes()) {
        Vec2 apart = from - hero->Pos();
        // Each living hero closer than `room` pushes by what is lacking: with a room of 4, one at
        // distance 1 adds 3, one at 5 adds nothing. Opposite pushes can cancel out.
        if (!hero->IsDead()) way += apart.Normalized() * std::max(room - apart.Length(), 0.f);
    }
    return way;
}

WorldUnit* Team::NearestFoe(Vec2 from) const {
    // With an opponent set, monsters are ignored, even if none of his heroes is left and the
    // result is null.
    if (opponent) return opponent->GetNearstPlayer(from);
    return mMonsters.GetNearstMob(from);
}

WorldUnit* Team::FarthestFoe(Vec2 from) const {
    if (opponent) return opponent->GetFarthestPlayer(from);
    return mMonsters.GetFarthestMob(from);
}

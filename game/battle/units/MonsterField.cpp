/*
 * Spawns monsters from pools, keeps a weak list of those on the field and searches it for targets.
 * A kind is loaded when it is first requested, and each request marks it as used. ClearAllMob
 * removes the marks, the requests for the next run set them again, and ReleaseUnused then unloads
 * what is still unmarked, so it must come after those requests. Monsters leave the list by
 * themselves, because their entries test false once they are hidden.
 */
#include "game/battle/units/MonsterField.h"

#include "engine/math/Random.h"
#include "game/battle/units/Monster.h"
#include "game/core/assets/MonoPoolMgr.h"
#include "game/core/assets/ResourceMgr.h"
#include "game/tables/NeededRow.h"
#include "game/tables/StageTables.h"

static std::string TemplateOf(const std::string& kind) {
    return fmt::format("01_Contents/World/Monster/{0}/RES/Bundle/Monster_{0}", kind);
}

void MonsterField::AddMonster(int tid) {
    std::string kind = NeededRow<tc_monster>(tid)->PATH;
    // The pool is checked as well, since an entry in mKinds alone doesn't prove that its pool
    // still exists.
    if (!mKinds.contains(kind) || !MonoPoolMgr::I().ContainsKey(kind)) {
        auto original = ResourceMgr::I().Load<Monster>(TemplateOf(kind));
        if (!original) throw std::runtime_error("there is no monster " + TemplateOf(kind));
        MonoPoolMgr::I().RegistPool(kind, *original, 2);
    }
    mKinds[kind] = true;
}

Monster& MonsterField::Spawn(const MonsterInitParam& param) {
    AddMonster(param.tid);
    auto row = NeededRow<tc_monster>(param.tid);
    Monster& monster = *MonoPoolMgr::I().Rent<Monster>(row->PATH, eMonoPoolGenType::autoGen);
    // Init must come before the monster is listed. It activates the monster, and a Lent made from
    // an inactive object is empty for good.
    monster.Init(row, param);
    std::erase_if(mLstMob, [](auto& other) { return !other; });
    mLstMob.push_back(&monster);
    return monster;
}

void MonsterField::ClearAllMob() {
    // The list is emptied before the first monster is hidden, so code that reacts to the hiding
    // finds no monsters here.
    for (auto& monster : std::exchange(mLstMob, {})) {
        if (monster) monster->SetActive(false);
    }
    for (auto& [kind, isUsed] : mKinds) isUsed = false;
}

void MonsterField::ReleaseUnused() {
    std::erase_if(mKinds, [](auto& entry) {
        auto& [kind, isUsed] = entry;
        if (isUsed) return false;
        // The pooled copies go before the bundle that their template was loaded from.
        MonoPoolMgr::I().DestroyFromPool(kind);
        ResourceMgr::I().UnLoadAsset(TemplateOf(kind), true);
        return true;
    });
}

// ---- Finding monsters ----

std::vector<Monster*> MonsterField::GetAllMonsters() const {
    std::vector<Monster*> monsters;
    for (auto& monster : mLstMob) {
        if (monster) monsters.push_back(monster.Get());
    }
    return monsters;
}

static bool Stands(const Monster* monster) {
    return monster && monster->IsTarget && monster->GetMobFSMState() != MonsterFSMState::Dying;
}

// Stricter than Stands. A monster with no hit points left still stands until its next tick enters
// Dying, but it is no longer a target.
static bool IsEligible(const Monster* monster) {
    return Stands(monster) && !monster->IsDead();
}

bool MonsterField::AnyStands() const {
    return std::ranges::any_of(mLstMob, Stands, &Lent<Monster>::Get);
}

template <class Better>
static Monster* BestMonster(const std::vector<Lent<Monster>>& monsters, Vec2 from, float limit, Better isBetter) {
    Monster* best = nullptr;
    for (auto& entry : monsters) {
        Monster* monster = entry.Get();
        if (!IsEligible(monster)) continue;
        float distance = (monster->GetNearHitPos(from) - from).Length();
        // `limit` is the starting bound and then the best distance so far. With bodies at 5, 3 and
        // 3, the nearest search takes the first 3, since an equal distance isn't better.
        if (!isBetter(distance, limit)) continue;
        best = monster;
        limit = distance;
    }
    return best;
}

Monster* MonsterField::GetNearstMob(Vec2 from) const {
    return BestMonster(mLstMob, from, std::numeric_limits<float>::max(), std::less());
}

Monster* MonsterField::GetFarthestMob(Vec2 from) const {
    return BestMonster(mLstMob, from, 0, std::greater());
}

Monster* MonsterField::GetRandomMob() const {
    auto monsters = GetAllMonsters();
    std::erase_if(monsters, std::not_fn(IsEligible));
    // Range excludes its upper end, so the index is valid, but only for a list that isn't empty.
    return monsters.empty() ? nullptr : monsters[size_t(Random::Range(0, int(monsters.size())))];
}

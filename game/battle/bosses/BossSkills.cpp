// The skills of the big bosses. Each places markers (FX_1_NAME), and every marker triggers a blow (FX_2_NAME) at its
// own position: either a hit area, or an object that falls down and leaves one (FX_2_NAME with "Hit"). There are two
// kinds: a series of positions, and a single marked target. The last animation clip of the boss ends the skill.
#include "engine/math/Random.h"
#include "game/battle/bosses/BossEffects.h"
#include "game/battle/units/Battlefield.h"
#include "game/battle/units/Monster.h"
#include "game/battle/units/Player.h"
#include "game/battle/units/skills/SkillBase.h"
#include "game/tables/SkillTables.h"

namespace {

using Spots = std::vector<Vec2>;

class BossSkill : public SkillBase {
protected:
    enum class Blow { Direct, Falls };
    BossSkill(std::string_view folder, Blow blow) : mFolder(folder), mBlow(blow) {}

    std::string FxFolder() const override { return fmt::format("01_Contents/World/Monster/{}/RES/Bundle/", mFolder); }
    std::vector<std::string> FxNames() const override {
        return {Row().FX_1_NAME, Row().FX_2_NAME, mBlow == Blow::Falls ? Row().FX_2_NAME + "Hit" : ""};
    }
    void ImpactSkill2(Object* marker) override {
        if (marker) ShowFx(Row().FX_2_NAME, marker->WorldPosition());
    }
    void HitEffect(Vec2 pos) override { ShowFx(Row().FX_2_NAME + "Hit", pos); }

    void PlayAni(std::string_view state) const {
        dynamic_cast<Monster&>(Owner()).View().PlayAnimation(StateHash(state), true);
    }
    static Battlefield& Scene() { return *Battlefield::Find(); }

private:
    std::string_view mFolder;
    Blow mBlow;
};

// ---- A row of spots ----

class SpotRowSkill : public BossSkill {
protected:
    struct Course {
        // The animations of the boss while the markers appear, and after that.
        std::string_view laying, closing;
        // Milliseconds between two markers, and the additional time after the last.
        double interval, rest = 0;
    };
    SpotRowSkill(std::string_view folder, Blow blow, Course course) : BossSkill(folder, blow), mCourse(course) {}

    // The positions of the markers, in their order.
    virtual Spots ChooseSpots() const = 0;
    // A position between the left (-1) and right (1), and the front (-1) and back (1) of where heroes can stand.
    static Vec2 OnFloor(float x, float y) {
        const MapInfo& floor = Scene().mapInfo;
        return {std::lerp(floor.min.x, floor.max.x, (x + 1) / 2), std::lerp(floor.min.y, floor.max.y, (y + 1) / 2)};
    }

private:
    void ImpactSkill(Object*) override { RunSteps(PlayTarget()); }

    Task<> PlayTarget() {
        PlayAni(mCourse.laying);
        for (Vec2 spot : ChooseSpots()) {
            ShowFx(Row().FX_1_NAME, spot);
            co_await Delay(mCourse.interval);
        }
        if (mCourse.rest > 0) co_await Delay(mCourse.rest);
        PlayAni(mCourse.closing);
    }

    Course mCourse;
};

// Drops COUNT meteors on the map's positions in random order. A position repeats only after all have been used.
class BossMeteor : public SpotRowSkill {
public:
    BossMeteor() : SpotRowSkill("BossMob_Skill/BossMeteor", Blow::Falls, {"Mob_METEOR_2", "Mob_METEOR_3", 600, 1000}) {}

private:
    virtual int SpotCount() const { return Scene().Map().GetBossMeteorCount(); }
    virtual Vec2 Spot(int index) const { return Scene().Map().GetBossMeteorPos(index); }

    // Several bosses use these effects, so they have bundles of their own.
    std::string FxPath(const std::string& name) const override {
        return fmt::format("01_Contents/World/Monster/BossMob_Skill/BossMeteor/{0}/RES/Bundle/{0}", name);
    }

    Spots ChooseSpots() const override {
        std::vector<int> order(size_t(SpotCount()), 0);
        std::iota(order.begin(), order.end(), 0);
        Spots spots;
        for (size_t i = 0; !order.empty() && int(i) < Row().COUNT; ++i) {
            if (i % order.size() == 0) std::ranges::shuffle(order, Random::Generator());
            spots.push_back(Spot(order[i % order.size()]));
        }
        return spots;
    }
};

class EventBossMeteor : public BossMeteor {
    int SpotCount() const override { return Scene().Map().GetEventMeteorCount(); }
    Vec2 Spot(int index) const override { return Scene().Map().GetEventMeteorPos(index); }
};

float AnySide() {
    return Random::Range(0, 2) ? 1 : -1;
}

// A zigzag between the back and the front of the floor, from one side to the middle.
class ZirevPower : public SpotRowSkill {
public:
    ZirevPower() : SpotRowSkill("BossMob_Zirev", Blow::Direct, {"Mob_POWER_2", "Mob_POWER_3", 400}) {}

private:
    Spots ChooseSpots() const override {
        float side = AnySide(), edge = AnySide();
        Spots spots;
        for (int i = 0; i < 4; ++i) spots.push_back(OnFloor(side * (1 - float(i) / 3), i % 2 ? -edge : edge));
        return spots;
    }
};

// A zigzag from the back of the floor to its front, on the left, in the middle or on the right.
class ZirevRoot : public SpotRowSkill {
public:
    ZirevRoot() : SpotRowSkill("BossMob_Zirev", Blow::Direct, {"Mob_ROOT_2", "Mob_POWER_3", 400}) {}

private:
    Spots ChooseSpots() const override {
        float x = 0.64f * float(Random::Range(-1, 2)), zag = 0.15f * AnySide();
        Spots spots;
        for (int i = 0; i < 4; ++i) spots.push_back(OnFloor(i % 2 ? x - zag : x + zag, 1 - float(2 * i) / 3));
        return spots;
    }
};

// A straight line from one side to the other, at the back, in the middle or at the front.
class MecaZedazedDrill : public SpotRowSkill {
public:
    MecaZedazedDrill() : SpotRowSkill("BossMob_MecaZedazed", Blow::Direct, {"Mob_ROOT_2", "Mob_ROOT_3", 200}) {}

private:
    Spots ChooseSpots() const override {
        float side = AnySide(), y = float(Random::Range(-1, 2));
        Spots spots;
        for (int i = 0; i < 10; ++i) spots.push_back(OnFloor(side * (1 - float(2 * i) / 9), y));
        return spots;
    }
};

// ---- A marked target ----

// Marks a random living hero. The marker follows him for a while; the blow then falls on the place where it has stopped.
class PunchSkill : public BossSkill {
protected:
    explicit PunchSkill(std::string_view folder) : BossSkill(folder, Blow::Falls) {}

private:
    void ImpactSkill(Object*) override {
        auto heroes = Scene().MyTeam().Heroes();
        if (!Scene().MyTeam().IsAllDead()) std::erase_if(heroes, std::mem_fn(&Player::IsDead));
        if (heroes.empty()) return PlayAni("Mob_PUNCH_3");
        Player& hero = *heroes[size_t(Random::Range(0, int(heroes.size())))];
        dynamic_cast<FxBossMarker&>(ShowFx(Row().FX_1_NAME, hero.Pos())).SetTarget(hero);
        PlayAni("Mob_PUNCH_2");
    }
    void ImpactSkill2(Object* marker) override {
        BossSkill::ImpactSkill2(marker);
        PlayAni("Mob_PUNCH_3");
    }
};

// Marks the middle, the left or the right, and fires a beam there from above the boss.
class LaserSkill : public BossSkill {
protected:
    explicit LaserSkill(std::string_view folder) : BossSkill(folder, Blow::Direct) {}

private:
    std::vector<std::string> FxNames() const override {
        return {Row().FX_1_NAME, Row().FX_2_NAME, Row().FX_1_NAME + "Side"};
    }
    void ImpactSkill(Object*) override {
        mSide = float(Random::Range(-1, 2));
        FxBase& marker = ShowFx(Row().FX_1_NAME + (mSide ? "Side" : ""), {mSide * 14.8f, -109});
        marker.Host().SetAngles({0, mSide > 0 ? 180.f : 0.f, 0});
        PlayAni("Mob_LASER_2");
    }
    void ImpactSkill2(Object* marker) override {
        if (!marker) return;
        ShowFx(Row().FX_2_NAME, {0, marker->WorldPosition().y + 20.4f}).Host().SetAngles({0, 0, mSide * 29.7f});
        PlayAni("Mob_LASER_3");
    }

    float mSide = 0;  // -1 is left
};

// Each of the three mechas has both skills, with effects of its own.
#define MECA_SKILL(Class, Shape, folder) \
    struct Class : Shape {               \
        Class() : Shape(folder) {}       \
    };                                   \
    NAMED_CLASS(SkillBase, Class)

MECA_SKILL(MecaRizozizLaser, LaserSkill, "BossMob_MecaRizoziz")
MECA_SKILL(MecaRizozizPunch, PunchSkill, "BossMob_MecaRizoziz")
MECA_SKILL(MecaZedadaLaser, LaserSkill, "BossMob_MecaZedada")
MECA_SKILL(MecaZedadaPunch, PunchSkill, "BossMob_MecaZedada")
MECA_SKILL(MecaZedazedBigDrill, PunchSkill, "BossMob_MecaZedazed")
NAMED_CLASS(SkillBase, MecaZedazedDrill)
NAMED_CLASS(SkillBase, BossMeteor)
NAMED_CLASS(SkillBase, EventBossMeteor)
NAMED_CLASS(SkillBase, ZirevPower)
NAMED_CLASS(SkillBase, ZirevRoot)

}  // namespace

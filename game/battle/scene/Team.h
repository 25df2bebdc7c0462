// One side's four heroes and their butler, with the player whom they belong to and that player's stats. The own team is
// one, the opponent of the arena another; their units ask their team for everything, and so are the same on both sides.
// Some contents field only a part of a team: whoever is missing is passed over, and counts as fallen.
#pragma once

#include <array>

#include "game/battle/scene/MapInfo.h"
#include "game/battle/units/PlayerState.h"
#include "game/battle/units/WorldUnit.h"

class MonsterField;
class Player;
class PlayerAttributeController;
struct PlayerEquipInfo;
struct QuestInfo;
struct UserInfoClient;

// As folders and templates call a unit: "Zoffle".
std::string UnitNameOf(ePlayerType type);

// Where the four heroes and the butler stand, in the order of ePlayerType.
using EntryPlaces = std::array<Vec2, 5>;

class Team : public Mortal {
public:
    enum class Side { Own, Opponent };

    Team(Side side, Shared<UserInfoClient> user, Shared<PlayerAttributeController> attribute,
         const MonsterField& monsters);

    bool MyTeam() const { return mSide == Side::Own; }
    UserInfoClient& User() const { return *mUser; }
    // What a hero fights with, whether he is on the field or not.
    const UnitStat& StatOf(ePlayerType hero) const;
    // How far the player is with the main quest; null counts as finished.
    Shared<QuestInfo> MainQuest() const;

    // Whom it fights in the arena; everywhere else it fights the monsters.
    Ref<Team> opponent;
    // Skills that its units have cast by themselves in this run.
    int UseSkill = 0;

    // ---- Units ----

    // Brings the units of a party onto the field, one a frame; only this one, if a hero is named.
    Task<> CreatePlayer(PlayerEquipInfo party, ePlayerType only = ePlayerType::none);
    // Brings one unit, with the card of this id.
    Player& Create(ePlayerType type, int tid);
    void DestoryPlayer();

    // Null when it isn't on the field.
    Player* Get(ePlayerType type) const;
    std::vector<Player*> Heroes() const;
    // The heroes and the butler.
    std::vector<Player*> Units() const;

    // A run begins: all stand at their places, whole, idle and with their skills soon ready.
    void InitPlayer(const EntryPlaces& places, eFSMType fsmType, const MapInfo& map);
    void SetMapLimits(const MapInfo& map);
    // Holds them where they are, or lets them go on.
    void PausePlayerFSM(bool pause);
    void SetAllDie();
    // The butler takes a defeat to heart.
    void ShowDefeat();
    void ActivePlayerSprite(bool active);
    // The butler fights with the mean of the heroes' stats.
    void RefreshRuzazStat();

    // ---- Hit points ----

    bool IsDead(ePlayerType hero) const;
    bool IsAllDead() const;
    BigInteger GetAllCurHp() const;
    BigInteger GetAllMaxHp() const;
    // From 0 to 1.
    double GetAllCurHpPercent() const;
    // Shows them on the arena's gauge.
    void RefreshHpGauge() const;
    // Heals those who live, by the part 1 / heal.
    void ApplyHeal(float heal);

    // ---- Buffs of skills ----

    // Starts a buff, or starts it anew.
    void AddBuff(int tid, float seconds);
    void UpdateBuff(float seconds);
    void ClearBuff();

    // ---- Targets; null when there is none ----

    // Of its own heroes, for those who attack them. The butler is nobody's target.
    Player* GetNearstPlayer(Vec2 from) const;
    Player* GetFarthestPlayer(Vec2 from) const;
    // Of its foes.
    WorldUnit* NearestFoe(Vec2 from) const;
    WorldUnit* FarthestFoe(Vec2 from) const;

private:
    std::span<const Ref<Player>> HeroSlots() const { return std::span(mUnits).first(4); }
    void HideBuffEffect();

    Side mSide;
    Shared<UserInfoClient> mUser;
    Shared<PlayerAttributeController> mAttribute;
    const MonsterField& mMonsters;
    std::array<Ref<Player>, 5> mUnits;
};

// One side's four heroes and their butler, with the player whom they belong to and that player's stats. The own team is
// one, the opponent of the arena another; their units ask their team for everything, and so are the same on both sides.
// Some contents use only part of a team; missing units are skipped and count as dead.
#pragma once

#include <array>

#include "game/battle/map/MapInfo.h"
#include "game/battle/units/PlayerState.h"
#include "game/battle/units/WorldUnit.h"
#include "game/records/Heroes.h"

class MonsterField;
class Player;
class PlayerAttributeController;
struct QuestInfo;
struct UserInfoClient;

// The unit's name in folders and templates, such as "Zoffle".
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
    // A hero's stats, whether or not he is on the field.
    const UnitStat& StatOf(ePlayerType hero) const;
    // How far the player is with the main quest; null counts as finished.
    Shared<QuestInfo> MainQuest() const;

    // The opposing team in the arena. Null elsewhere, where the team fights the monsters.
    Ref<Team> opponent;
    // How many skills its units have cast automatically in this run.
    int UseSkill = 0;

    // ---- Units ----

    // Brings the party of a main preset onto the field, one unit a frame; only this one, if a hero is named. The team
    // fights with that preset until the next call. -1 stands for the player's active presets.
    Task<> CreatePlayer(int mainPreset, ePlayerType only = ePlayerType::none);
    // The party that was last brought onto the field.
    const PlayerEquipInfo& Party() const { return mParty; }
    // Creates one unit from the card with this id.
    Player& Create(ePlayerType type, int tid);
    void DestoryPlayer();

    // Null when it isn't on the field.
    Player* Get(ePlayerType type) const;
    std::vector<Player*> Heroes() const;
    // The heroes and the butler.
    std::vector<Player*> Units() const;

    // Resets the team for a new run: all units in position, at full health, idle and with shortened cooldowns.
    void InitPlayer(const EntryPlaces& places, eFSMType fsmType, const MapInfo& map);
    void SetMapLimits(const MapInfo& map);
    // Pauses or resumes all units.
    void PausePlayerFSM(bool pause);
    void SetAllDie();
    // Plays the butler's defeat animation.
    void ShowDefeat();
    void ActivePlayerSprite(bool active);
    // The butler fights with the mean of the heroes' stats.
    void RefreshRuzazStat();

    // ---- Hit points ----

    bool IsDead(ePlayerType hero) const;
    bool IsAllDead() const;
    BigInteger GetAllCurHp() const;
    BigInteger GetAllMaxHp() const;
    // The team's remaining hit points as a fraction, from 0 to 1.
    double GetAllCurHpPercent() const;
    // Shows the team's hit points on the arena's gauge.
    void RefreshHpGauge() const;
    // Heals each living hero by 1 / `heal` of his maximum hit points.
    void ApplyHeal(float heal);

    // ---- Buffs of skills ----

    // Starts a buff, or starts it anew.
    void AddBuff(int tid, float seconds);
    void UpdateBuff(float seconds);
    void ClearBuff();

    // ---- Who is near; null when there is none ----

    // The team's nearest hero, for enemies that look for a target. The butler is never targeted.
    Player* GetNearstPlayer(Vec2 from) const;
    Player* GetFarthestPlayer(Vec2 from) const;
    // The way out from among the heroes who are nearer than `room`. It is as long as the room that is lacking.
    Vec2 WayOut(Vec2 from, float room) const;
    // The nearest enemy of this team.
    WorldUnit* NearestFoe(Vec2 from) const;
    WorldUnit* FarthestFoe(Vec2 from) const;

private:
    std::span<const Ref<Player>> HeroSlots() const { return std::span(mUnits).first(4); }
    void HideBuffEffect();

    Side mSide;
    Shared<UserInfoClient> mUser;
    Shared<PlayerAttributeController> mAttribute;
    const MonsterField& mMonsters;
    PlayerEquipInfo mParty;
    std::array<Ref<Player>, 5> mUnits;
};

// The player's heroes, how they are trained and decorated, and the presets that keep parties and gear for later.
#pragma once

#include "game/records/Inventory.h"

// A hero's card. Spare copies pay for the next break-limit step.
struct PlayerInfo {
    ePlayerType type{};
    int tid = 0;
    int lv = 0;
    int breaklimit = 0;
    int count = 0;
    RECORD(PlayerInfo, type, tid, lv, breaklimit, count)
};

// The party: the card that stands for each hero, and the butler. 0 is nobody.
struct PlayerEquipInfo {
    int zoffle = 0;
    int dorvik = 0;
    int pelmora = 0;
    int quillo = 0;
    int ruzaz = 0;
    RECORD(PlayerEquipInfo, zoffle, dorvik, pelmora, quillo, ruzaz)
    bool operator==(const PlayerEquipInfo&) const = default;
};

// How far a hero is trained.
struct PlayerEnchantInfo {
    ePlayerType type{};
    int lv = 0;
    RECORD(PlayerEnchantInfo, type, lv)
};

// The tids of what a hero wears.
struct PlayerEquipmentInfo {
    ePlayerType type{};
    int weapon = 0;
    int cherish = 0;
    RECORD(PlayerEquipmentInfo, type, weapon, cherish)
};

struct UserBreakLimitPlayerLevelInfo {
    ePlayerType type{};
    int lv = 0;
    RECORD(UserBreakLimitPlayerLevelInfo, type, lv)
};

// Fitness: the step that the account is on, and the level of each hero within it.
struct UserBreakLimitInfo {
    int user_break_limit = 0;
    Records<UserBreakLimitPlayerLevelInfo> player_infos;
    RECORD(UserBreakLimitInfo, user_break_limit, player_infos)
};

struct LimitStatInfo {
    ePlayerType type{};
    int index = 0;
    int level = 0;
    RECORD(LimitStatInfo, type, index, level)
};

// ---- The account's stats and pictures ----

struct UserStatInfo {
    int tid = 0;
    int lv = 0;
    RECORD(UserStatInfo, tid, lv)
};

struct UserStatEnchantInfo {
    eUserStatType statType{};
    RECORD(UserStatEnchantInfo, statType)
};

// A picture of the player or a frame around it.
struct PlayerIconInfo {
    int tid = 0;
    int count = 0;
    RECORD(PlayerIconInfo, tid, count)
};

// ---- Titles ----

struct TitleInfo {
    int tid = 0;
    RECORD(TitleInfo, tid)
};

// The stat that was rolled for a title. A locked one stays when the others are rolled again.
struct TitleStatInfo {
    int tid = 0;
    int stat_tid = 0;
    bool stat_lock = false;
    RECORD(TitleStatInfo, tid, stat_tid, stat_lock)
};

struct TitlePreset {
    int idx = 0;
    Records<TitleStatInfo> statInfos;
    RECORD(TitlePreset, idx, statInfos)
};

struct UserTitleInfo {
    int activePresetID = 0;
    Records<TitleInfo> titleInfos;
    Records<TitlePreset> presets;
    RECORD(UserTitleInfo, activePresetID, titleInfos, presets)
};

// ---- Presets ----

// The preset of one kind that a main preset uses.
struct PresetInfo {
    ePresetType type{};
    int index = 0;
    RECORD(PresetInfo, type, index)
};

struct MainPreset {
    int idx = 0;
    std::string name;
    Records<PresetInfo> infos;
    RECORD(MainPreset, idx, name, infos)
};

struct UserPresetInfo {
    Records<MainPreset> presets;
    RECORD(UserPresetInfo, presets)
};

// The presets of one kind, and which of them is in use.
template <class Preset>
struct Presets {
    int activePresetID = 0;
    Records<Preset> presets;
    RECORD(Presets, activePresetID, presets)
};

struct PlayerEquipPreset {
    int idx = 0;
    PlayerEquipInfo equipInfo;
    RECORD(PlayerEquipPreset, idx, equipInfo)
};

struct RuzazEquipmentPreset {
    int idx = 0;
    Records<EquipRuzazEquipmentInfo> equipInfos;
    RECORD(RuzazEquipmentPreset, idx, equipInfos)
};

using UserPlayerEquipInfo = Presets<PlayerEquipPreset>;
using UserRuzazEquipmentInfo = Presets<RuzazEquipmentPreset>;
using UserArtifactInfo = Presets<EquipArtifactPresetInfo>;
using UserPuzzlePieceEquipInfo = Presets<EquipPuzzlePiecePresetInfo>;

/*
 * Reads the player's progress from his records and keeps his choices for a mode in the device's
 * settings. A settings key is made in two steps: KeysOf finds the mode's names, and OfPlayer adds
 * the uid, so that players on one device don't share their choices. Getters and setters have to
 * build the key in the same way, or a stored choice would not be found again.
 */
#include "game/userdata/queries/ContentInfoExtension.h"

#include "engine/Engine.h"
#include "engine/device/Settings.h"
#include "game/tables/ModeTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"

namespace {

using enum eContentType;

// A name that is left out stays empty, and OfPlayer then returns an empty key for it.
struct Keys {
    eContentType type;
    std::string_view preset, autoTry;
};

// These names are already stored on players' devices, so their spelling must not change.
constexpr Keys keys[] = {
    {RazizBankStage, "presetContentRaziz", "autoContentRazizTry"},
    {JJMedicineStage, "presetContentJJ", "autoContentJJTry"},
    {ZazodaExpressStage, "presetContentZedazed"},
    {ZirevBigBossStage, "presetContentZirev"},
    {SpacePoliceStage, "presetContentSpacePolice", "autoContentSpacePoliceTry"},
    {PuzzleStage, "presetContentPuzzle"},
    {ClanDungeonStage, "presetContentClanDungeon", "autoContentClanDungeonTry"},
    {GameCenterStage, "presetContenGameCenter", "autoContenGameCenterTry"},
    {LimitDungeonZoffle, "presetContentLimitDungeon", "autoContentLimitDungeonTry"},
    {PromotionBigBossStage, "presetContentPromotion"},
    {SeasonRankBigBossStage, "presetContentSeasonBoss"},
    {PvpStage, "presetContentPvp"},
    {ClanRaidBigBossStage, "presetContentClanRaid"},
};

// Only the settings are shared in this way. GetClearedLevel looks up the type as it is, so each
// limit dungeon has its own progress.
Keys KeysOf(eContentType type) {
    // The four limit dungeons share one entry.
    if (ContentInfoExtension::IsLimitDungeon(type)) type = LimitDungeonZoffle;
    return Find(keys, [&](auto& known) { return known.type == type; });
}

// For the player with uid 42, "presetContentJJ" becomes "presetContentJJ_42". Before the first
// login the uid is 0. An empty name stays empty instead of becoming "_42", so that a caller can
// tell that the mode has no such choice.
std::string OfPlayer(std::string_view key) {
    auto user = UserDataManager::I().userInfo;
    return key.empty() ? "" : fmt::format("{}_{}", key, user ? user->uid : 0);
}

}  // namespace

namespace ContentInfoExtension {

bool IsLimitDungeon(eContentType type) {
    // This works because the four values are adjacent in the enum, from Zoffle to Quillo. A new
    // value between them would count as a limit dungeon too.
    return type >= LimitDungeonZoffle && type <= LimitDungeonQuillo;
}

int GetClearedLevel(eContentType type) {
    auto user = UserDataManager::I().userInfo;
    auto record = user ? FindHeld<ContentInfo>(*user, type) : nullptr;
    return record ? record->level : 0;
}

bool HasNextLevel(eContentType type) {
    // A player without a record has cleared level 0, so this asks whether level 1 exists.
    int next = GetClearedLevel(type) + 1;
    // The clan dungeon's levels are looked up directly in their own table, while the other modes
    // go through ModeLevel.
    if (type == ClanDungeonStage) return TableMgr::Get<tc_clan_dungeon_stage>(next) != nullptr;
    return ModeLevel::Find(type, next).has_value();
}

bool GetAutoTry(eContentType type) {
    return Engine::I().settings->GetInt(GetAutoTryKey(type)) != 0;
}

void SetAutoTry(eContentType type, bool isOn) {
    Engine::I().settings->SetInt(GetAutoTryKey(type), isOn);
}

int GetPreset(eContentType type) {
    return int(Engine::I().settings->GetInt(GetPresetKey(type)));
}

void SetPreset(eContentType type, int index) {
    Engine::I().settings->SetInt(GetPresetKey(type), index);
}

// This choice concerns the limit dungeons together, so its name isn't in the table of modes, but
// it still gets the player's uid.
int GetLimitDungeonSelect() {
    return int(Engine::I().settings->GetInt(OfPlayer("limitDungeonSelect")));
}

void SetLimitDungeonSelect(int index) {
    Engine::I().settings->SetInt(OfPlayer("limitDungeonSelect"), index);
}

std::string GetAutoTryKey(eContentType type) {
    return OfPlayer(KeysOf(type).autoTry);
}

std::string GetPresetKey(eContentType type) {
    return OfPlayer(KeysOf(type).preset);
}

}  // namespace ContentInfoExtension

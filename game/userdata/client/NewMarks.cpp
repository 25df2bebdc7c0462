/*
 * Stores each mark as a number in the device's settings, under a key made of the kind, the tid and
 * the player's uid. Add writes 1 and Clear writes 0 instead of deleting the key, so a stored 0
 * means that the item was marked once and has been seen. ClearUsed walks through the player's
 * records and clears what is in use.
 */
#include "game/userdata/client/NewMarks.h"

#include "engine/Engine.h"
#include "engine/device/Settings.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"

// Heroes and butlers have no ids in common, so they share a key.
static const char* WordFor(eRewardMainType kind) {
    switch (kind) {
        case eRewardMainType::player:
        case eRewardMainType::ruzaz:
            return "player";
        case eRewardMainType::equipment:
            return "equipment";
        case eRewardMainType::ruzaz_equipment:
            return "ruzaz_equipment";
        case eRewardMainType::player_icon:
            return "playericon";
        default:
            return nullptr;
    }
}

static std::optional<std::string> KeyOf(eRewardMainType kind, int tid) {
    // Lists are closed when the game ends, which may be after UserDataManager is destroyed.
    auto user = UserDataManager::Exists() ? UserDataManager::I().userInfo : nullptr;
    if (!user || !WordFor(kind)) return {};
    // Weapon 1002 of the player with uid 77 gives "pipmark_equipment_get_1002_77". Changing this
    // format would orphan the marks already stored.
    return fmt::format("pipmark_{}_get_{}_{}", WordFor(kind), tid, user->uid);
}

bool NewMarks::IsNew(eRewardMainType kind, int tid) {
    auto key = KeyOf(kind, tid);
    return key && Engine::I().settings->GetInt(*key) > 0;
}

void NewMarks::Add(eRewardMainType kind, int tid) {
    auto key = KeyOf(kind, tid);
    // Tests for the key, not its value, so that a cleared mark doesn't return when the item is
    // merged again.
    if (key && !Engine::I().settings->Has(*key)) Engine::I().settings->SetInt(*key, 1);
}

void NewMarks::Clear(eRewardMainType kind, int tid) {
    // Also guarantees that KeyOf has a value below. Without this return, ClearUsed would write a
    // setting and mark the state for items that had no mark.
    if (!IsNew(kind, tid)) return;
    Engine::I().settings->SetInt(*KeyOf(kind, tid), 0);
    if (UserState::Exists()) UserState::MarkChanged();
}

void NewMarks::ClearUsed() {
    using enum eRewardMainType;
    // Needs a signed-in player; merging::Take checks that before it calls.
    auto& user = User();
    for (auto& hero : user.playerInfos) {
        if (hero->lv > 0 || hero->breaklimit > 0) Clear(player, hero->tid);
    }
    for (auto& butler : user.ruzazInfos) {
        if (butler->enchant > 0) Clear(ruzaz, butler->tid);
    }
    auto clearParty = [](const PlayerEquipInfo& party) {
        for (int hero : {party.zoffle, party.dorvik, party.pelmora, party.quillo}) Clear(player, hero);
        Clear(ruzaz, party.ruzaz);
    };
    for (auto& preset : user.userPlayerEquipInfo.presets) clearParty(preset->equipInfo);
    // The current party may be null, unlike the presets, which are used without a test.
    if (auto& current = user.playerEquipInfo.Value()) clearParty(*current);

    for (auto& worn : user.playerEquipmentInfos) {
        Clear(equipment, worn->weapon);
        Clear(equipment, worn->cherish);
    }
    for (auto& preset : user.userRuzazEquipmentInfo.presets) {
        for (auto& worn : preset->equipInfos) Clear(ruzaz_equipment, worn->tid);
    }
    Clear(player_icon, user.viewInfo.viewPlayerIconTid);
    Clear(player_icon, user.viewInfo.viewPlayerIconFrameTid);
}

/*
 * Builds the record of a fresh account in memory and returns it; storing it is left to the caller.
 * MakeNewUser fills in the plain fields and hands the record to the helpers, which append to its
 * lists. The cards that the player owns, the party in use and the party presets all come from
 * `firstParty`, so they agree from the start.
 */
#include "game/util/Const.h"
#include "server/Account.h"

namespace {

// Rows of tc_player_icon: the portraits of the four heroes, the wooden frame, and the entry for no frame.
constexpr int icons[] = {1, 2, 3, 4, 1001, 0};

// Resources that begin at 0 are listed too, so that the account has an entry for each of them.
constexpr std::pair<eSubTypeResource, int> purse[] = {
    {eSubTypeResource::diamond, 1000},
    {eSubTypeResource::gold, 1000},
    {eSubTypeResource::user_exp, 0},
    {eSubTypeResource::stat_point, 0},
};

// The number of presets of each kind that a player has, which is what the client's preset menus show.
constexpr int presetCount = 5;

// The record's type follows from the list, which lets callers pass a bare braced initializer.
template <class Record>
void Add(Records<Record>& list, Record record) {
    list.push_back(std::make_shared<Record>(std::move(record)));
}

void GiveParty(UserInfo& user) {
    const std::pair<ePlayerType, int> heroes[] = {{ePlayerType::zoffle, firstParty.zoffle},
                                                  {ePlayerType::dorvik, firstParty.dorvik},
                                                  {ePlayerType::pelmora, firstParty.pelmora},
                                                  {ePlayerType::quillo, firstParty.quillo}};
    // Each hero needs an entry in all four lists; the last three are told apart by hero type
    // alone.
    for (auto [type, tid] : heroes) {
        Add(user.playerInfos, {.type = type, .tid = tid});
        Add(user.playerEnchantInfos, {.type = type});
        Add(user.playerEquipmentInfos, {.type = type});
        Add(user.userBreakLimitInfo.player_infos, {.type = type});
    }
    // The party names this butler as well, so the player must own him.
    Add(user.ruzazInfos, {.tid = firstParty.ruzaz});
    user.playerEquipInfo = firstParty;
}

void GivePresets(UserInfo& user) {
    // Numbers start at 0 but names at 1: preset 0 is called "1", and preset 4 is called "5".
    for (int i = 0; i < presetCount; ++i) {
        MainPreset preset{.idx = i, .name = std::to_string(i + 1)};
        for (auto type : {ePresetType::player, ePresetType::title, ePresetType::ruzaz_equipment, ePresetType::artifact,
                          ePresetType::puzzle}) {
            // Main preset 2 points to preset 2 of each kind, so the same pass must add one preset
            // to each of the five lists below.
            Add(preset.infos, {.type = type, .index = i});
        }
        Add(user.userPresetInfo.presets, std::move(preset));
        // Every party preset starts filled, so switching to an untouched one still gives a full
        // party.
        Add(user.userPlayerEquipInfo.presets, {.idx = i, .equipInfo = firstParty});
        Add(user.userTitleInfo.presets, {.idx = i});
        Add(user.userRuzazEquipmentInfo.presets, {.idx = i});
        Add(user.userArtifactInfo.presets, {.preset_idx = i});
        Add(user.userPuzzlePieceEquipInfo.presets, {.preset_idx = i});
    }
}

}  // namespace

Shared<UserInfo> MakeNewUser(int64_t uid, int64_t now) {
    auto user = std::make_shared<UserInfo>();
    user->uid = uid;
    user->nick = fmt::format("Hero{}", uid);
    user->createDate = DateTime(std::chrono::seconds(now));
    user->user_lv = 1;
    for (auto [type, amount] : purse) Add(user->resourceInfos, {type, amount});
    GiveParty(*user);
    GivePresets(*user);
    // This counts on the summon types running without gaps from 0 to limit_ruzaz; one added after
    // it would get no entry.
    for (int type = 0; type <= int(eSummonType::limit_ruzaz); ++type)
        Add(user->summonInfos, {.type = eSummonType(type)});
    // Only the main quest is added here. Quests that the player doesn't hold yet come with the
    // first NewDay.
    Add(user->userQuestInfo.questInfos, {.group_id = Const::MAIN_QUEST_GROUP_ID, .step = 1, .update_date = now});
    user->userQuestInfo.new_user_quest_start_date = now;
    for (int tid : icons) Add(user->playerIconInfos, {.tid = tid, .count = 1});
    return user;
}

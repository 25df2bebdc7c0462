// Grants rewards that the player owns in copies: heroes, butlers, gear and the like.
#include "game/tables/HeroTables.h"
#include "game/tables/TableMgr.h"
#include "server/Caller.h"

// Adds copies to the player's record. `first` is the new record if the player has none yet. Returns whether it was new.
template <class Record>
static bool AddCopies(Caller& caller, const RewardInfo& reward, Records<Record> UserInfo::*held,
                      Records<Record> StackRewardInfo::*listed, Record first = {}) {
    auto same = [&](auto& record) { return record->tid == reward.sub_type; };
    // This must be asked before FindOrAdd, which adds the missing record and would make every
    // reward look like a repeated one.
    bool isFirst = !Exists(caller.user.*held, same);
    auto copies = decltype(first.count)(reward.GetValue().ToInt64());
    first.tid = reward.sub_type;
    // `first` is used only if no record with this tid is held; otherwise the copies go onto the
    // one found.
    auto record = FindOrAdd(caller.user.*held, same, first);
    record->count += copies;
    Mention(caller.rewardResult.curStackReward.*listed, record);
    // The current list mentions the player's record with its new total, this one counts only what
    // was added. With 3 held and 2 granted, they show 5 and 2; another 2 in the same result make
    // it 7 and 4.
    FindOrAdd(caller.rewardResult.addStackReward.*listed, same, first)->count += copies;
    return isFirst;
}

// The lists are template arguments, so that each instance has the plain signature that the table
// below needs.
template <auto held, auto listed>
static bool GrantCopies(Caller& caller, const RewardInfo& reward) {
    return AddCopies(caller, reward, held, listed);
}

static bool GrantHero(Caller& caller, const RewardInfo& reward) {
    // Row refuses the call for a hero without a tc_player row before any copy is added. The type
    // matters only for a new record.
    return AddCopies(caller, reward, &UserInfo::playerInfos, &StackRewardInfo::playerInfos,
                     {.type = Row<tc_player>(reward.sub_type).TYPE});
}

static const Granting kinds[] = {
    {eRewardMainType::player, GrantHero},
    {eRewardMainType::ruzaz, GrantCopies<&UserInfo::ruzazInfos, &StackRewardInfo::ruzazInfos>},
    {eRewardMainType::equipment, GrantCopies<&UserInfo::equipmentInfos, &StackRewardInfo::equipmentInfos>},
    {eRewardMainType::zirev, GrantCopies<&UserInfo::zirevInfos, &StackRewardInfo::zirevInfos>},
    {eRewardMainType::player_icon, GrantCopies<&UserInfo::playerIconInfos, &StackRewardInfo::playerIconInfos>},
    {eRewardMainType::ruzaz_equipment,
     GrantCopies<&UserInfo::ruzazEquipmentInfos, &StackRewardInfo::ruzazEquipmentInfos>},
    {eRewardMainType::sticker, GrantCopies<&UserInfo::stickerInfos, &StackRewardInfo::stickerInfos>},
    {eRewardMainType::puzzle_piece, GrantCopies<&UserInfo::puzzlePieceInfos, &StackRewardInfo::puzzlePieceInfos>},
};

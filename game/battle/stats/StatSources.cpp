/*
 * Turns a player's records into the gains of one source. ReadStatSource builds a short-lived
 * Reading, which picks the method for the source by its enum value; that method looks up the table
 * rows for the records and adds their stats to one table, which is then moved out. The code is a
 * template over the user type, with small overloads where the server's and the client's records
 * differ. Sources that depend on a preset go through InUse, which drops the table if the preset is
 * missing, so that the caller can tell "no gains" from "can't be read".
 */
#include "game/battle/stats/StatSources.h"

#include "game/records/UserInfoClient.h"
#include "game/tables/AdTables.h"
#include "game/tables/ArenaTables.h"
#include "game/tables/CollectionTables.h"
#include "game/tables/GearTables.h"
#include "game/tables/HeroTables.h"
#include "game/tables/IconTables.h"
#include "game/tables/SkillTables.h"
#include "game/tables/StageTables.h"
#include "game/tables/StatTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/Held.h"

namespace {

// ---- Differences between the server's user record and the client's ----

const UserBreakLimitInfo* FitnessOf(const UserInfo& user) {
    return &user.userBreakLimitInfo;
}

const UserBreakLimitInfo* FitnessOf(const UserInfoClient& user) {
    // Unlike the server's record, which holds this part by value, the client's may be null.
    // Fitness then adds nothing.
    return user.userBreakLimitInfo.Value().get();
}

Records<BuffInfo> TimedBuffsOf(const UserInfo&) {
    // The server's record yields no buffs of skills, so this source is empty there.
    return {};
}

Records<BuffInfo> TimedBuffsOf(const UserInfoClient& user) {
    return user.buffInfos.Items();
}

// Reads one source. Each source is a method with the same name.
template <class User>
class Reading {
public:
    Reading(const User& user, int64_t now, const Lineup* lineup) : user(user), now(now), lineup(lineup) {}

    // Callable on a temporary only, because it moves the table out: one Reading serves one source.
    std::optional<StatTable> Of(eStatSource source) && {
        using R = Reading;
        // The methods must stand in the order of eStatSource. The assertion below checks just
        // their number, so two swapped entries would compile and give each source the other's
        // gains.
        static constexpr std::array sources{
            &R::BaseValues, &R::OwnedCards, &R::SelectedCards,    &R::Training,        &R::StatLevels, &R::Fitness,
            &R::OwnedGear,  &R::WornGear,   &R::OwnedAccessories, &R::WornAccessories, &R::Butlers,    &R::Ornaments,
            &R::Titles,     &R::Icons,      &R::AdBuffs,          &R::Artifacts,       &R::TimedBuffs, &R::Promotion,
            &R::WarCry,     &R::Stickers,   &R::SpacePolice,      &R::Puzzles,         &R::LimitStats};
        static_assert(sources.size() == size_t(eStatSource::Count));
        (this->*sources.at(size_t(source)))();
        return std::move(table);
    }

private:
    // A new entry starts at 0, so several gains of one stat add up. The table must still hold a
    // value, which is why callers of InUse return as soon as it gives null.
    void Add(StatGain gain) { (*table)[gain.type] += gain.value; }
    void Add(const StatGains& gains) {
        for (StatGain gain : gains) Add(gain);
    }

    // Adds the stats of the row with this key, if it exists.
    template <class Row>
    void AddRow(auto gainsOf, auto... key) {
        // The key may have several parts. `gainsOf` can be a lambda or a pointer to a member of
        // the row, since std::invoke takes both.
        if (auto row = TableMgr::Get<Row>(key...)) Add(std::invoke(gainsOf, *row));
    }

    // Adds the stats for each record, from the row of its `tid`.
    template <class Row>
    void AddEach(const auto& records, auto gainsOf) {
        for (auto& record : records) {
            if (auto row = TableMgr::Get<Row>(record->tid)) Add(gainsOf(*row, *record));
        }
    }

    // A worn piece that the player doesn't own counts as level 0.
    template <class Row, class Record>
    void AddWorn(int tid) {
        auto owned = FindHeld<Record>(user, tid);
        // A tid without a table row adds nothing, whether or not the player owns such a piece.
        AddRow<Row>([&](auto& row) { return row.EquipStat(owned ? owned->enchant : 0); }, tid);
    }

    // Without this preset, the source can't be read.
    template <class Preset>
    Shared<Preset> InUse(ePresetType kind, const auto& presets) {
        // The lineup only says which index to use; the preset itself comes from the player's
        // records. If the lineup names title preset 2 while 1 is active, 2 is read. A kind that
        // the lineup lacks falls back to the active index.
        auto chosen = lineup ? Find(lineup->presets, [&](auto& info) { return info->type == kind; }) : nullptr;
        auto preset = FindHeld<Preset>(user, chosen ? chosen->index : int(presets.activePresetID));
        // Makes Of return no value. Reread then keeps the old gains, and ReadAll takes an empty
        // table.
        if (!preset) table.reset();
        return preset;
    }

    static constexpr auto columns = [](auto& row) { return StatList(row.STAT_TYPE, row.STAT_VALUE); };
    static constexpr auto ownedGear = [](auto& row, auto& piece) { return row.OwnedStats(piece.enchant); };

    // ---- The heroes ----

    void BaseValues() {
        for (auto& row : TableMgr::GetAllList<tc_stat>()) {
            // Rows without a positive start value get no entry, which reads as 0 anyway.
            if (row->INIT_VALUE > 0) Add(StatGain{row->STAT_TYPE, row->INIT_VALUE});
        }
    }

    void OwnedCards() {
        AddEach<tc_player>(user.playerInfos,
                           [](auto& row, auto& card) { return row.OwnedStats(card.lv, card.breaklimit); });
    }

    void SelectedCards() {
        // The party in the lineup fixes which cards fight, but their levels are read from the
        // current records. Levelling a card up during a fight therefore counts, while choosing
        // another doesn't.
        if (lineup) return AddCardsOf(lineup->party);
        auto preset = InUse<PlayerEquipPreset>(ePresetType::player, user.userPlayerEquipInfo);
        if (preset) AddCardsOf(preset->equipInfo);
    }

    void AddCardsOf(const PlayerEquipInfo& party) {
        for (int tid : {party.zoffle, party.dorvik, party.pelmora, party.quillo}) {
            auto row = TableMgr::Get<tc_player>(tid);
            auto card = FindHeld<PlayerInfo>(user, tid);
            // Both the row and the player's own card are needed, so a tid that lacks either is
            // skipped.
            if (!row || !card) continue;
            // Goes to the hero's own variant, chosen by the card's type and not by its place in
            // the party. It joins the base value that the percentage groups then multiply.
            Add(StatGain{HeroStat(row->TYPE, eUserStatType::attack), float(row->Attack(card->lv, card->breaklimit))});
            Add(StatGain{HeroStat(row->TYPE, eUserStatType::hp), float(row->Hp(card->lv, card->breaklimit))});
        }
    }

    void Training() {
        for (auto& hero : user.playerEnchantInfos) {
            // A hero's type has a list of rows, and each one turns the same level into its own
            // gains.
            for (auto& band : TableMgr::GetList<tc_stat_enchant>(hero->type)) Add(band->Stats(hero->lv));
        }
    }

    void Fitness() {
        const UserBreakLimitInfo* fitness = FitnessOf(user);
        if (!fitness) return;
        for (auto& row : TableMgr::GetAllList<tc_user_break_limit>()) {
            auto hero = Find(fitness->player_infos, [&](auto& info) { return info->type == row->PLAYER_TYPE; });
            // Rows for no particular hero count for everyone, with hero level 0. A hero's row
            // counts only if the player has a record for that hero.
            if (hero || row->PLAYER_TYPE == ePlayerType::none)
                Add(row->Stats(fitness->user_break_limit, hero ? hero->lv : 0));
        }
    }

    void LimitStats() {
        for (auto& line : user.limitStatInfos)
            AddRow<tc_limit_stat>(&tc_limit_stat::Stat, line->type, line->index, line->level);
    }

    // ---- Gear and butlers ----

    void OwnedGear() { AddEach<tc_equipment>(user.equipmentInfos, ownedGear); }

    void WornGear() {
        for (auto& hero : user.playerEquipmentInfos) {
            for (int tid : {hero->weapon, hero->cherish}) AddWorn<tc_equipment, EquipmentInfo>(tid);
        }
    }

    void OwnedAccessories() { AddEach<tc_ruzaz_equipment>(user.ruzazEquipmentInfos, ownedGear); }

    void WornAccessories() {
        auto preset = InUse<RuzazEquipmentPreset>(ePresetType::ruzaz_equipment, user.userRuzazEquipmentInfo);
        if (!preset) return;
        for (auto& slot : preset->equipInfos) AddWorn<tc_ruzaz_equipment, RuzazEquipmentInfo>(slot->tid);
    }

    void Butlers() {
        AddEach<tc_ruzaz>(user.ruzazInfos,
                          [](auto& row, auto& butler) { return row.OwnedStats(butler.enchant, butler.breaklimit); });
    }

    void Ornaments() {
        AddEach<tc_zirev>(user.zirevInfos, [](auto& row, auto& ornament) {
            // An ornament at level 0 whose base value is 0 adds no entry. In all other cases the
            // row works out the stat from the level.
            return ornament.enchant == 0 && row.BASE_VALUE == 0 ? StatGains() : StatGains{row.Stat(ornament.enchant)};
        });
    }

    // ---- The account ----

    void StatLevels() {
        AddEach<tc_stat_levelup>(user.userStatInfos, [](auto& row, auto& stat) { return row.Stat(stat.lv); });
    }

    void Titles() {
        auto preset = InUse<TitlePreset>(ePresetType::title, user.userTitleInfo);
        if (!preset) return;
        for (auto& line : preset->statInfos) AddRow<tc_title_stat_option>(&tc_title_stat_option::Stat, line->stat_tid);
    }

    void Icons() {
        AddEach<tc_player_icon>(user.playerIconInfos,
                                [](auto& row, auto&) { return StatList(row.HAVE_STAT_TYPE, row.HAVE_STAT_VALUE); });
    }

    void Promotion() { AddRow<tc_promotion>(columns, int(user.user_tier)); }

    void WarCry() { AddRow<tc_pvp_war_cry>(columns, int(user.war_cry_lv)); }

    void SpacePolice() {
        for (auto& stat : user.spacePoliceInfo.statInfos) {
            auto row = TableMgr::Get<tc_space_police_stat>(stat->step);
            // The cast turns a negative index into a huge one, so this single comparison rejects
            // indexes on both sides of the range.
            if (row && size_t(stat->index) < row->STAT_TYPE.size()) Add(row->Stat(size_t(stat->index), stat->level));
        }
    }

    // ---- Collections ----

    void Artifacts() {
        auto preset = InUse<EquipArtifactPresetInfo>(ePresetType::artifact, user.userArtifactInfo);
        if (!preset) return;
        for (auto& slot : preset->artifactEquipInfos) {
            // Slots name an artifact by its uid, and the record found leads to the table row by
            // its tid.
            auto artifact = FindHeld<ArtifactInfo>(user, slot->artifact_uid);
            auto row = artifact ? TableMgr::Get<tc_artifact>(artifact->tid) : nullptr;
            if (!row) continue;
            Add(row->Stat());
            // These gains are stored in the record itself and come on top of the row's stat.
            // Without a row they are skipped too.
            for (auto& line : artifact->abilityInfos) Add(StatGain{line->statType, line->statValue});
        }
    }

    void Stickers() {
        for (auto& collection : user.stickerCollectInfos) {
            auto page = TableMgr::Get<tc_sticker_collect>(collection->tid);
            if (!page) continue;
            size_t stuck = 0;
            for (int tid : collection->stickers) {
                auto sticker = TableMgr::Get<tc_sticker>(tid);
                if (!sticker) continue;
                Add(sticker->Stat());
                ++stuck;
            }
            // The bonus for the page comes on top of the stickers' own stats. On a page of 6, five
            // stickers give five stats, and the sixth adds its own and the page's. Stickers
            // without a row don't count towards it.
            if (stuck >= page->STICKER.size()) Add(page->Stat());
        }
    }

    void Puzzles() {
        auto preset = InUse<EquipPuzzlePiecePresetInfo>(ePresetType::puzzle, user.userPuzzlePieceEquipInfo);
        if (!preset) return;
        for (auto& slot : preset->equipPuzzlePieceInfos) {
            if (auto piece = FindHeld<PuzzlePieceInfo>(user, slot->piecce_tid))
                AddRow<tc_puzzle_piece>([&](auto& row) { return row.Stat(piece->enchant); }, piece->tid);
        }
        // Boards count whether or not a piece from them is worn. The tid and tier choose the row,
        // and the level sets the amount.
        for (auto& puzzle : TableMgr::GetAllList<tc_puzzle>()) {
            if (auto board = FindHeld<PuzzleInfo>(user, puzzle->TID))
                AddRow<tc_puzzle_stat>([&](auto& row) { return row.Stat(board->lv); }, board->tid, board->tier);
        }
    }

    // ---- Temporary buffs ----

    void AdBuffs() {
        for (auto& row : TableMgr::GetAllList<tc_ad_buff>()) {
            auto buff = FindHeld<AdBuffInfo>(user, row->BUFF_TID);
            // The end is exclusive: a buff that expires at 1000 counts at 999 but no longer at
            // 1000.
            if (buff && now < buff->expire_date) Add(StatGain{row->STAT_TYPE, row->STAT_VALUE});
        }
    }

    void TimedBuffs() {
        // No time is checked here, so a buff counts for as long as its record is in the list.
        for (auto& buff : TimedBuffsOf(user)) AddRow<tc_buff>(columns, buff->tid);
    }

    const User& user;
    int64_t now;
    const Lineup* lineup;
    // Starts as an empty table, not as no value, so a source without gains still counts as read.
    std::optional<StatTable> table{std::in_place};
};

}  // namespace

eUserStatType HeroStat(ePlayerType hero, eUserStatType common) {
    // Each hero has a block of 1000 values: common stat 15 becomes 2015 for the hero with value 2.
    // Common stats must stay below 1000, or they would run into the next block.
    return eUserStatType(int(hero) * 1000 + int(common));
}

std::optional<StatTable> ReadStatSource(eStatSource source, const UserInfo& user, int64_t now) {
    return Reading(user, now, nullptr).Of(source);
}

std::optional<StatTable> ReadStatSource(eStatSource source, const UserInfoClient& user, int64_t now,
                                        const Lineup* lineup) {
    return Reading(user, now, lineup).Of(source);
}

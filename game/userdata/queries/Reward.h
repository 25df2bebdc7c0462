// A reward as screens show it: some amount of one thing of any kind. Records, rows and the rewards of tables and replies
// all turn into this value, and one line for each kind of thing (Reward.cpp) says how it is called and what it looks
// like. So an icon, a list of results or a total needs to know no kind.
#pragma once

#include "engine/draw/Sprite.h"
#include "game/records/RewardResult.h"

// The kind of reward that a record and its row stand for.
template <class Thing>
constexpr eRewardMainType kindOf = eRewardMainType::none;

#define KIND_OF(Record, Row, kind)                                \
    struct Row;                                                   \
    template <>                                                   \
    inline constexpr auto kindOf<Record> = eRewardMainType::kind; \
    template <>                                                   \
    inline constexpr auto kindOf<Row> = eRewardMainType::kind;
KIND_OF(EquipmentInfo, tc_equipment, equipment)
KIND_OF(ZirevInfo, tc_zirev, zirev)
KIND_OF(RuzazInfo, tc_ruzaz, ruzaz)
KIND_OF(ArtifactInfo, tc_artifact, artifact)
KIND_OF(PlayerIconInfo, tc_player_icon, player_icon)
KIND_OF(PlayerInfo, tc_player, player)
KIND_OF(RuzazEquipmentInfo, tc_ruzaz_equipment, ruzaz_equipment)
KIND_OF(StickerInfo, tc_sticker, sticker)
KIND_OF(PuzzlePieceInfo, tc_puzzle_piece, puzzle_piece)
#undef KIND_OF

struct Reward {
    eRewardMainType kind{};
    int id = 0;  // the eSubTypeResource of a resource, else the tid
    BigInteger amount;
    bool isSendMail = false;  // it went to the mailbox

    bool operator==(const Reward&) const = default;

    // Makes a reward from a record, with its count as the amount if it has one, or from a table row.
    template <class Thing>
    static Reward Of(const Thing& thing) {
        static_assert(kindOf<Thing> != eRewardMainType::none);
        if constexpr (requires { thing.TID; }) {
            return {kindOf<Thing>, thing.TID};
        } else if constexpr (requires { thing.count; }) {
            return {kindOf<Thing>, thing.tid, thing.count};
        } else {
            return {kindOf<Thing>, thing.tid};
        }
    }
    static Reward Of(const RewardInfo& info) { return {eRewardMainType(info.main_type), info.sub_type, info.strValue}; }
    static Reward Of(const ResourceInfo& info) {
        return {eRewardMainType::resource, int(info.sub_type), info.strValue};
    }
    static Reward Of(const ClanPointInfo& info) { return {eRewardMainType::clan_point, 0, info.count}; }
    static Reward Of(const AdBuffInfo& info) { return {eRewardMainType::buff, info.buff_tid}; }

    // All that a result brought, kind after kind; what went to the mailbox comes last.
    static std::vector<Reward> Gained(const RewardResult& result);

    // What the thing's row says of it; the texts are not yet translated.
    struct Facts {
        bool exists = false;
        int tier = 0, grade = 0;
        std::string name, desc;
    };
    Facts Row() const;

    // In the player's language. The title is that of a window about such a thing.
    std::string Title() const;
    std::string Name() const;
    std::string NameWithTier() const;
    std::string Desc() const;

    // The tier that it is shown with: 1 where there is none.
    int Tier() const;
    SpritePtr Icon() const;
    // The plate behind the icon.
    SpritePtr TierIcon() const;
    // The grade icon. Only the heroes' gear has one; otherwise null.
    SpritePtr GradeIcon() const;

    // How many the signed-in player has; nothing for a kind that isn't counted.
    std::optional<BigInteger> OwnedCount() const;
};

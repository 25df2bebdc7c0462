/*
 * Turns numbers and table rows into pictures, and levels into texts and prices. Some functions put
 * the given number straight into an asset name; others take a tid, find its row and use the number
 * there, or show NoPicture without the row. The two kinds of number aren't interchangeable, even
 * though both are plain ints. The level texts compare a level with the highest one that the tables
 * allow.
 */
#include "game/userdata/queries/EquipmentInfoExtension.h"

#include "game/core/assets/ResourceMgr.h"
#include "game/tables/AdTables.h"
#include "game/tables/BoxTables.h"
#include "game/tables/CollectionTables.h"
#include "game/tables/GearTables.h"
#include "game/tables/HeroTables.h"
#include "game/tables/IconTables.h"
#include "game/tables/ResourceTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/queries/Pictures.h"
#include "game/userdata/queries/UserInfoExtension.h"

namespace EquipmentInfoExtension {

SpritePtr GetTierSprite(int tier) {
    return LoadIcon("tier/icon_plate_tier_", tier);
}

SpritePtr GetGradeSprite(int grade) {
    return LoadIcon("grade/icon_grade_", grade);
}

SpritePtr GetEquipmentIconSprite(int tid) {
    return LoadIcon("equipment/icon_equipment_", tid);
}

SpritePtr GetZirevIconSprite(int icon) {
    return LoadIcon("zirev/icon_zirev_", icon);
}

SpritePtr GetRuzazIconSprite(int icon) {
    return LoadIcon("ruzaz/icon_ruzaz_", icon);
}

SpritePtr GetRuzazEquipmentIconSprite(int icon) {
    return LoadIcon("ruzazEquipment/icon_ruzaz_equipment_", icon);
}

SpritePtr GetRuzazRelicIconSprite(int icon) {
    return LoadIcon("ruzazRelic/icon_ruzaz_relic_", icon);
}

SpritePtr GetStickerIconSprite(int icon) {
    return LoadIcon("sticker/icon_sticker_", icon);
}

// Expects the ICON of a piece's row. For a tid, call GetPuzzlePieceIconSpriteTid, which looks it
// up. These pictures lie outside the shared icon folder, hence the whole path.
SpritePtr GetPuzzlePieceIconSprite(int icon) {
    return LoadPicture("01_Contents/UI/Puzzle/RES/Bundle/Textures/icon_puzzle_", icon);
}

SpritePtr GetStatIconSprite(int tid) {
    return LoadIcon("stat/icon_stat_", tid);
}

SpritePtr GetHotTimeIconSprite(int tid) {
    return LoadIcon("stat/icon_hot_", tid);
}

SpritePtr GetFavoriteSprite(bool isOn) {
    return ResourceMgr::I().Load<Sprite>(
        fmt::format("01_Contents/UI/Inventory/RES/Bundle/Textures/favorite_tag_{}", isOn ? "on" : "off"));
}

SpritePtr GetEquipmentGradeSprite(int tid) {
    auto row = TableMgr::Get<tc_equipment>(tid);
    // The row's grade picks the picture, so all equipment of one grade shares it.
    return row ? GetGradeSprite(row->GRADE) : NoPicture();
}

SpritePtr GetPuzzlePieceIconSpriteTid(int tid) {
    auto row = TableMgr::Get<tc_puzzle_piece>(tid);
    return row ? GetPuzzlePieceIconSprite(row->ICON) : NoPicture();
}

SpritePtr GetRandomboxIconSprite(int tid) {
    auto row = TableMgr::Get<tc_randombox_description>(tid);
    return row ? LoadIcon("randombox/icon_randombox_", row->ICON_LINK) : NoPicture();
}

// Buffs use the same set of pictures as GetDescIconSprite; only the table that gives the number
// differs.
SpritePtr GetBuffIconSprite(int tid) {
    auto row = TableMgr::Get<tc_ad_buff>(tid);
    return row ? LoadIcon("desc/icon_desc_", row->ICON) : NoPicture();
}

SpritePtr GetDescIconSprite(int tid) {
    auto row = TableMgr::Get<tc_reward_desc>(tid);
    return row ? LoadIcon("desc/icon_desc_", row->ICON) : NoPicture();
}

SpritePtr GetPlayerIconIconFrameSprite(int tid) {
    auto row = TableMgr::Get<tc_player_icon>(tid);
    if (!row) return NoPicture();
    // TYPE 0 is a picture and any other value a frame. Both functions get the tid, not a number
    // from the row.
    return row->TYPE == 0 ? UserInfoExtension::GetPlayerIconSprite(tid)
                          : UserInfoExtension::GetPlayerIconFrameSprite(tid);
}

// With a maximum of 10, level 9 gives "Lv.9", and 10 or more gives "Lv.Max".
std::string GetEnchantText(int enchant, int max) {
    return enchant >= max ? "Lv.Max" : fmt::format("Lv.{}", enchant);
}

// A hero's highest level depends on his break limit, so the same level can be "Lv.Max" before a
// break limit and a number after it. Without a row the maximum is out of reach, and the number is
// shown.
std::string GetEnchantText(const PlayerInfo& hero) {
    auto row = TableMgr::Get<tc_player>(hero.tid);
    return GetEnchantText(hero.lv, row ? row->Price(hero.breaklimit).Top() : INT32_MAX);
}

// The maximum belongs to the butler's tier, so the lookup goes from the butler to his tier and
// from there to the enchant table. If either row is missing, the plain number is shown.
std::string GetEnchantText(const RuzazInfo& butler) {
    auto row = TableMgr::Get<tc_ruzaz_enchant>(GetTier(butler));
    return GetEnchantText(butler.enchant, row ? row->MAX_ENCHANT : INT32_MAX);
}

int64_t GetEnchantCost(int tid, int enchant) {
    auto item = TableMgr::Get<tc_equipment>(tid);
    // The enchant row is needed only as proof that gear of this slot, tier and grade can be
    // raised. The price itself comes from the item's row.
    if (!item || !TableMgr::Get<tc_equipment_enchant>(item->SLOT_TYPE, item->TIER, item->GRADE)) return 0;
    // Asks for a single step, from `enchant` to the level after it.
    return item->Price().Cost(enchant, 1).ToInt64();
}

int64_t GetEnchantCost(const EquipmentInfo& equipment) {
    return GetEnchantCost(equipment.tid, equipment.enchant);
}

}  // namespace EquipmentInfoExtension

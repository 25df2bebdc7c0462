// How owned things are shown: their pictures, names, tiers and levels. What is the same for every kind of thing stands
// in Reward.h: `Reward::Of(*butler).Icon()`.
#pragma once

#include "game/userdata/queries/Reward.h"

namespace EquipmentInfoExtension {

// ---- Pictures by their number ----

SpritePtr GetTierSprite(int tier);
SpritePtr GetGradeSprite(int grade);
SpritePtr GetEquipmentIconSprite(int tid);
SpritePtr GetZirevIconSprite(int icon);
SpritePtr GetRuzazIconSprite(int icon);
SpritePtr GetRuzazEquipmentIconSprite(int icon);
SpritePtr GetRuzazRelicIconSprite(int icon);
SpritePtr GetStickerIconSprite(int icon);
SpritePtr GetPuzzlePieceIconSprite(int icon);
SpritePtr GetStatIconSprite(int tid);
SpritePtr GetHotTimeIconSprite(int tid);
SpritePtr GetFavoriteSprite(bool isOn);

// ---- Pictures that a row names; without the row, the picture that says so ----

SpritePtr GetEquipmentGradeSprite(int tid);
SpritePtr GetPuzzlePieceIconSpriteTid(int tid);
SpritePtr GetRandomboxIconSprite(int tid);
SpritePtr GetBuffIconSprite(int tid);
SpritePtr GetDescIconSprite(int tid);
// A profile's picture or its frame, whichever the row is.
SpritePtr GetPlayerIconIconFrameSprite(int tid);

// ---- Of a record, or of its row ----

SpritePtr GetIconSprite(const auto& thing) {
    return Reward::Of(thing).Icon();
}
// "[Rare] Sword", the tier in its colour.
std::string GetNameWithTier(const auto& thing) {
    return Reward::Of(thing).NameWithTier();
}
// 0 for a thing that no table knows.
int GetTier(const auto& thing) {
    return Reward::Of(thing).Row().tier;
}
int GetGrade(const auto& thing) {
    return Reward::Of(thing).Row().grade;
}

// ---- Levels ----

// "Lv.9", or "Lv.Max".
std::string GetEnchantText(int enchant, int max);
std::string GetEnchantText(const PlayerInfo& hero);
std::string GetEnchantText(const RuzazInfo& butler);

// What it costs to raise a weapon or a cherished item from this level; 0 if it can't be raised at all.
int64_t GetEnchantCost(int tid, int enchant);
int64_t GetEnchantCost(const EquipmentInfo& equipment);

}  // namespace EquipmentInfoExtension

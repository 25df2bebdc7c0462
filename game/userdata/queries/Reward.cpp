/*
 * Answers what a reward is called, looks like and how many are owned by finding its kind in one
 * table of titles and functions, then calling the function with the reward's id. Texts come
 * untranslated from the rows and are translated in the methods that return them. Nothing is
 * cached, so each call looks up the kind again, and the counts reflect the records held at that
 * moment. Gained goes the other way and flattens the lists of a reply into rewards.
 */
#include "game/userdata/queries/Reward.h"

#include "game/core/assets/ResourceMgr.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/tables/AdTables.h"
#include "game/tables/BoxTables.h"
#include "game/tables/CollectionTables.h"
#include "game/tables/ConstTables.h"
#include "game/tables/GearTables.h"
#include "game/tables/HeroTables.h"
#include "game/tables/IconTables.h"
#include "game/tables/ResourceTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/EquipmentInfoExtension.h"
#include "game/userdata/queries/Pictures.h"
#include "game/userdata/queries/PlayerInfoExtension.h"
#include "game/userdata/queries/ResourceInfoExtension.h"
#include "game/userdata/queries/RewardInfoExtension.h"

namespace {

using namespace EquipmentInfoExtension;
using enum eRewardMainType;

// Copies what the row type offers. The checks run at compile time, so a row type without TIER,
// GRADE or DESC still compiles and leaves that fact at 0 or empty; NAME is required. Key converts
// the id for tables that are keyed by an enum, such as the resources.
template <class Row, class Key = int>
Reward::Facts From(int id) {
    auto row = TableMgr::Get<Row>(Key(id));
    if (!row) return {};
    Reward::Facts facts{.exists = true, .name = row->NAME};
    if constexpr (requires { row->TIER; }) facts.tier = row->TIER;
    if constexpr (requires { row->GRADE; }) facts.grade = row->GRADE;
    if constexpr (requires { row->DESC; }) facts.desc = row->DESC;
    return facts;
}

// Gives 0 both without a signed-in player and without a record. The record type must have a count,
// so a kind whose record lacks one can't use this.
template <class Record>
BigInteger Count(int tid) {
    auto user = UserDataManager::I().userInfo;
    auto held = user ? FindHeld<Record>(*user, tid) : nullptr;
    return held ? held->count : 0;
}

SpritePtr ResourceIcon(int id) {
    return ResourceInfoExtension::GetResourceSprite(eSubTypeResource(id));
}

BigInteger ResourceAmount(int id) {
    return ResourceInfoExtension::GetAmount(eSubTypeResource(id));
}

// Clan points have no row of their own and the id is ignored. Name and description are the
// constant strings at index 0 and 1, and the name alone decides whether the facts exist.
Reward::Facts ClanPointFacts(int) {
    auto name = TableMgr::Get<tc_const_string>("clan_point", 0), desc = TableMgr::Get<tc_const_string>("clan_point", 1);
    return {.exists = bool(name), .name = name ? name->VALUE : "", .desc = desc ? desc->VALUE : ""};
}

SpritePtr ClanPointIcon(int) {
    return ResourceMgr::I().Load<Sprite>("01_Contents/Global/Icons/RES/Bundle/Textures/reward_clan_point");
}

// One line of the table below. The defaults for facts and icon are callable, so a Kind with
// nothing filled in gives empty facts and the placeholder picture. The count stays null by
// default, and OwnedCount tests for that before calling it.
struct Kind {
    eRewardMainType kind{};
    const char* title = "";
    Reward::Facts (*facts)(int id) = [](int) { return Reward::Facts(); };
    SpritePtr (*icon)(int id) = [](int) { return NoPicture(); };
    BigInteger (*count)(int id) = nullptr;
};

// The entries are filled by position: kind, title, facts, icon, count. Leaving out the last one
// marks a kind as not counted, as for artifacts, boxes and buffs. A new kind of reward needs a
// line here to get its texts and picture.
const Kind kinds[] = {
    {resource, "재화 정보", From<tc_resource_icon, eSubTypeResource>, ResourceIcon, ResourceAmount},
    {equipment, "장비 정보", From<tc_equipment>, GetEquipmentIconSprite, Count<EquipmentInfo>},
    {zirev, "구루트 장식 정보", From<tc_zirev>, GetZirevIconSprite, Count<ZirevInfo>},
    {ruzaz, "집사 정보", From<tc_ruzaz>, GetRuzazIconSprite, Count<RuzazInfo>},
    {artifact, "원석 정보", From<tc_artifact>, GetRuzazRelicIconSprite},
    {player_icon, "아이콘 정보", From<tc_player_icon>, GetPlayerIconIconFrameSprite, Count<PlayerIconInfo>},
    {player, "캐릭터 정보", From<tc_player>, PlayerInfoExtension::GetPlayerIconSprite, Count<PlayerInfo>},
    {ruzaz_equipment, "장신구 정보", From<tc_ruzaz_equipment>, GetRuzazEquipmentIconSprite, Count<RuzazEquipmentInfo>},
    {clan_point, "재화 정보", ClanPointFacts, ClanPointIcon},
    {sticker, "스티커 정보", From<tc_sticker>, GetStickerIconSprite, Count<StickerInfo>},
    {puzzle_piece, "달고나 조각 정보", From<tc_puzzle_piece>, GetPuzzlePieceIconSpriteTid, Count<PuzzlePieceInfo>},
    {random_box, "랜덤박스 정보", From<tc_randombox_description>, GetRandomboxIconSprite},
    {buff, "버프 정보", From<tc_ad_buff>, GetBuffIconSprite},
    {desc, "아이템 정보", From<tc_reward_desc>, GetDescIconSprite},
};

Kind KindOf(const Reward& reward) {
    return Find(kinds, [&](auto& known) { return known.kind == reward.kind; });
}

}  // namespace

std::vector<Reward> Reward::Gained(const RewardResult& result) {
    std::vector<Reward> rewards;
    // Appends the lists one after another in the order of the arguments. The lists hold different
    // record types, so the inner lambda is generic and the matching overload of Of is chosen for
    // each.
    auto add = [&](const auto&... lists) {
        (std::ranges::transform(lists, std::back_inserter(rewards), [](auto& record) { return Of(*record); }), ...);
    };
    auto& gained = result.addStackReward;
    // The order here is the order of the returned rewards.
    add(gained.resourceInfos, gained.playerInfos, gained.equipmentInfos, gained.ruzazEquipmentInfos, gained.zirevInfos,
        gained.ruzazInfos, gained.playerIconInfos, gained.stickerInfos, gained.puzzlePieceInfos, gained.clanPointInfos,
        result.artifactInfos, result.adBuffInfos);
    // Mailed rewards are marked as they are added, since the record itself becomes an ordinary
    // reward and the flag is the only thing that tells them apart.
    for (auto& mailed : result.sendMailRewardInfos) rewards.emplace_back(Of(*mailed)).isSendMail = true;
    return rewards;
}

Reward::Facts Reward::Row() const {
    return KindOf(*this).facts(id);
}

std::string Reward::Title() const {
    return LocalizeHelper::GetText(KindOf(*this).title);
}

std::string Reward::Name() const {
    return LocalizeHelper::GetText(Row().name);
}

std::string Reward::NameWithTier() const {
    // Takes the tier from the row and not from Tier(), so a puzzle piece of tier 4 is named with
    // tier 4 although its plate is that of tier 1.
    return RewardInfoExtension::GetTierName(Row().tier, true) + " " + Name();
}

std::string Reward::Desc() const {
    return LocalizeHelper::GetText(Row().desc);
}

// A missing row or a row type without a tier gives 0, which is raised to 1 so that TierIcon has a
// plate to ask for.
int Reward::Tier() const {
    // Puzzle pieces have the plain background, whatever their tier.
    return kind == puzzle_piece ? 1 : std::max(Row().tier, 1);
}

SpritePtr Reward::Icon() const {
    return KindOf(*this).icon(id);
}

SpritePtr Reward::TierIcon() const {
    return GetTierSprite(Tier());
}

SpritePtr Reward::GradeIcon() const {
    return kind == equipment ? GetEquipmentGradeSprite(id) : nullptr;
}

std::optional<BigInteger> Reward::OwnedCount() const {
    // No value means that the kind isn't counted, while a counted kind of which the player has
    // none gives 0. Callers can tell the two apart.
    auto count = KindOf(*this).count;
    return count ? std::optional(count(id)) : std::nullopt;
}

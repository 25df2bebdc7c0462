/*
 * Sends marketing events about logins, purchases, finished content and watched advertisements. The
 * tables below translate content modes and summons into the numbers and names of the events, and
 * types that aren't listed send nothing. Events about advertisements pass through
 * SendAppsFlyerAdsEvent, which leaves out players whose billing record skips them. The others go
 * straight to SendAppsFlyerEvent.
 */
#include "engine/Engine.h"
#include "engine/device/Services.h"
#include "game/core/app/AppLinks.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/AppVersion.h"
#include "game/util/Extensions.h"

namespace {

// The number of a content mode in marketing events. Modes that aren't listed send none.
struct CountedContent {
    // Becomes part of the event names, so changing a number splits that mode's statistics.
    int number;
    bool hasSweepAds;  // whether advertisements pay for a sweep or an entry
};
// A new mode needs an unused number, or its events would mix with those of another.
const std::map<eContentType, CountedContent> countedContents = {
    {eContentType::RazizBankStage, {1, true}},        {eContentType::JJMedicineStage, {2, true}},
    {eContentType::ZazodaExpressStage, {3, true}},    {eContentType::GameCenterStage, {4, false}},
    {eContentType::ZirevBigBossStage, {5, true}},     {eContentType::SeasonRankBigBossStage, {6, true}},
    {eContentType::ClanDungeonStage, {7, false}},     {eContentType::SpacePoliceStage, {8, true}},
    {eContentType::ClanRaidBigBossStage, {9, false}}, {eContentType::PuzzleStage, {10, true}},
    {eContentType::LimitDungeonZoffle, {11, true}},   {eContentType::LimitDungeonDorvik, {12, true}},
    {eContentType::LimitDungeonPelmora, {13, true}},  {eContentType::LimitDungeonQuillo, {14, true}},
};

// Summons that can be paid for with an advertisement, and their names in marketing events.
struct CountedSummon {
    // Selects the player's record of views, whose count is sent with the event.
    eAdRewardType reward;
    const char *event, *parameter;
};
// Event and parameter are listed separately because the names don't always correspond, as the last
// entry shows.
const std::map<eSummonType, CountedSummon> countedSummons = {
    {eSummonType::player, {eAdRewardType::summon_player, "af_showad_draw_1", "showad_draw_1"}},
    {eSummonType::weapon, {eAdRewardType::summon_weapon, "af_showad_draw_2", "showad_draw_2"}},
    {eSummonType::cherish, {eAdRewardType::summon_cherish, "af_showad_draw_3", "showad_draw_3"}},
    {eSummonType::zirev, {eAdRewardType::summon_zirev, "af_showad_draw_4", "showad_draw_4"}},
    {eSummonType::ruzaz, {eAdRewardType::summon_ruzaz, "af_showad_draw_5", "showad_draw_5"}},
    {eSummonType::ruzaz_equipment, {eAdRewardType::summon_ruzaz_equipment, "af_showad_draw_6", "showad_draw_6"}},
    // The marketing reports expect the parameter of the first summon here.
    {eSummonType::limit_player, {eAdRewardType::limit_summon_player, "af_showad_draw_7", "showad_draw_1"}},
};

// The record of this type, or null.
template <class Records>
auto* FindType(const Records& records, auto type) {
    // Compares the type inside the object that each entry points to, so no entry may be null.
    auto found = std::ranges::find(records, type, [](auto& record) { return record->type; });
    return found == records.end() ? nullptr : found->get();
}

AttributionService& Service() {
    return *Engine::I().services->attribution;
}

}  // namespace

void AppManager::SendAppsFlyerEvent(const std::string& event_name, std::initializer_list<EventParameter> parameters) {
    Service().SendEvent(event_name, {parameters.begin(), parameters.end()});
}

void AppManager::SendAppsFlyerAdsEvent(const std::string& event_name,
                                       std::initializer_list<EventParameter> parameters) {
    auto user = AppLinks::SignedInUser();
    // Without a signed-in player the event is still sent, as nothing says that advertisements are
    // skipped.
    if (user && user->billingInfo.skip_adv) return;
    SendAppsFlyerEvent(event_name, parameters);
}

// The game's number in this build's store; empty if the build belongs to no store.
static std::string StoreNumber() {
    auto store = AppVersion::Vender();
    // Only these three stores have a number in the events. For any other, the empty text makes the
    // login and market events do nothing.
    bool sells = store == VenderType::Google || store == VenderType::Apple || store == VenderType::OneStore;
    return sells ? std::to_string(ToInt(store)) : "";
}

void AppManager::SendAppsFlyerLoginEvent() {
    if (auto store = StoreNumber(); !store.empty()) SendAppsFlyerEvent("af_login", {{"login", store}});
}

void AppManager::SendAppsFlyerMarketEvent() {
    if (auto store = StoreNumber(); !store.empty()) SendAppsFlyerEvent("af_market", {{"market", store}});
}

void AppManager::SendAppsFlyerContentEvent(const ContentInfo& info) {
    // The level is compared with the one in the player's record, so this must be called before
    // that record takes over the new result.
    auto counted = countedContents.find(info.type);
    if (counted == countedContents.end()) return;
    auto user = AppLinks::SignedInUser();
    auto* old = user ? FindType(user->contentInfos, info.type) : nullptr;
    // Only a new best level counts. After level 4, a repeated 4 sends nothing and a 5 does;
    // without a record, level 1 is already new.
    if (info.level <= (old ? old->level : 0)) return;
    // For mode 1 and level 5 the event is "af_complete_contents_1_5", and its parameter
    // "complete_contents_1_5" has the value 5.
    std::string name = fmt::format("complete_contents_{}_{}", counted->second.number, info.level);
    SendAppsFlyerEvent("af_" + name, {{name, std::to_string(info.level)}});
}

void AppManager::SendAppsFlyerSweepContentEvent(eContentType type, const AdInfo& adInfo) {
    auto counted = countedContents.find(type);
    // Modes without such advertisements are left out here, though they still send their completed
    // levels.
    if (counted == countedContents.end() || !counted->second.hasSweepAds) return;
    std::string name = fmt::format("showad_contents_{}", counted->second.number);
    // The count is taken as the caller passes it. For mode 3 and a count of 2,
    // "af_showad_contents_3" carries "showad_contents_3" with the value 2.
    SendAppsFlyerAdsEvent("af_" + name, {{name, std::to_string(adInfo.count)}});
}

void AppManager::SendAppsFlyerSummonAdsEvent(eSummonType type) {
    auto counted = countedSummons.find(type);
    auto user = AppLinks::SignedInUser();
    // The count comes from the player's own record, so there is nothing to send before the login.
    if (counted == countedSummons.end() || !user) return;
    auto& [reward, event, parameter] = counted->second;
    // A player without a record for this reward sends no event, not a zero.
    if (auto* views = FindType(user->adInfos, reward))
        SendAppsFlyerAdsEvent(event, {{parameter, std::to_string(views->count)}});
}

void AppManager::SetCustomerUserId(const std::string& nick) {
    Service().SetCustomerUserId(nick);
}

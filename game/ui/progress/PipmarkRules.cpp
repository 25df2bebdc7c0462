/*
 * Works out which badges are lit. AskAll takes one snapshot of the player, the server time and the
 * notices, puts it to the registered rules, and then goes through a table of badges that light up
 * when one of their parts is lit. Both passes append to the same list, so a sum sees the results
 * of the rules and of the sums before it.
 */
#include "game/ui/progress/PipmarkRules.h"

#include "game/core/app/TimeManager.h"
#include "game/tables/ConstTables.h"
#include "game/tables/QuestTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/progress/badges/Badges.h"
#include "game/userdata/QuestDays.h"

namespace badges {

// The list is created by the first call, so it can be used even while static objects of other
// files are being initialised.
std::vector<Rule>& Rules::All() {
    static std::vector<Rule> all;
    return all;
}

Facts::Facts(const Records<InGameNoticeInfo>& notices)
    : now(TimeManager::I().GetServerTime()), unixNow(TimeManager::I().GetUnixServerTime()), notices(notices) {
    // A quest without a row for its step is skipped. A category with several complete quests is
    // entered several times, which does no harm, as QuestDone only asks whether it is present.
    for (auto& quest : user.userQuestInfo.questInfos) {
        auto row = tc_quest::Of(*quest);
        if (row && row->IsComplete(quest->currentValue)) completeQuests.push_back(row->QUEST_CATEGORY);
    }
}

// An empty result means that the table has no such row, which a caller can tell from a stored
// value of 0.
std::optional<int> Constant(std::string_view key) {
    auto row = TableMgr::Get<tc_const>(key, 0);
    return row ? std::optional(row->VALUE) : std::nullopt;
}

// The category is captured by value because the question outlives this call. A complete quest of a
// day that hasn't opened yet doesn't count.
Question QuestDone(eQuestCategory category) {
    return [=](const Facts& f) { return Has(f.completeQuests, category) && IsQuestDayOpen(f.user, category, f.now); };
}

}  // namespace badges

namespace {

using namespace badges;

struct Sum {
    ePipmarkType badge;
    std::vector<ePipmarkType> parts;
    // Checked besides the parts: while this content is locked the sum stays dark, even if some of
    // its parts are lit.
    Unlock content = Unlock::none;
};

// Badges that combine others. Each must come after those that it combines.
const Sum sums[] = {
    {player_ruzaz, {ruzaz_combine, ruzaz_breaklimit}},
    {player, {player_zoffle, player_dorvik, player_pelmora, player_quillo, player_ruzaz}, Unlock::character},
    {growth,
     {growth_playerlevelup, growth_userlevelup, growth_title, growth_fitness, growth_promotion, growth_space_police,
      growth_limit}},
    {inventory_weapon,
     {inventory_weapon_zoffle, inventory_weapon_dorvik, inventory_weapon_pelmora, inventory_weapon_quillo}},
    {inventory_cherish,
     {inventory_cherish_zoffle, inventory_cherish_dorvik, inventory_cherish_pelmora, inventory_cherish_quillo}},
    {inventory,
     {inventory_weapon, inventory_cherish, inventory_zirev, inventory_artifact, inventory_ruzaz_equipment, puzzle},
     Unlock::equipment},
    {userinfo, {userinfo_player_icon, userinfo_player_icon_frame}},
    {lobby_quest, {lobby_quest_daily, lobby_quest_repeat, lobby_quest_challenge}},
    {new_user_quest_all,
     {new_user_quest_1, new_user_quest_2, new_user_quest_3, new_user_quest_4, new_user_quest_5, new_user_quest_6,
      new_user_quest_7}},
    {return_user_quest,
     {return_user_quest_1, return_user_quest_2, return_user_quest_3, return_user_quest_4, return_user_quest_5,
      return_user_quest_6, return_user_quest_7, return_user_quest_8, return_user_quest_9, return_user_quest_10}},
    {summon, {summon_player, summon_weapon, summon_cherish, summon_zirev, summon_ruzaz, summon_ruzaz_equipment}},
    {content,
     {content_bank, content_jj, content_express, content_demolition, content_zirev, content_space_police,
      content_puzzle, content_limit},
     Unlock::contents},
    {season_rank, {season_rank_ticket, season_rank_reward}, Unlock::season_rank},
    {clan, {clan_quest, clan_dungeon, clan_raid}},
    {fixedtimeevent,
     {fixed_time_event_marble, fixed_time_event_summon, fixed_time_event_zedada, fixed_time_event_treasure},
     Unlock::fixedtime_event},
    {ingame_notice_all, {ingame_notice, ingame_event}},
    {ui_menu,
     {mail, attendance, daily_stage_reward, ingame_notice_all, expedition, lobby_quest, clan_quest, clan_dungeon,
      roulette, sticker, fixedtimeevent}},
};

}  // namespace

std::vector<ePipmarkType> PipmarkRules::AskAll(const Records<InGameNoticeInfo>& notices) {
    if (!UserDataManager::I().userInfo) return {};
    Facts facts(notices);
    std::vector<ePipmarkType> lit;
    auto isLit = [&](ePipmarkType badge) { return Has(lit, badge); };
    // Serves rules and sums alike. A badge that is already lit is passed over, so it is listed
    // once even if several rules light it, and a locked rule isn't asked at all.
    auto counts = [&](auto& line) { return !isLit(line.badge) && tc_unlock::IsOpen(line.content, facts.user); };
    for (auto& rule : Rules::All()) {
        if (counts(rule) && rule.waits(facts)) lit.push_back(rule.badge);
    }
    // With ruzaz_combine lit, player_ruzaz is added first; player then finds it among its parts
    // and is added too, if its content is open.
    for (auto& sum : sums) {
        if (counts(sum) && Exists(sum.parts, isLit)) lit.push_back(sum.badge);
    }
    return lit;
}

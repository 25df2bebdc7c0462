#include "server/social/Neighbours.h"

#include <numeric>

#include "game/battle/stats/AttributeController.h"
#include "game/tables/ArenaTables.h"
#include "game/tables/ConstTables.h"
#include "game/tables/GearTables.h"
#include "game/tables/HeroTables.h"
#include "game/tables/ModeTables.h"
#include "game/tables/RankTables.h"
#include "game/tables/ShopTables.h"
#include "game/tables/StageTables.h"
#include "game/tables/StatTables.h"
#include "server/Quests.h"
#include "server/social/Clans.h"
#include "server/social/Standings.h"

using enum eSubTypeResource;

namespace {

struct Neighbour {
    const char* nick;
    int stage;  // everything else is derived from it
    int clan;   // counted from 1, 0 for none; the first player is the master, the second the vice master
};

constexpr Neighbour neighbours[neighbourCount] = {
    {"달빛기사", 290, 1}, {"Aurora", 271, 2},   {"青云剑客", 255, 1}, {"밤하늘", 238, 3},  {"IronOwl", 220, 1},
    {"小笼包", 204, 2},   {"감자대장", 189, 1}, {"Marlowe", 175, 2},  {"风之子", 160, 3},  {"졸린곰", 148, 1},
    {"Pepper", 136, 4},   {"夜猫子", 125, 2},   {"구름빵", 114, 0},   {"Juniper", 104, 3}, {"桃花岛", 95, 2},
    {"라면왕", 86, 4},    {"Basil", 78, 2},     {"大白兔", 70, 0},    {"민트초코", 63, 3}, {"Wren", 56, 4},
    {"阿星", 50, 2},      {"꼬마용사", 44, 0},  {"Noodle", 38, 4},    {"糖葫芦", 32, 3},   {"새싹이", 27, 0},
    {"Tofu", 22, 4},      {"小鱼干", 17, 0},    {"도토리", 12, 0},    {"Pip", 8, 0},       {"豆豆", 4, 0}};

const ClanInfo clans[] = {{0, 1, 104, "별빛원정대", "레이드는 매주 세 번 꼭 참여해 주세요!", eClanState::accept},
                          {0, 4, 102, "Wildfire", "Everybody is welcome. Raid when you can.", eClanState::open},
                          {0, 7, 103, "龙之谷", "老朋友的公会，暂不招人。", eClanState::close},
                          {0, 10, 101, "TeaHouse", "A quiet place for beginners.", eClanState::open}};

// Kept once the computer-made accounts have been created.
struct Neighbourhood {
    static constexpr bool canBeginAnew = true;
    int64_t grown_date = 0;
    int week = 0;  // the last week for which they have results
    RECORD(Neighbourhood, grown_date, week)
};

// Players near the last stages have the highest tier.
int TierAt(int stage, int tiers) {
    return std::min(tiers, 1 + stage * tiers / 300);
}

// ---- The team. `effort` is a stage number, and determines how much is collected and levelled ----

// Gives the player every item of a kind up to a tier, each changed by `raise`. Returns the tid of the best one, or 0.
template <class Table, class Record>
int Collect(UserInfo& user, int tier, auto isOfKind, auto raise) {
    int best = 0;
    for (auto& row : TableMgr::GetAllList<Table>()) {
        if (row->TIER > tier || !isOfKind(*row)) continue;
        raise(*HeldOrNew<Record>(user, row->TID), *row);
        best = std::max(best, row->TID);
    }
    return best;
}

int GrowGear(UserInfo& user, ePlayerType hero, eEquipSlotType slot, int effort) {
    return Collect<tc_equipment, EquipmentInfo>(
        user, TierAt(effort, 7), [&](auto& row) { return row.PLAYER_TYPE == hero && row.SLOT_TYPE == slot; },
        [&](auto& gear, auto& row) { gear.enchant = row.Price().Left(0, effort / 3); });
}

// Levels the hero's cards and gear. Returns the tid of the best card.
int GrowHero(UserInfo& user, ePlayerType hero, int effort) {
    FindHeld<PlayerEnchantInfo>(user, hero)->lv = tc_stat_enchant::Price(hero).Left(0, 2 * effort);
    auto worn = FindHeld<PlayerEquipmentInfo>(user, hero);
    worn->weapon = GrowGear(user, hero, eEquipSlotType::weapon, effort);
    worn->cherish = GrowGear(user, hero, eEquipSlotType::cherish, effort);
    return Collect<tc_player, PlayerInfo>(
        user, TierAt(effort, 6), [&](auto& row) { return row.TYPE == hero; },
        [&](auto& card, auto& row) {
            card.type = hero;
            card.breaklimit = TierAt(effort, 6) - 1;
            card.lv = row.Price(card.breaklimit).Left(0, effort / 3);
        });
}

// Fitness, the heroes' limit stats and the space police.
void GrowAccount(UserInfo& user, int effort) {
    user.userBreakLimitInfo.user_break_limit = TierAt(effort, 8) - 1;
    for (auto& hero : user.userBreakLimitInfo.player_infos) {
        hero->lv = effort / 40;
        for (int line = 0; line < 4; ++line) HeldOrNew<LimitStatInfo>(user, hero->type, line)->level = effort / 20;
    }
    for (int step = 1; step < TierAt(effort, 7); ++step) {
        auto& levels = Row<tc_space_police_stat>(step).STAT_MAX_LEVEL;
        HeldOrNew<SpacePoliceStepInfo>(user, step)->level = std::accumulate(levels.begin(), levels.end(), 0);
        for (int i = 0; i < std::ssize(levels); ++i)
            HeldOrNew<SpacePoliceStatInfo>(user, step, i)->level = levels[size_t(i)];
    }
}

void GrowTeam(UserInfo& user, int effort) {
    GrowAccount(user, effort);
    auto any = [](auto&) { return true; };
    int butler = Collect<tc_ruzaz, RuzazInfo>(user, TierAt(effort, 6), any, [&](auto& ruzaz, auto& row) {
        ruzaz.breaklimit = TierAt(effort, 6) - 1;
        ruzaz.enchant = row.Price().Left(0, effort / 3);
    });
    user.playerEquipInfo = {GrowHero(user, ePlayerType::zoffle, effort), GrowHero(user, ePlayerType::dorvik, effort),
                            GrowHero(user, ePlayerType::pelmora, effort), GrowHero(user, ePlayerType::quillo, effort),
                            butler};
    for (auto& preset : user.userPlayerEquipInfo.presets) preset->equipInfo = user.playerEquipInfo;

    Collect<tc_zirev, ZirevInfo>(user, TierAt(effort, 7) - 1, any, [&](auto& ornament, auto& row) {
        ornament.enchant = std::min(effort / 6, row.MAX_LEVEL);
    });
    int accessory = Collect<tc_ruzaz_equipment, RuzazEquipmentInfo>(
        user, TierAt(effort, 8) - 1, any, [&](auto& held, auto&) { held.enchant = TierAt(effort, 11) - 1; });
    if (accessory == 0) return;
    Hold(user, std::make_shared<EquipRuzazEquipmentInfo>(0, accessory));
    user.userRuzazEquipmentInfo.presets.front()->equipInfos = {std::make_shared<EquipRuzazEquipmentInfo>(0, accessory)};
}

// With automatic skills. The two factors come from real fights, in which teams stop at about 0.35 and 25.
bool Wins(const AttributeController& stats, const tc_stage& stage) {
    double damage = 0, life = 0;
    for (auto type : AttributeController::heroes) {
        auto hero = stats.StatOf(type, true);
        if (hero.pierce < stage.NEED_PIERCE || hero.defence < stage.NEED_DEFENCE) return false;
        damage += hero.AverageDamage();
        life += hero.maxHp.ToDouble();
    }
    return damage >= stage.MOB_HP.ToDouble() * 0.4 && life >= stage.MOB_ATK.ToDouble() * 30;
}

// Makes the team just strong enough for the stage, whatever the tables say, or as strong as `greatestEffort` allows.
void GrowTeamFor(Caller& caller, const tc_stage& stage) {
    constexpr int greatestEffort = 360;
    for (int effort = stage.TID / 2; effort <= greatestEffort; effort += 5) {
        GrowTeam(caller.user, effort);
        if (Wins(AttributeController(caller.user, caller.realm.Now()), stage)) break;
    }
}

// ---- The account ----

// The main quest is at the first step that asks for a stage that isn't cleared yet.
int MainStepAt(int stage) {
    int step = 1;
    while (auto row = TableMgr::Get<tc_quest>(Const::MAIN_QUEST_GROUP_ID, step)) {
        if (row->ACTION_TYPE == eQuestActionType::특정스테이지클리어하기 && row->TARGET > stage) break;
        ++step;
    }
    return step;
}

// The damage that a team of this stage does to a boss, with some variation.
double DamageAt(Realm& realm, int stage) {
    auto& level = Row<tc_season_rank_bigboss_stage>(1 + stage / 10);
    return std::floor(level.VALUE.ToDouble() * double(60 + stage % 10 * 4 + realm.Roll(4)) / 100);
}

// Grants the points of the account's level, and spends most of them on hit points and attack.
void GrowStats(Caller& caller) {
    caller.Grant(stat_point, caller.user.user_lv - 1);
    for (auto [tid, most] : {std::pair(2, 30), {8, 40}, {1, 16}}) {
        int levels = int(std::min<BigInteger>(caller.Have(stat_point), most).ToInt64());
        HeldOrNew<UserStatInfo>(caller.user, tid)->lv = levels;
        caller.Pay(stat_point, levels);
    }
}

void GrowProgress(Caller& caller, int stage) {
    auto& user = caller.user;
    user.userStageInfo.cur_stage_id = user.userStageInfo.clear_stage_id = Row<tc_stage>(stage).TID;
    user.user_lv = 1 + stage / 3;
    caller.SetResource(user_exp, Row<tc_account_exp>(user.user_lv).ACCUMULATED_EXP);
    GrowStats(caller);
    caller.Grant(diamond, 50 * stage);
    caller.Grant(Row<tc_stage>(stage).Rewards(), 200);
    user.scenario = FindHeld<QuestInfo>(user, Const::MAIN_QUEST_GROUP_ID)->step = MainStepAt(stage);
    user.synopsis = true;
    for (auto& contents : TableMgr::GetAllList<tc_unlock>()) {
        auto type = contents->CONTENTS_TYPE;
        if (tc_unlock::IsOpen(type, user)) HeldOrNew<OpenContentInfo>(user, int(type))->play = true;
    }
    for (auto& promotion : TableMgr::GetAllList<tc_promotion>()) {
        if (promotion->UNLOCK > stage) continue;
        user.user_tier = promotion->TIER;
        if (promotion->TITLE > 0) HeldOrNew<TitleInfo>(user, promotion->TITLE);
    }
}

// Opens the rate-up summon, and adds spare cards of heroes whose limit break is complete.
void GrowCollection(UserInfo& user) {
    auto summons = HeldOrNew<SummonInfo>(user, eSummonType::player);
    summons->level = summons->level_reward = 8;
    for (auto& card : user.playerInfos) {
        auto& row = Row<tc_player>(card->tid);
        if (row.TIER > 1) continue;
        while (row.BreakLimitCopies(card->breaklimit)) ++card->breaklimit;
        card->count = 25;
    }
}

// Leaves something to do on every screen of growth: materials and items that aren't worn. All limited offers but the
// first count as seen, since they would otherwise open one after another.
void LeaveThingsToDo(Caller& caller) {
    for (auto material : {breaklimit_stone, title_stone, equipment_stone, ruzaz_stone, player_stone, pvp_stone,
                          sticker_point, space_police_point, puzzle_piece_stone, limit_stat_zoffle}) {
        caller.Grant(material, 100'000);
    }
    for (auto [kind, tid] : {std::pair{eRewardMainType::artifact, 101},
                             {eRewardMainType::sticker, 1},
                             {eRewardMainType::puzzle_piece, 101}}) {
        caller.Grant(RewardInfo{int(kind), tid, 3});
    }
    // Fixed, because the popups that open at login depend on the date of the last one.
    caller.user.last_login_date = caller.realm.Now() - 3600;
    auto offers = TableMgr::GetAllList<tc_time_package>();
    for (size_t i = 1; i < offers.size(); ++i) HeldOrNew<BillingView>(caller.user, offers[i]->PRODUCT_ID);
}

void GrowProfile(Caller& caller, const Neighbour& neighbour) {
    auto& user = caller.user;
    user.nick = neighbour.nick;
    user.createDate = user.createDate - std::chrono::days(1 + neighbour.stage * neighbour.stage / 400);
    user.last_login_date = caller.realm.Now() - 600 - caller.realm.Roll(2 * 24 * 3600);
    user.viewInfo = {1 + int(caller.realm.Roll(5)), neighbour.stage < 70 ? 0 : 1000 + TierAt(neighbour.stage, 3)};
    for (int tid : {user.viewInfo.viewPlayerIconTid, user.viewInfo.viewPlayerIconFrameTid}) {
        if (tid) HeldOrNew<PlayerIconInfo>(user, tid)->count = 1;
    }
}

// ---- Rankings and clans ----

// Creates results for last week and this week.
void GrowStandings(Caller& caller, int stage) {
    auto& realm = caller.realm;
    auto& arena = caller.user.pvpInfo;
    for (int week : {ThisWeek(realm) - 1, ThisWeek(realm)}) {
        arena.last_score = 7 * stage + realm.Roll(20);
        caller.Own<ArenaResults>().Enter(week).points = double(arena.last_score);
        caller.Own<SeasonResults>().Enter(week) = {week, DamageAt(realm, stage), TierAt(stage, 6) - 1};
    }
    caller.SetResource(pvp_point, arena.last_score);
    arena.win = stage / 15;
    arena.lose = int(realm.Roll(8));
    arena.reward_tier = arena.higher_tier = tc_pvp_tier::Of(double(arena.last_score)).TIER;
    arena.open_step = tc_unlock::IsOpen(eLimitContentsType::pvp, caller.user) ? 2 : 0;
    caller.user.war_cry_lv = std::min<int>(stage / 15, TableMgr::GetAllList<tc_pvp_war_cry>().size());

    JoinRankEvents(caller);
    caller.Grant(newbie_point, 100 * (1 + stage / 12));
    // Takes part in the special ranking even if no round is running.
    caller.Own<SpecialResults>().Enter(0).points = 100 * (1 + stage / 8);
}

// Adds one week of experience and raids to the clan. Returns the experience.
int64_t DoClanWeek(Realm& realm, Clan& clan, int64_t uid, int stage, int week) {
    int64_t points = 3 * stage + realm.Roll(100);
    auto& share = clan.ShareOf(uid, week);
    share.exp += double(points);
    share.raid += 2 * DamageAt(realm, stage);
    return points;
}

void JoinClan(Caller& caller, const Neighbour& neighbour, int64_t& clan_uid) {
    auto& realm = caller.realm;
    if (clan_uid == 0) {
        clan_uid = Clans::Found(caller, clans[neighbour.clan - 1]).Uid();
    } else {
        auto& clan = realm.Kept<Clan>().Get(clan_uid);
        bool isSecond = clan.info.member_uids.size() == 1;
        Clans::Admit(realm, clan, caller.user.uid, isSecond ? eClanMemberGrade::sub_master : eClanMemberGrade::member);
    }
    auto& clan = Clans::Own(caller);
    auto& member = caller.Own<Membership>();
    int week = ThisWeek(realm);
    clan.info.create_date = member.join_date = StartOfWeek(week - 1);
    clan.exp += member.contribute = 60 * neighbour.stage;
    for (int past : {week - 1, week}) DoClanWeek(realm, clan, caller.user.uid, neighbour.stage, past);
    HeldOrNew<ContentInfo>(caller.user, eContentType::ClanDungeonStage)->level = neighbour.stage / 10;
}

// ---- Week after week ----

// Repeats the arena score of the last week, and the usual contribution to the clan.
void RepeatWeek(Realm& realm, int64_t uid, int stage, int week) {
    auto* arena = realm.Owned<ArenaResults>().Find(uid);
    if (auto* last = arena ? arena->StandingIn(week) : nullptr; last && last == &arena->results.back()) {
        double score = last->points;
        arena->Enter(week).points = score;
    }
    auto* member = realm.Owned<Membership>().Find(uid);
    if (auto* clan = member ? realm.Kept<Clan>().Find(member->clan_uid) : nullptr) {
        int64_t points = DoClanWeek(realm, *clan, uid, stage, week);
        clan->exp += points;
        member->contribute += points;
    }
}

// Runs when the first player signs in in a new week. Rankings only show this week and the last, so earlier weeks are
// skipped.
const Hook<NewDay> repeatWeeks{[](Caller& caller, const NewDay&) {
    auto& realm = caller.realm;
    int now = ThisWeek(realm);
    auto* grown = realm.Kept<Neighbourhood>().Look(1);
    if (!grown || grown->week >= now) return;
    for (int week = std::max(grown->week + 1, now - 1); week <= now; ++week) {
        for (int i = 0; i < neighbourCount; ++i) {
            if (auto* account = FindNeighbour(realm, i + 1))
                RepeatWeek(realm, account->user->uid, neighbours[i].stage, week);
        }
    }
    realm.Kept<Neighbourhood>().Get(1).week = now;
}};

}  // namespace

std::string NeighbourId(int number) {
    return fmt::format("Guest_neighbour{}", number);
}

Account* FindNeighbour(Realm& realm, int number) {
    std::string id = NeighbourId(number);
    return realm.IsDamaged(id) ? nullptr : realm.FindAccount(id);
}

void GrowNeighbours(Realm& realm) {
    auto& grown = realm.Kept<Neighbourhood>();
    if (grown.Look(1)) return;
    grown.Get(1) = {realm.Now(), ThisWeek(realm)};
    // After the record was damaged, they are still there.
    for (int number = 1; number <= neighbourCount; ++number) {
        if (realm.IsDamaged(NeighbourId(number)) || FindNeighbour(realm, number)) return;
    }
    std::map<int, int64_t> clanUids;
    int number = 0;
    for (auto& neighbour : neighbours) {
        Caller caller(realm, realm.CreateAccount(NeighbourId(++number)));
        GrowProfile(caller, neighbour);
        GrowProgress(caller, neighbour.stage);
        // The last promotion is left for him to do.
        if (number == 1) --caller.user.user_tier;
        GrowTeamFor(caller, Row<tc_stage>(neighbour.stage));
        if (number == 1) {
            GrowCollection(caller.user);
            LeaveThingsToDo(caller);
        }
        caller.user.total_power = AttributeController(caller.user, realm.Now()).TotalPower();
        GrowStandings(caller, neighbour.stage);
        if (neighbour.clan) JoinClan(caller, neighbour, clanUids[neighbour.clan]);
        caller.Settle();
    }
}

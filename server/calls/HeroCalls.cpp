// The growth of heroes and of the account: cards, training, the party, account level and stats, fitness and limit
// stats.
#include "game/records/calls/HeroCalls.h"

#include "game/records/calls/AccountCalls.h"
#include "game/tables/ConstTables.h"
#include "game/tables/HeroTables.h"
#include "game/tables/IconTables.h"
#include "game/tables/StatTables.h"
#include "server/Calls.h"
#include "server/Growth.h"
#include "server/Quests.h"

using enum eQuestActionType;

// The order matters: EquipPlayer expects the cards of a party in this order, so the third card
// must be pelmora's. UserBreakLimitTranscend walks the same list to check every hero.
constexpr ePlayerType heroes[] = {ePlayerType::zoffle, ePlayerType::dorvik, ePlayerType::pelmora, ePlayerType::quillo};

// ---- Cards and the party ----

static Shared<PlayerInfo> Card(const Caller& caller, int tid) {
    // Fails the call if the user doesn't hold the card, so callers need no null test.
    return Require(FindHeld<PlayerInfo>(caller.user, tid), eResult::not_have_player);
}

static LevelUpPlayerRes LevelUpPlayer(Caller& caller, const LevelUpPlayerReq& request) {
    auto card = Card(caller, request.tid);
    // The price is built from the card's break limit as well as its row, so it must be read anew
    // after a break limit.
    auto price = Row<tc_player>(card->tid).Price(card->breaklimit);
    caller.Count(캐릭터강화하기, BuyLevels(caller, price, card->lv, request.count, eResult::max_level_player),
                 card->tid);
    return {.playerInfo = card};
}

// Returns the card to level 0 and grants what the levels from 0 up to the old one cost. A card at
// level 0 has nothing to give back, and one at the top level of its price is refused.
static ResetLevelPlayerRes ResetLevelPlayer(Caller& caller, const ResetLevelPlayerReq& request) {
    auto card = Card(caller, request.tid);
    auto price = Row<tc_player>(card->tid).Price(card->breaklimit);
    Require(card->lv > 0, eResult::invalid_request);
    Require(card->lv < price.Top(), eResult::max_level_player);
    // The exchange sets the level to 0 and passes the old level on to the cost. Clearing the level
    // in an earlier statement would make the refund that of level 0.
    caller.Grant(price.Resource(), price.Cost(0, std::exchange(card->lv, 0)));
    return {.playerInfo = card};
}

static BreakLimitPlayerRes BreakLimitPlayer(Caller& caller, const BreakLimitPlayerReq& request) {
    auto card = Card(caller, request.tid);
    // The copies needed are read for the current break limit, before it is raised.
    UseCopies(card->count, Row<tc_player>(card->tid).BreakLimitCopies(card->breaklimit), eResult::max_breaklimit_player,
              eResult::not_enough_player);
    ++card->breaklimit;
    caller.Count(캐릭터초월하기, 1, card->tid);
    return {.playerInfo = card};
}

static EquipPlayerRes EquipPlayer(Caller& caller, const EquipPlayerReq& request) {
    // The party is an optional part of the request, so it can be null.
    auto party = Require(request.playerEquipInfo, eResult::invalid_request);
    auto cards = CardsOf(*party);
    // Each card must be held by the user and belong to the hero at the same position in `heroes`.
    for (size_t i = 0; i < cards.size(); ++i)
        Require(Card(caller, cards[i])->type == heroes[i], eResult::invalid_request);
    Require(FindHeld<RuzazInfo>(caller.user, party->ruzaz), eResult::not_have_ruzaz);

    auto preset = ActivePreset(caller.user, caller.user.userPlayerEquipInfo);
    // The party is stored only after the cards and the butler have passed, so a refused party
    // doesn't replace the old one.
    preset->equipInfo = *party;
    return {.playerEquipInfo = party, .playerEquipPreset = preset};
}

// ---- Training ----

static EnchantPlayerStatRes EnchantPlayerStat(Caller& caller, const EnchantPlayerStatReq& request) {
    RequireHero(request.player_type);
    // Training is kept per hero, and the record is made the first time a hero trains.
    auto training = HeldOrNew<PlayerEnchantInfo>(caller.user, request.player_type);
    auto price = tc_stat_enchant::Price(request.player_type);
    int levels = BuyLevels(caller, price, training->lv, request.count, eResult::max_level_player);
    caller.Count(특정쿠무수련하기, levels, int(request.player_type));
    // The same levels count twice: once for the hero who trained and once for quests that accept
    // any hero.
    caller.Count(아무캐릭터수련하기, levels);
    return {.playerEnchantInfo = training};
}

// The screens of training and of stats offer four choices for how many levels one press buys.
static int CountType(int type) {
    // The valid choices are 0 to 3. The choice is only stored and sent back; the calls that buy
    // levels take their number from their own request.
    Require(type >= 0 && type < 4, eResult::invalid_request);
    return type;
}

static PlayerEnchantCountTypeRes PlayerEnchantCountType(Caller& caller, const PlayerEnchantCountTypeReq& request) {
    caller.user.player_enchant_count_type = CountType(request.type);
    return {.type = request.type};
}

// ---- The account's level and stats ----

static LevelUpUserRes LevelUpUser(Caller& caller, const LevelUpUserReq&) {
    // Raises the account by one level per call. Experience is compared but not spent: if it
    // suffices for level 7, an account at level 5 can make this call twice, and a third is
    // refused.
    int next = caller.user.user_lv + 1;
    // A missing row for the next level marks the end of the table and so the highest level.
    Require(TableMgr::Get<tc_account_exp>(next), eResult::max_user_level);
    Require(tc_account_exp::LevelFor(caller.Have(eSubTypeResource::user_exp)) >= next, eResult::not_enough_exp);
    caller.user.user_lv = next;
    caller.Grant(eSubTypeResource::stat_point, 1);
    return {.user_lv = next};
}

static LevelUpUserStatRes LevelUpUserStat(Caller& caller, const LevelUpUserStatReq& request) {
    auto& row = Row<tc_stat_levelup>(request.tid);
    auto opener = FindHeld<UserStatInfo>(caller.user, row.UNLOCK_TID);
    // An UNLOCK_TID of 0 means that no other stat is needed. Otherwise the opening stat must have
    // reached UNLOCK_LV, and one that was never raised counts as level 0.
    Require(row.UNLOCK_TID == 0 || (opener ? opener->lv : 0) >= row.UNLOCK_LV, eResult::need_unlock_lv);
    auto stat = HeldOrNew<UserStatInfo>(caller.user, row.TID);
    int levels = BuyLevels(caller, row.Price(), stat->lv, request.count, eResult::max_user_stat_level);
    caller.Count(계정레벨스탯레벨업하기, levels, row.TID);
    return {.userStatInfo = stat};
}

static ResetUserStatLevelRes ResetUserStatLevel(Caller& caller, const ResetUserStatLevelReq&) {
    int points = 0;
    // Empties the user's list and adds up the levels of the old one. Stats at levels 3 and 5 give
    // back 8 points.
    for (auto& stat : std::exchange(caller.user.userStatInfos, {})) points += stat->lv;
    // Without any levels to give back the call fails, so no diamonds are charged for an empty
    // reset.
    Require(points > 0, eResult::invalid_request);
    caller.Pay(eSubTypeResource::diamond, tc_const::Value("user_stat_level_reset_cost"));
    caller.Grant(eSubTypeResource::stat_point, points);
    return {};
}

static UserStatCountTypeRes UserStatCountType(Caller& caller, const UserStatCountTypeReq& request) {
    caller.user.user_stat_count_type = CountType(request.type);
    return {.type = request.type};
}

// ---- Fitness and limit stats ----

static int& FitnessLevel(UserBreakLimitInfo& fitness, ePlayerType hero) {
    // Returns a reference into the record, so callers change the stored level directly. A hero
    // without an entry gets one here.
    return FindOrAdd(fitness.player_infos, [&](auto& info) { return info->type == hero; }, {hero})->lv;
}

static UserBreakLimitLevelUpRes UserBreakLimitLevelUp(Caller& caller, const UserBreakLimitLevelUpReq& request) {
    RequireHero(request.type);
    auto& fitness = caller.user.userBreakLimitInfo;
    // Rows are keyed by the fitness stage and the hero, so the same level can have another chance
    // or price in the next stage.
    auto& row = Row<tc_user_break_limit>(fitness.user_break_limit, request.type);
    int& level = FitnessLevel(fitness, request.type);
    // The roll must come before BuyLevels, which raises the level in place; afterwards the chance
    // would be that of the next level.
    bool success = Succeeds(caller, row.Chance(level));
    BuyLevels(caller, row.Price(), level, 1, eResult::max_user_breaklimit_player_level);
    // The price is paid either way, and a failure takes back just the level. At level 4, BuyLevels
    // makes it 5 and a failed roll returns it to 4. The quest counts the attempt in both cases.
    if (!success) --level;
    caller.Count(피트니스플레이어레벨업하기, 1, int(request.type));
    return {.success = success, .userBreakLimitInfo = std::make_shared<UserBreakLimitInfo>(fitness)};
}

static UserBreakLimitTranscendRes UserBreakLimitTranscend(Caller& caller, const UserBreakLimitTranscendReq&) {
    auto& fitness = caller.user.userBreakLimitInfo;
    // The row under `none` holds the cost of a whole stage. If there is none for the next stage,
    // the last one has been reached.
    auto next = Require(TableMgr::Get<tc_user_break_limit>(fitness.user_break_limit + 1, ePlayerType::none),
                        eResult::max_user_breaklimit);
    for (auto hero : heroes) {
        // Every hero must have reached the top level of the current stage, and each starts the
        // next stage from 0. The stage is raised only after this loop, because the row looked up
        // here depends on it.
        int level = std::exchange(FitnessLevel(fitness, hero), 0);
        Require(level >= Row<tc_user_break_limit>(fitness.user_break_limit, hero).MAX_LV, eResult::need_unlock_lv);
    }
    caller.Pay(next->COST_TYPE, next->INIT_COST);
    ++fitness.user_break_limit;
    caller.Count(피트니스레벨업하기);
    // The fitness is stored by value in the user, while the reply wants a shared pointer, so it
    // gets a copy.
    return {.userBreakLimitInfo = std::make_shared<UserBreakLimitInfo>(fitness)};
}

// Raises a random line among those that can still rise.
static LimitStatLevelUpRes LimitStatLevelUp(Caller& caller, const LimitStatLevelUpReq& request) {
    RequireHero(request.type);
    int total = 0;
    std::vector<int> rising;
    // A hero's lines are numbered from 0 without gaps, and the first index without a row for level
    // 0 ends the loop.
    for (int index = 0; TableMgr::Get<tc_limit_stat>(request.type, index, 0); ++index) {
        auto line = FindHeld<LimitStatInfo>(caller.user, request.type, index);
        int level = line ? line->level : 0;
        // Lines that are already full count too, since the cost depends on the sum. Levels 2, 0
        // and 5 give a total of 7.
        total += level;
        // A line can rise if the table has a row for its next level.
        if (TableMgr::Get<tc_limit_stat>(request.type, index, level + 1)) rising.push_back(index);
    }
    auto cost = tc_limit_stat_levelup::Cost(total);
    // Checked before paying, so nothing is charged when no line can rise or no cost is listed for
    // the total. It also keeps the draw below from getting an empty list.
    Require(cost && !rising.empty(), eResult::max_user_stat_level);
    caller.Pay(tc_limit_stat_levelup::Resource(request.type), *cost);
    // Each line has the weight 1, so all that can rise are equally likely. A line drawn for the
    // first time gets its record here.
    auto line = HeldOrNew<LimitStatInfo>(caller.user, request.type, caller.realm.Draw(rising, [](int) { return 1; }));
    ++line->level;
    return {.limitStatInfo = line};
}

// ---- Profile, story and review ----

static EquipPlayerIconRes EquipPlayerIcon(Caller& caller, const EquipPlayerIconReq& request) {
    // Icons and frames share one kind of record, so this check covers both.
    Require(FindHeld<PlayerIconInfo>(caller.user, request.tid), eResult::invalid_request);
    auto& view = caller.user.viewInfo;
    // Any type other than `icon` is put on as the frame.
    bool isIcon = Row<tc_player_icon>(request.tid).TYPE == int(ePlayerIconType::icon);
    (isIcon ? view.viewPlayerIconTid : view.viewPlayerIconFrameTid) = request.tid;
    return {.viewInfo = std::make_shared<UserViewInfo>(view)};
}

// The server trusts the client's computation of the power, as it trusts the results of fights.
static UserTotalPowerRes UserTotalPower(Caller& caller, const UserTotalPowerReq& request) {
    constexpr size_t mostDigits = 300;
    // The length is checked before parsing, so that an overlong number costs no work.
    Require(request.total_power.size() <= mostDigits, eResult::invalid_request);
    auto power = BigInteger::Parse(request.total_power);
    // Text that isn't a number parses to nothing and is refused, as is a negative number.
    Require(power && *power >= 0, eResult::invalid_request);
    caller.user.total_power = *power;
    return {};
}

static SynopsisRes Synopsis(Caller& caller, const SynopsisReq&) {
    caller.user.synopsis = true;
    return {.synopsis = true};
}

static EndScenarioRes EndScenario(Caller& caller, const EndScenarioReq& request) {
    // Steps beyond the user's current main quest can't be completed yet.
    Require(request.step >= 0 && request.step <= Quests::MainStep(caller.user), eResult::invalid_request);
    // Seeing an earlier scene again doesn't set the story back: at step 12, a request for step 5
    // leaves 12, which the reply returns. The quest still counts step 5.
    caller.user.scenario = std::max(caller.user.scenario, request.step);
    caller.Count(대화완료하기, 1, request.step);
    return {.step = caller.user.scenario};
}

static ReviewRes Review(Caller& caller, const ReviewReq&) {
    caller.user.review = true;
    return {.review = true};
}

// A handler takes part only if it is listed here, since it is static and not otherwise visible
// outside.
static const Calls calls{LevelUpPlayer,     ResetLevelPlayer,      BreakLimitPlayer,
                         EquipPlayer,       EnchantPlayerStat,     PlayerEnchantCountType,
                         LevelUpUser,       LevelUpUserStat,       ResetUserStatLevel,
                         UserStatCountType, UserBreakLimitLevelUp, UserBreakLimitTranscend,
                         LimitStatLevelUp,  EquipPlayerIcon,       UserTotalPower,
                         Synopsis,          EndScenario,           Review};

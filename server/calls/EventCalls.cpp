// The five events of a season: the board game, the lottery, the letters, the card stage and the treasure hunt.
#include "game/records/calls/EventCalls.h"

#include "game/tables/ConstTables.h"
#include "game/tables/EventTables.h"
#include "server/Calls.h"
#include "server/shop/Seasons.h"

static GetFixedTimeEventRes GetFixedTimeEvent(Caller& caller, const GetFixedTimeEventReq&) {
    // Joining comes first because the reply is read from the caller's state afterwards and so
    // shows what joining changed.
    Seasons::Join(caller);
    return {.resourceInfos = caller.rewardResult.curStackReward.resourceInfos,
            .eventInfos = Seasons::Events(caller.realm),
            .userFixedTimeEventInfo = std::make_shared<UserFixedTimeEventInfo>(caller.user.userFixedTimeEventInfo),
            .buyLimitInfos = caller.user.buyLimitInfos};
}

static SummonRandomShopRes SummonRandomShop(Caller& caller, const SummonRandomShopReq& request) {
    auto event = Seasons::Joined(caller, eFixedTimeEventType::randomSummon);
    Require(request.buy_count > 0, eResult::invalid_request);
    // The whole batch is paid in advance. Converting to BigInteger before multiplying keeps a
    // large buy_count from overflowing an int.
    caller.Pay(event.GetResourceTypeByEventType(),
               BigInteger(tc_const::Value("fixed_time_event_summon_cost")) * request.buy_count);

    auto& won = caller.user.userFixedTimeEventInfo.summonLimitInfos;
    auto prizes = TableMgr::GetList<tc_event_random_shop>(event.shop_category);
    // The weight is worked out anew for each draw from the live list of prizes won. A prize with
    // one copy left that is drawn first in a batch has weight 0 for the rest of it.
    auto weightOf = [&](auto& prize) { return prize->Left(won) > 0 ? prize->PROB : 0; };
    for (int i = 0; i < request.buy_count; ++i) {
        // Checked before each draw, since a batch can exhaust the prizes halfway and a draw needs
        // at least one positive weight. Such a request is refused, not cut short.
        Require(Exists(prizes, weightOf), eResult::fixed_time_event_sold_out);
        auto& prize = *caller.realm.Draw(prizes, weightOf);
        ++HeldOrNew<RandomShopBuyLimitInfo>(caller.user, prize.SHOP_TID)->buy_count;
        caller.Grant(prize.Rewards());
    }
    return {.summonLimitInfos = won};
}

// ---- Letters ----

static AlphabetEventRewardRes AlphabetEventReward(Caller& caller, const AlphabetEventRewardReq& request) {
    auto event = Seasons::Joined(caller, eFixedTimeEventType::alphabet);
    auto& word = Row<tc_alphabet_event_reward>(request.tid);
    auto& claims = caller.user.userFixedTimeEventInfo.alphabetInfo;
    // The table holds words of several categories, and only those of the running event can be
    // claimed.
    Require(word.CATEGORY == event.shop_category, eResult::fixed_time_event_not_open);
    Require(!word.IsUsedUp(claims), eResult::fixed_time_max_alphabet_reward);
    // Each letter is paid with its count, so a letter that the word repeats must be held that many
    // times.
    for (auto [letter, count] : word.Letters()) caller.Pay(letter, count);
    auto isIt = [&](auto& claim) { return claim->tid == word.TID; };
    ++FindOrAdd(claims.rewardInfos, isIt, {word.TID})->buy_count;
    caller.Grant(word.Rewards());
    return {.alphabetInfo = std::make_shared<FixedTimeEventAlphabetInfo>(claims)};
}

static DecomposeAlphabetRes DecomposeAlphabet(Caller& caller, const DecomposeAlphabetReq& request) {
    auto event = Seasons::Joined(caller, eFixedTimeEventType::alphabet);
    // This relies on the letters lying next to each other in the enum, from a to z. Other
    // resources are refused, as they would otherwise be exchanged for event coins.
    bool isLetter = request.sub_type >= eSubTypeResource::fixed_time_event_alphabet_a &&
                    request.sub_type <= eSubTypeResource::fixed_time_event_alphabet_z;
    Require(isLetter && request.count > 0, eResult::invalid_request);
    caller.Pay(request.sub_type, request.count);
    caller.Grant(event.GetResourceTypeByEventType(),
                 BigInteger(tc_const::Value("fixed_time_event_alphabet_coin")) * request.count);
    return {};
}

// ---- The board ----

using MarbleKind = tc_marble_event_reward::Kind;

static UseMarbleDiceRes UseMarbleDice(Caller& caller, const UseMarbleDiceReq& request) {
    auto event = Seasons::Joined(caller, eFixedTimeEventType::marble);
    if (request.use_ads) {
        caller.WatchAd(eAdRewardType::event_marble, request.use_ticket);
    } else {
        caller.Pay(event.GetResourceTypeByEventType(), tc_const::Value("fixed_time_event_marble_cost"));
    }

    // The table mixes the squares with the milestones for laps and rolls, so the squares are
    // picked out first. Their order in the table is their order on the board, and curNodeIdx is an
    // index into this list.
    std::vector<const tc_marble_event_reward*> squares;
    for (auto& row : TableMgr::GetAllList<tc_marble_event_reward>()) {
        if (row->GetKind() == MarbleKind::Square) squares.push_back(row.get());
    }
    // An empty board would make the remainders and the division below divide by zero.
    int size = Require(int(squares.size()), eResult::invalid_data);
    auto& board = caller.user.userFixedTimeEventInfo.marbleInfo;
    auto squareAfter = [&](int pips) { return squares[size_t((board.curNodeIdx + pips) % size)]; };
    static constexpr int die[] = {1, 2, 3, 4, 5, 6};
    // The die isn't fair: each side weighs as much as the square it leads to. If the next six
    // squares weigh 10, 10, 10, 10, 10 and 50, a six comes up half the time. Changing a square's
    // PROB changes its chance relative to its neighbours within reach.
    int pips = caller.realm.Draw(die, [&](int side) { return squareAfter(side)->PROB; });

    // squareAfter counts from the current position, so the reward must be granted before the piece
    // moves.
    caller.Grant(squareAfter(pips)->Rewards());
    // The laps must be counted before the position is reduced. On a board of 20, a 5 from square
    // 17 gives 22: one lap finished and square 2 as the new position.
    board.finishCnt += (board.curNodeIdx + pips) / size;
    board.curNodeIdx = (board.curNodeIdx + pips) % size;
    // Rolls paid for by an ad count towards the milestones just like those paid with coins.
    ++board.useDiceCnt;
    return {.diceResult = pips, .marbleInfo = std::make_shared<FixedTimeEventMarbleInfo>(board)};
}

// Serves both kinds of milestone. The caller passes the kind it stands for, and the row must match
// it, because the kind also decides which list records the claim. A mismatch would put the claim
// in the wrong list.
static Shared<FixedTimeEventMarbleInfo> ClaimMilestone(Caller& caller, int tid, MarbleKind kind) {
    Seasons::Joined(caller, eFixedTimeEventType::marble);
    auto& board = caller.user.userFixedTimeEventInfo.marbleInfo;
    auto& milestone = Row<tc_marble_event_reward>(tid);
    Require(milestone.GetKind() == kind, eResult::invalid_request);
    Require(milestone.IsReached(board) && !milestone.IsReceived(board), eResult::not_have_reward);
    (kind == MarbleKind::Laps ? board.receivedFinishRewards : board.receivedUseDiceRewards).push_back(tid);
    caller.Grant(milestone.Rewards());
    return std::make_shared<FixedTimeEventMarbleInfo>(board);
}

static ReceiveMarbleFinishRewardRes ReceiveMarbleFinishReward(Caller& caller,
                                                              const ReceiveMarbleFinishRewardReq& request) {
    return {.marbleInfo = ClaimMilestone(caller, request.reqTid, MarbleKind::Laps)};
}

static ReceiveUseMarbleDiceRewardRes ReceiveUseMarbleDiceReward(Caller& caller,
                                                                const ReceiveUseMarbleDiceRewardReq& request) {
    return {.marbleInfo = ClaimMilestone(caller, request.reqTid, MarbleKind::Rolls)};
}

// ---- The treasure hunt ----

// Finding the treasure also pays the reward for the level, since the reply to NextTreasureLevel can't carry one.
static OpenTreasureBoxRes OpenTreasureBox(Caller& caller, const OpenTreasureBoxReq& request) {
    auto event = Seasons::Joined(caller, eFixedTimeEventType::treasure);
    auto& hunt = caller.user.userFixedTimeEventInfo.treasureInfo;
    auto& level = Row<tc_treasure_event_reward>(hunt.cur_level);
    // The level guards against a request meant for another level. The index must be one of this
    // level's boxes and not yet opened, so that a repeated request doesn't pay twice.
    Require(request.level == hunt.cur_level && std::ranges::count(level.TREASURE, request.index) &&
                !std::ranges::count(hunt.open_list, request.index),
            eResult::invalid_request);
    caller.Pay(event.GetResourceTypeByEventType(), tc_const::Value("fixed_time_event_treasure_cost"));

    auto prizes = level.Rewards();
    std::vector<int> left;
    // Prizes are drawn without being put back: what remains are the indexes not yet won on this
    // level. As each box uses up one prize, a level needs at least as many prizes as boxes.
    for (int i = 0; i < std::ssize(prizes); ++i) {
        if (!std::ranges::count(hunt.reward_list, i)) left.push_back(i);
    }
    // The remaining prizes are equally likely. With 9 prizes and 3 already won, each of the other
    // 6 has a chance of 1 in 6.
    int prize = caller.realm.Draw(left, [](int) { return 1; });
    // The two lists grow together, so the same position in both links a box to the prize found in
    // it.
    hunt.open_list.push_back(request.index);
    hunt.reward_list.push_back(prize);
    caller.Grant(prizes[size_t(prize)]);
    // Finding the treasure doesn't close the level. The remaining boxes can still be opened at the
    // usual price until the player moves on.
    if (prize == tc_treasure_event_reward::TREASURE_PRIZE) {
        hunt.find_treasure = true;
        hunt.reward_level = hunt.cur_level;
        caller.Grant(level.LevelRewards());
    }
    return {.treasureInfo = std::make_shared<FixedTimeEventTreasureInfo>(hunt)};
}

static NextTreasureLevelRes NextTreasureLevel(Caller& caller, const NextTreasureLevelReq& request) {
    Seasons::Joined(caller, eFixedTimeEventType::treasure);
    auto& hunt = caller.user.userFixedTimeEventInfo.treasureInfo;
    // The player may leave only after finding the treasure, and only if the table has a row for
    // the next level. On the last level the hunt stays where it is.
    Require(request.level == hunt.cur_level && hunt.find_treasure &&
                TableMgr::Get<tc_treasure_event_reward>(hunt.cur_level + 1),
            eResult::cant_move_next_level);
    // Assigning a new record clears the opened boxes, the prizes won and find_treasure for the
    // next level. reward_level has to be carried over by name or it would be lost as well.
    hunt = {.cur_level = hunt.cur_level + 1, .reward_level = hunt.reward_level};
    return {.treasureInfo = std::make_shared<FixedTimeEventTreasureInfo>(hunt)};
}

// ---- Cards ----

struct CardRun {
    static constexpr bool canBeginAnew = true;
    bool isPaid = false;  // a run has been paid for and not yet reported
    RECORD(CardRun, isPaid)
};

static EnterEventZedadaRes EnterEventZedada(Caller& caller, const EnterEventZedadaReq& request) {
    auto coin = Seasons::Joined(caller, eFixedTimeEventType::zedadaCard).GetResourceTypeByEventType();
    EnterEventZedadaRes reply;
    if (request.use_ads) {
        caller.WatchAd(eAdRewardType::event_zedada, false);
    } else if (caller.Have(coin) > 0) {
        caller.Pay(coin, 1);
    } else {
        // A missing coin is reported in a normal reply rather than through Require, so that the
        // reply can also name the coin and its amount of 0. Returning here leaves the run unpaid.
        reply.result = eResult::not_enough_zedada_coin;
        reply.resourceInfo = std::make_shared<ResourceInfo>(ResourceInfo{coin, 0});
        return reply;
    }
    // The mark is a bool, so paying twice before reporting still allows one report.
    caller.Own<CardRun>().isPaid = true;
    return reply;
}

// A run that began in the previous season still counts.
static UseZedadaCoinRes UseZedadaCoin(Caller& caller, const UseZedadaCoinReq& request) {
    // Clearing the mark while testing it lets each paid run be reported once.
    Require(std::exchange(caller.Own<CardRun>().isPaid, false), eResult::invalid_current_stage_type);
    int milliseconds = tc_const::Value("contents_timer", int(eContentType::EventZedadaCardStage)) * 1000;
    auto grant = [&](eSubTypeResource card, int kind, int count) {
        // The number of cards is limited by the time a run lasts. With a timer of 60 and a card
        // time of 500, 60000 / 500 allows up to 120 cards. The lower bound of 1 prevents a
        // division by zero. Each kind is checked against the full time by itself, not together
        // with the other.
        Require(count >= 0 && count <= milliseconds / std::max(tc_const::Value("event_zedada_card_time", kind), 1),
                eResult::invalid_request);
        caller.Grant(card, count);
    };
    grant(eSubTypeResource::fixed_time_event_zedada_card_normal, 0, request.normal);
    grant(eSubTypeResource::fixed_time_event_zedada_card_flex, 1, request.flex);
    return {};
}

static const Calls calls{GetFixedTimeEvent,          SummonRandomShop, AlphabetEventReward,
                         DecomposeAlphabet,          UseMarbleDice,    ReceiveMarbleFinishReward,
                         ReceiveUseMarbleDiceReward, OpenTreasureBox,  NextTreasureLevel,
                         EnterEventZedada,           UseZedadaCoin};

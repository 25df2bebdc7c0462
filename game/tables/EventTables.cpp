/*
 * Works out, from a table row and the player's event record, what is left, reached or claimed. The
 * rows hold goals and limits, the records hold counts, and the two are matched by id.
 */
#include "game/tables/EventTables.h"

#include "game/tables/TableMgr.h"

static const DesignTables<tc_event_random_shop, tc_marble_event_reward, tc_alphabet_event_reward,
                          tc_treasure_event_reward>
    tables;

int tc_event_random_shop::Left(const Records<RandomShopBuyLimitInfo>& won) const {
    auto found = std::ranges::find(won, SHOP_TID, &RandomShopBuyLimitInfo::shop_tid);
    // No record means that none was won. The floor of 0 covers a count above the limit: 5 won of 3
    // leaves 0, not -2.
    return std::max(BUY_LIMIT - (found == won.end() ? 0 : (*found)->buy_count), 0);
}

std::vector<RewardInfo> tc_marble_event_reward::Rewards() const {
    // Only the first type is looked at, so a -1 further back would not empty the list.
    if (!REWARD_TYPE.empty() && REWARD_TYPE[0] == -1) return {};
    return RewardList(REWARD_TYPE, REWARD_SUB_TYPE, REWARD_VALUE);
}

bool tc_marble_event_reward::IsReached(const FixedTimeEventMarbleInfo& board) const {
    return (GetKind() == Kind::Laps ? board.finishCnt : board.useDiceCnt) >= FINISH;
}

bool tc_marble_event_reward::IsReceived(const FixedTimeEventMarbleInfo& board) const {
    return std::ranges::count(GetKind() == Kind::Laps ? board.receivedFinishRewards : board.receivedUseDiceRewards,
                              TID);
}

std::map<eSubTypeResource, int> tc_alphabet_event_reward::Letters() const {
    std::map<eSubTypeResource, int> letters;
    for (auto* word : {&WORDS_1, &WORDS_2}) {
        for (int letter : *word) {
            // Letter 1 is the enum value right after fixed_time_event_alphabet_coin, so the 26
            // letters must follow it there in order. A letter that occurs in both words is summed.
            if (letter > 0) ++letters[eSubTypeResource(int(eSubTypeResource::fixed_time_event_alphabet_coin) + letter)];
        }
    }
    return letters;
}

int tc_alphabet_event_reward::Claimed(const FixedTimeEventAlphabetInfo& info) const {
    auto found = std::ranges::find(info.rewardInfos, TID, &AlphabetRewardInfo::tid);
    return found == info.rewardInfos.end() ? 0 : (*found)->buy_count;
}

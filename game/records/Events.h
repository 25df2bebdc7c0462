// Events that run for a limited time, and how far the player is in each.
#pragma once

#include "game/records/Rewards.h"
#include "game/util/DateTime.h"

struct FixedTimeEventInfo {
    eFixedTimeEventType eventType{};
    int banner_img = 0;
    std::string title;
    std::string desc;
    int shop_category = 0;  // chooses the event's rewards and its coin
    DateTime start_date;
    DateTime end_date;

    // The coin that the event is played with; none if it has no such coin.
    eSubTypeResource GetResourceTypeByEventType() const;
    // The coin that its packages bring.
    eSubTypeResource GetPaidResourceTypeByEventType() const;

    RECORD(FixedTimeEventInfo, eventType, banner_img, title, desc, shop_category, start_date, end_date)
};

struct FixedTimeEventUpdateDate {
    eFixedTimeEventType eventType{};
    int64_t update_date = 0;
    int64_t last_get_resource_date = 0;
    RECORD(FixedTimeEventUpdateDate, eventType, update_date, last_get_resource_date)
};

struct RandomShopBuyLimitInfo {
    int shop_tid = 0;
    int buy_count = 0;
    RECORD(RandomShopBuyLimitInfo, shop_tid, buy_count)
};

// A board on which dice move the player around.
struct FixedTimeEventMarbleInfo {
    int curNodeIdx = 0;
    int finishCnt = 0;
    int useDiceCnt = 0;
    std::vector<int> receivedFinishRewards;
    std::vector<int> receivedUseDiceRewards;

    void InfoReset() { *this = {}; }

    RECORD(FixedTimeEventMarbleInfo, curNodeIdx, finishCnt, useDiceCnt, receivedFinishRewards, receivedUseDiceRewards)
};

struct AlphabetRewardInfo {
    int tid = 0;
    int buy_count = 0;
    RECORD(AlphabetRewardInfo, tid, buy_count)
};

// Letters that the player exchanges for rewards.
struct FixedTimeEventAlphabetInfo {
    Records<AlphabetRewardInfo> rewardInfos;

    void InfoReset() { rewardInfos.clear(); }

    RECORD(FixedTimeEventAlphabetInfo, rewardInfos)
};

// Boxes, one of which hides the treasure of the level.
struct FixedTimeEventTreasureInfo {
    int cur_level = 1;
    int reward_level = 0;
    bool find_treasure = false;
    std::vector<int> open_list;
    std::vector<int> reward_list;  // the reward of the box at the same index of open_list

    // Starts over; whether the treasure was found stays as it was.
    void InfoReset() { *this = {.find_treasure = find_treasure}; }

    RECORD(FixedTimeEventTreasureInfo, cur_level, reward_level, find_treasure, open_list, reward_list)
};

struct UserFixedTimeEventInfo {
    Records<FixedTimeEventUpdateDate> updateDates;
    Records<RandomShopBuyLimitInfo> summonLimitInfos;
    FixedTimeEventMarbleInfo marbleInfo;
    FixedTimeEventAlphabetInfo alphabetInfo;
    FixedTimeEventTreasureInfo treasureInfo;
    RECORD(UserFixedTimeEventInfo, updateDates, summonLimitInfos, marbleInfo, alphabetInfo, treasureInfo)
};

// ---- Times at which a certain hero or butler is summoned more often ----

struct RateUpSummonEventInfo {
    eRateUpSummonEventType eventType{};
    int tid = 0;
    DateTime start_date;
    DateTime end_date;
    RECORD(RateUpSummonEventInfo, eventType, tid, start_date, end_date)
};

struct RateUpSummonEventUpdateDate {
    int tid = 0;
    int64_t update_date = 0;
    int64_t last_get_resource_date = 0;
    RECORD(RateUpSummonEventUpdateDate, tid, update_date, last_get_resource_date)
};

// Points earned by summoning, and how many of the rewards for them were taken.
struct RateUpSummonEventRewardInfo {
    int tid = 0;
    int reward_step = 0;
    int reward_point = 0;
    RECORD(RateUpSummonEventRewardInfo, tid, reward_step, reward_point)
};

struct UserRateUpSummonEventInfo {
    Records<RateUpSummonEventUpdateDate> updateDates;
    Records<RateUpSummonEventRewardInfo> rewardInfos;
    RECORD(UserRateUpSummonEventInfo, updateDates, rewardInfos)
};

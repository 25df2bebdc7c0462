// The form in which a game server writes down what players did. The client neither makes nor reads these records.
// A `current_value` is what there was before, an `update_value` what there is afterwards.
#pragma once

#include "game/records/Inventory.h"

// The part that the logs have in common: whose log it is, a message and a date. The date is a
// default initializer, so a record gets the time at which it is made unless another is set, and so
// do the types derived from it. Its parts run from year to second with fixed widths, so sorting
// the text sorts by time.
struct ILog {
    int64_t user_uid = 0;
    std::string log_msg;
    std::string date = Now();

    // What the wall clock shows, as "2025/02/03 09:05:07".
    static std::string Now();

    RECORD(ILog, user_uid, log_msg, date)
};

// Adds no fields, for entries that the message alone describes.
struct DefaultLog : ILog {};

struct ObjectLog : ILog {
    std::string info;  // any value, as JSON
    RECORD(ObjectLog, info)
};

struct BillingLog : ILog {
    std::string productId;
    int price = 0;
    RECORD(BillingLog, productId, price)
};

// Has the same content as BillingLog, but the field is product_id here and productId there. RECORD
// gets the names as they are spelled, so the two aren't interchangeable.
struct BuyCashItemLog : ILog {
    std::string product_id;
    int price = 0;
    RECORD(BuyCashItemLog, product_id, price)
};

struct BuyItemLog : ILog {
    int shop_tid = 0;
    int buy_count = 0;
    RECORD(BuyItemLog, shop_tid, buy_count)
};

// Keeps the mail's text and rewards and not an id, so the entry can be understood without the
// mail.
struct OpenMailLog : ILog {
    std::string title;
    std::string content;
    Records<RewardInfo> rewardInfos;
    RECORD(OpenMailLog, title, content, rewardInfos)
};

struct NickChangeLog : ILog {
    std::string before_nick;
    std::string after_nick;
    RECORD(NickChangeLog, before_nick, after_nick)
};

// The player who reports is user_uid in ILog; this adds the one reported.
struct ChatReportLog : ILog {
    int64_t target_user_uid = 0;
    RECORD(ChatReportLog, target_user_uid)
};

struct AdBuffLog : ILog {
    int tid = 0;
    RECORD(AdBuffLog, tid)
};

struct StageTypeErrLog : ILog {
    eContentType curType{};
    RECORD(StageTypeErrLog, curType)
};

// ---- What the player owns ----

struct ResourceLog : ILog {
    eSubTypeResource subType{};
    // Resource amounts are BigInteger, while the logs of counted things below use int64_t.
    BigInteger current_value;
    BigInteger update_value;
    RECORD(ResourceLog, subType, current_value, update_value)
};

struct ItemLog : ILog {
    int item_tid = 0;
    int64_t current_value = 0;
    int64_t update_value = 0;
    RECORD(ItemLog, item_tid, current_value, update_value)
};

// Only the count has a before and an after: 3 and then 5 means two more. The level and limit break
// are single values that say which copies are meant.
struct PlayerLog : ILog {
    int tid = 0;
    int level = 0;
    int breaklimit = 0;
    int64_t current_value = 0;
    int64_t update_value = 0;
    RECORD(PlayerLog, tid, level, breaklimit, current_value, update_value)
};

struct EquipmentLog : ILog {
    int tid = 0;
    int enchant = 0;
    int64_t current_value = 0;
    int64_t update_value = 0;
    RECORD(EquipmentLog, tid, enchant, current_value, update_value)
};
// Types like this one add nothing to their base and share its fields. They exist so that each kind
// of thing has a log type of its own.
struct RuzazEquipmentLog : EquipmentLog {};
struct ZirevLog : EquipmentLog {};

struct RuzazLog : ILog {
    int tid = 0;
    int64_t current_value = 0;
    int64_t update_value = 0;
    RECORD(RuzazLog, tid, current_value, update_value)
};
struct PlayerIconLog : RuzazLog {};
struct StickerLog : RuzazLog {};
struct PuzzlePieceLog : RuzazLog {};

// One entry covers a whole round of combining, with what was used up and what came out in separate
// lists.
struct CombineAllRuzazLog : ILog {
    std::vector<int> remove_tid;
    std::vector<int> add_tid;
    RECORD(CombineAllRuzazLog, remove_tid, add_tid)
};

struct ArtifactLog : ILog {
    int state = 0;
    Shared<ArtifactInfo> artifactInfo;
    RECORD(ArtifactLog, state, artifactInfo)
};

// ---- Rewards that were claimed, and points of clans ----

struct QuestRewardLogMember {
    int groupID = 0;
    int step = 0;
    int64_t rewardCount = 0;
    Records<RewardInfo> rewardInfos;
    RECORD(QuestRewardLogMember, groupID, step, rewardCount, rewardInfos)
};

// The user and date stand here once for all members, which aren't logs themselves.
struct QuestRewardLog : ILog {
    Records<QuestRewardLogMember> members;
    RECORD(QuestRewardLog, members)
};

// Not an ILog despite its name: it has no user or date and is a part of SeasonPassRewardTotalLog.
struct SeasonPassRewardLog {
    int pass_tid = 0;
    int step = 0;
    bool isFree = false;
    RECORD(SeasonPassRewardLog, pass_tid, step, isFree)
};

struct SeasonPassRewardTotalLog : ILog {
    Records<SeasonPassRewardLog> logs;
    RECORD(SeasonPassRewardTotalLog, logs)
};

struct ClanPointLog : ILog {
    int64_t clan_uid = 0;
    eClanRankType rankType{};
    // Points are doubles, unlike the whole counts in the logs above.
    double current_value = 0;
    double update_value = 0;
    RECORD(ClanPointLog, clan_uid, rankType, current_value, update_value)
};
struct MyClanPointLog : ClanPointLog {};

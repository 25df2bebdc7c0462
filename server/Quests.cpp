#include "server/Quests.h"

#include "game/tables/GearTables.h"
#include "game/tables/HeroTables.h"
#include "game/tables/StatTables.h"
#include "game/tables/SummonTables.h"
#include "game/userdata/QuestDays.h"
#include "server/Growth.h"

using enum eQuestActionType;
using namespace std::chrono_literals;

namespace {

// Players who were away this long count as returned. They get a track of quests for `returnTrackLength`.
constexpr auto absenceOfReturners = std::chrono::days(14);
constexpr auto returnTrackLength = std::chrono::days(10);

DateTime DayOf(int64_t time) {
    return DateTime(std::chrono::seconds(time)).Date();
}

// ---- What a player has reached ----

// A field of the first record that fulfils the condition; 0 if there is none.
template <class Record>
int64_t FieldOf(const Records<Record>& list, int Record::*field, auto condition) {
    auto record = Find(list, condition);
    return record ? (*record).*field : 0;
}

int64_t BestButlerTier(const UserInfo& user) {
    int best = 0;
    for (auto& butler : user.ruzazInfos) {
        if (auto row = TableMgr::Get<tc_ruzaz>(butler->tid)) best = std::max(best, row->TIER);
    }
    return best;
}

// The progress of a step that depends on the player's state, such as a level. No value for a step that counts actions.
std::optional<int64_t> Reached(const UserInfo& user, const tc_quest& row) {
    auto isTarget = [&](auto& record) { return record->tid == row.TARGET; };
    auto ofHero = [](int64_t hero) { return [hero](auto& record) { return int(record->type) == hero; }; };
    // With a target level, reaching it completes the step. Without one, the level itself is the progress.
    auto level = [&](int64_t reached) { return row.TARGET > 0 ? reached >= row.TARGET : reached; };
    auto floor = [&](eContentType type) {
        return level(FieldOf(user.contentInfos, &ContentInfo::level, [&](auto& info) { return info->type == type; }));
    };
    switch (row.ACTION_TYPE) {
        case 특정쿠무무기착용하기:
            return FieldOf(user.playerEquipmentInfos, &PlayerEquipmentInfo::weapon, ofHero(row.TARGET)) != 0;
        case 특정쿠무애장품착용하기:
            return FieldOf(user.playerEquipmentInfos, &PlayerEquipmentInfo::cherish, ofHero(row.TARGET)) != 0;
        case 캐릭터장착하기:
            return CardsOf(ActivePreset(user, user.userPlayerEquipInfo)->equipInfo) != CardsOf(firstParty);
        case 집사장착하기:
            return ActivePreset(user, user.userPlayerEquipInfo)->equipInfo.ruzaz != firstParty.ruzaz;
        case 원석장착하기:
            return std::ssize(ActivePreset(user, user.userArtifactInfo)->artifactEquipInfos);
        case 집사장신구착용하기:
            return std::ssize(ActivePreset(user, user.userRuzazEquipmentInfo)->equipInfos);
        case 조피수련레벨달성:
        case 도빅수련레벨달성:
        case 펠모라수련레벨달성:
        case 퀼리수련레벨달성:
            return level(FieldOf(user.playerEnchantInfos, &PlayerEnchantInfo::lv,
                                 ofHero(int(row.ACTION_TYPE) - int(조피수련레벨달성) + 1)));
        case 특정등급집사획득:
            return level(BestButlerTier(user));
        case 특정캐릭터100레벨달성하기:
            return FieldOf(user.playerInfos, &PlayerInfo::lv, isTarget);
        case 특정캐릭터초월하기:
            return FieldOf(user.playerInfos, &PlayerInfo::breaklimit, isTarget);
        case 특정집사100레벨달성하기:
            return FieldOf(user.ruzazInfos, &RuzazInfo::enchant, isTarget);
        case 특정집사초월하기:
            return FieldOf(user.ruzazInfos, &RuzazInfo::breaklimit, isTarget);
        case 계정레벨업하기:
        case 시즌패스유저레벨달성:
            return level(user.user_lv);
        case 특정단계승급하기:
            return level(user.user_tier);
        case 특정스테이지클리어하기:
        case 시즌패스스테이지도달:
            return level(user.userStageInfo.clear_stage_id);
        case 게임센터특정층클리어하기:
            return floor(eContentType::GameCenterStage);
        case 갑부은행특정층클리어하기:
            return floor(eContentType::RazizBankStage);
        case JJ제약특정층클리어하기:
            return floor(eContentType::JJMedicineStage);
        case 덕배익스프레스특정층클리어하기:
            return floor(eContentType::ZazodaExpressStage);
        case 구루트전특정층클리어하기:
            return floor(eContentType::ZirevBigBossStage);
        case 보스습격특정층클리어하기:
            return floor(eContentType::SeasonRankBigBossStage);
        default:
            return std::nullopt;
    }
}

// ---- Who is ahead ----

template <class Record>
int64_t SumOf(const Records<Record>& list, int Record::*field) {
    return std::accumulate(list.begin(), list.end(), int64_t(0),
                           [&](int64_t sum, auto& record) { return sum + (*record).*field; });
}

int64_t GearLevels(const UserInfo& user, eEquipSlotType slot) {
    int64_t sum = 0;
    for (auto& piece : user.equipmentInfos) {
        if (auto row = TableMgr::Get<tc_equipment>(piece->tid); row && row->SLOT_TYPE == slot) sum += piece->enchant;
    }
    return sum;
}

// In the gym, each step of the account starts the heroes over from level 0.
int64_t GymLevels(const UserBreakLimitInfo& gym) {
    int64_t sum = SumOf(gym.player_infos, &UserBreakLimitPlayerLevelInfo::lv);
    for (auto& row : TableMgr::GetAllList<tc_user_break_limit>()) {
        if (row->BREAK_LIMIT < gym.user_break_limit) sum += row->MAX_LV;
    }
    return sum;
}

// All draws of these kinds, which the summon levels tell.
int64_t Draws(const UserInfo& user, auto isOfKind) {
    int64_t sum = 0;
    for (auto& info : user.summonInfos) {
        if (!isOfKind(info->type)) continue;
        sum += info->count;
        for (int level = 1; level < info->level; ++level) sum += Row<tc_summon>(info->type, level).COUNT;
    }
    return sum;
}

// How many of the step's levels or draws the player has over all. No value for other steps.
std::optional<int64_t> Done(const UserInfo& user, const tc_quest& row) {
    switch (row.ACTION_TYPE) {
        case 무기강화하기:
            return GearLevels(user, eEquipSlotType::weapon);
        case 애장품강화하기:
            return GearLevels(user, eEquipSlotType::cherish);
        case 캐릭터강화하기:
            return SumOf(user.playerInfos, &PlayerInfo::lv);
        case 집사레벨업하기:
            return SumOf(user.ruzazInfos, &RuzazInfo::enchant);
        case 그루트강화하기:
            return SumOf(user.zirevInfos, &ZirevInfo::enchant);
        case 퍼즐조각강화하기:
            return SumOf(user.puzzlePieceInfos, &PuzzlePieceInfo::enchant);
        case 피트니스플레이어레벨업하기:
            return GymLevels(user.userBreakLimitInfo);
        case 특정타입소환하기:
            return Draws(user, [&](eSummonType type) { return int64_t(type) == row.TARGET; });
        case 아무거나소환하기:
            return Draws(user, [](eSummonType) { return true; });
        default:
            return std::nullopt;
    }
}

// How much of the same the steps before this one have asked for.
int64_t AskedBefore(const tc_quest& row) {
    int64_t sum = 0;
    for (int step = 1; step < row.STEP; ++step) {
        auto& earlier = Row<tc_quest>(row.GROUP_ID, step);
        bool isSame = earlier.ACTION_TYPE == row.ACTION_TYPE && earlier.TARGET == row.TARGET;
        bool isDraw = row.ACTION_TYPE == 아무거나소환하기 && earlier.ACTION_TYPE == 특정타입소환하기;
        if (isSame || isDraw) sum += earlier.GOAL;
    }
    return sum;
}

// What a player has raised or drawn beyond what the main quest has asked for counts for its later steps. Otherwise he
// could raise all that he owns to its highest level, and never do a step that asks for more levels.
int64_t HeadStart(const UserInfo& user, const tc_quest& row) {
    auto done = row.QUEST_CATEGORY == eQuestCategory::main ? Done(user, row) : std::nullopt;
    return done ? std::min(*done - AskedBefore(row), row.GOAL) : 0;
}

// ---- Progress ----

// The client sends counts together with the quest's date. Each restart changes the date, so counts from before it are
// ignored.
void StartOver(Caller& caller, const Shared<QuestInfo>& quest, int step, int64_t value) {
    *quest = {quest->group_id, step, value, std::max(caller.realm.Now(), quest->update_date + 1)};
    Mention(caller.questUpdateInfo.updateQuestInfos, quest);
}

// The time up to which a play time quest has counted, in seconds since 1970.
struct CountedTime {
    int group_id = 0;
    int64_t until = 0;
    RECORD(CountedTime, group_id, until)
};

struct PlayTimes {
    static constexpr bool canBeginAnew = true;
    Records<CountedTime> quests;
    RECORD(PlayTimes, quests)
};

// A client can't report more play time than has passed since its last report. Returns the seconds that are accepted.
int64_t BookPlayTime(Caller& caller, const QuestInfo& quest, int64_t reported) {
    auto counted =
        FindOrAdd(caller.Own<PlayTimes>().quests, [&](auto& time) { return time->group_id == quest.group_id; },
                  {quest.group_id, quest.update_date});
    // The client counts a second when it begins, and its seconds begin at other moments than the server's.
    constexpr int64_t clientsLead = 2;
    // This is negative after the clock was set back.
    int64_t passed = caller.realm.Now() + clientsLead - counted->until;
    int64_t seconds = std::min(reported, passed);
    counted->until += seconds;
    return std::max<int64_t>(seconds, 0);
}

void Raise(Caller& caller, const Shared<QuestInfo>& quest, int64_t value) {
    value = std::min(value, Const::MAX_QUEST_VALUE);
    if (value <= quest->currentValue) return;
    if (tc_quest::Of(*quest)->ACTION_TYPE == 플레이타임) {
        value = quest->currentValue + BookPlayTime(caller, *quest, value - quest->currentValue);
    }
    quest->currentValue = value;
    Mention(caller.questUpdateInfo.updateQuestInfos, quest);
}

void BeginQuestDay(Caller& caller, const NewDay& day) {
    auto& user = caller.user;
    int64_t now = caller.realm.Now();
    bool returns = day.last > 0 && DayOf(now) - DayOf(day.last) >= absenceOfReturners;
    if (returns) {
        user.return_user_start = now;
        user.return_user_end = (DayOf(now) + returnTrackLength).Since1970() / 1s;
    }
    user.user_type = now < user.return_user_end ? eUserType::return_user_lv2 : eUserType::normal;

    for (auto& row : TableMgr::GetAllList<tc_quest>()) {
        if (row->STEP != 1) continue;
        // A player who has not had this quest yet gets it today.
        auto quest = FindOrAdd(user.userQuestInfo.questInfos,
                               [&](auto& held) { return held->group_id == row->GROUP_ID; }, {row->GROUP_ID, 1, 0, now});
        if (row->IsDaily() || (returns && row->IsOfReturners())) StartOver(caller, quest, 1, 0);
    }
    user.userQuestInfo.last_quest_update_date = now;
    caller.Count(출석하기);
}

const Hook<NewDay> newDay{BeginQuestDay};

}  // namespace

void Quests::Count(Caller& caller, const Counted& deed) {
    for (auto& quest : caller.user.userQuestInfo.questInfos) {
        auto row = tc_quest::Of(*quest);
        if (!row || !row->Counts(deed.action, deed.target) || Reached(caller.user, *row)) continue;
        Raise(caller, quest, quest->currentValue + std::min(deed.amount, Const::MAX_QUEST_VALUE));
    }
}

void Quests::Measure(Caller& caller) {
    for (auto& quest : caller.user.userQuestInfo.questInfos) {
        if (auto row = tc_quest::Of(*quest))
            Raise(caller, quest, Reached(caller.user, *row).value_or(HeadStart(caller.user, *row)));
    }
}

void Quests::TakeClientCounts(Caller& caller, const ClientSideUpdateInfo& counts) {
    for (auto& count : counts.clientsideQuestUpdateInfos) {
        auto quest = Find(caller.user.userQuestInfo.questInfos, [&](auto& held) {
            return count && held->group_id == count->group_id && held->step == count->step &&
                   held->update_date == count->update_date;
        });
        auto row = quest ? tc_quest::Of(*quest) : nullptr;
        if (row && row->IsClientSide()) Raise(caller, quest, count->currentValue);
    }
}

void Quests::Reset(Caller& caller, eQuestCategory category) {
    for (auto& quest : caller.user.userQuestInfo.questInfos) {
        auto first = TableMgr::Get<tc_quest>(quest->group_id, 1);
        if (first && first->QUEST_CATEGORY == category) StartOver(caller, quest, 1, 0);
    }
}

bool Quests::IsOpen(const Caller& caller, eQuestCategory category) {
    return IsQuestDayOpen(caller.user, category, caller.realm.Today());
}

void Quests::Claim(Caller& caller, const Shared<QuestInfo>& quest) {
    auto row = Require(tc_quest::Of(*quest), eResult::quest_already_rewarded);
    Require(IsOpen(caller, row->QUEST_CATEGORY), eResult::quest_expired_event);
    Require(row->IsComplete(quest->currentValue), eResult::quest_condition_not_complete);
    Hook<QuestClaimed>::Raise(caller, {*row});

    int64_t times = row->Times(quest->currentValue);
    if (row->REPEAT == QuestRepeatType::repeat) {
        StartOver(caller, quest, quest->step, quest->currentValue - times * row->GOAL);
    } else {
        // Achievements keep their count, and each step only has a higher goal.
        bool keeps = row->QUEST_CATEGORY == eQuestCategory::challenge && !Reached(caller.user, *row);
        StartOver(caller, quest, quest->step + 1, keeps ? quest->currentValue : 0);
    }
    caller.Grant(row->Rewards(), times);
    // The quest for completing quests of its own category doesn't count itself.
    if (row->ACTION_TYPE != 특정카테고리퀘스트클리어하기 || row->TARGET != int(row->QUEST_CATEGORY)) {
        caller.Count(특정카테고리퀘스트클리어하기, 1, int(row->QUEST_CATEGORY));
    }
    Measure(caller);
}

int Quests::MainStep(const UserInfo& user) {
    return int(FieldOf(user.userQuestInfo.questInfos, &QuestInfo::step,
                       [](auto& quest) { return quest->group_id == Const::MAIN_QUEST_GROUP_ID; }));
}

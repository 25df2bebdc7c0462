#include "game/ui/progress/PipmarkRules.h"

#include "game/core/app/TimeManager.h"
#include "game/tables/ActivityTables.h"
#include "game/tables/AdTables.h"
#include "game/tables/AttendanceTables.h"
#include "game/tables/ClanTables.h"
#include "game/tables/CollectionTables.h"
#include "game/tables/ConstTables.h"
#include "game/tables/ContentTables.h"
#include "game/tables/EventTables.h"
#include "game/tables/GearTables.h"
#include "game/tables/HeroTables.h"
#include "game/tables/IconTables.h"
#include "game/tables/QuestTables.h"
#include "game/tables/RankTables.h"
#include "game/tables/ShopTables.h"
#include "game/tables/StageTables.h"
#include "game/tables/StatTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/Held.h"
#include "game/userdata/QuestDays.h"
#include "game/userdata/client/NewMarks.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/PlayerInfoExtension.h"
#include "game/userdata/queries/PresetInfoExtension.h"
#include "game/userdata/queries/ResourceInfoExtension.h"
#include "game/userdata/queries/UserInfoExtension.h"

namespace {

using ResourceInfoExtension::GetAmount;
using Unlock = eLimitContentsType;
using enum ePipmarkType;

constexpr ePlayerType heroes[] = {ePlayerType::zoffle, ePlayerType::dorvik, ePlayerType::pelmora, ePlayerType::quillo};

// The data that all rules use, and results that several rules share.
struct Facts {
    explicit Facts(const Records<InGameNoticeInfo>& notices);

    const UserDataManager& data = UserDataManager::I();
    const UserInfoClient& user = *data.userInfo;
    const DateTime now = TimeManager::I().GetServerTime();
    const int64_t unixNow = TimeManager::I().GetUnixServerTime();
    const Records<InGameNoticeInfo>& notices;

    std::vector<eQuestCategory> completeQuests;
    std::vector<std::pair<eEquipSlotType, ePlayerType>> newGear;
};

using Question = std::function<bool(const Facts&)>;

// ---- What many questions have in common ----

bool Has(const auto& list, const auto& element) {
    return std::ranges::find(list, element) != list.end();
}

// Unlike Exists, this calls the condition for every element. That matters for conditions that also clear marks.
bool AnyOfAll(const auto& list, auto condition) {
    return std::ranges::count_if(list, condition) > 0;
}

// An item in use is no longer new, even if the player hasn't seen it in the list.
bool IsNew(eRewardMainType kind, int tid, bool isInUse) {
    if (isInUse) NewMarks::Clear(kind, tid);
    return !isInUse && NewMarks::IsNew(kind, tid);
}

// Without a cost there is no next step.
bool Covers(const auto& owned, const auto& cost) {
    return cost && owned >= *cost;
}

// Whether the player can pay for a number of levels, or for those that are left up to the top.
bool CanBuy(const LevelPrice& price, int level, int batch = 1) {
    return level < price.Top() && GetAmount(price.Resource()) >= price.Cost(level, batch);
}

std::optional<int> Constant(std::string_view key) {
    auto row = TableMgr::Get<tc_const>(key, 0);
    return row ? std::optional(row->VALUE) : std::nullopt;
}

// Returns 0 if the player has no such record yet.
template <class Record>
int LevelOf(const Facts& f, int Record::*level, const auto&... key) {
    auto held = FindHeld<Record>(f.user, key...);
    return held ? (*held).*level : 0;
}

// The attendance board, season pass or event that is running now; null if there is none.
auto Running(const Facts& f, const auto& list, auto isIt) {
    return Find(list, [&](auto& info) { return isIt(*info) && info->start_date <= f.now && f.now <= info->end_date; });
}

Facts::Facts(const Records<InGameNoticeInfo>& notices) : notices(notices) {
    for (auto& quest : user.userQuestInfo.questInfos) {
        auto row = tc_quest::Of(*quest);
        if (row && row->IsComplete(quest->currentValue)) completeQuests.push_back(row->QUEST_CATEGORY);
    }
    for (auto& gear : user.equipmentInfos) {
        auto row = TableMgr::Get<tc_equipment>(gear->tid);
        if (!row) continue;
        auto worn = FindHeld<PlayerEquipmentInfo>(user, row->PLAYER_TYPE);
        bool isWorn = worn && (worn->weapon == gear->tid || worn->cherish == gear->tid);
        if (IsNew(eRewardMainType::equipment, gear->tid, isWorn))
            newGear.emplace_back(row->SLOT_TYPE, row->PLAYER_TYPE);
    }
}

// ---- Heroes and butlers ----

Question NewCardOrBreakLimit(ePlayerType hero) {
    return [=](const Facts& f) {
        auto party = PresetInfoExtension::GetPlayerEquipInfo(f.user, -1);
        return AnyOfAll(f.user.playerInfos, [&](auto& card) {
            auto row = TableMgr::Get<tc_player>(card->tid);
            if (!row || row->TYPE != hero) return false;
            bool isInUse = card->lv > 0 || card->breaklimit > 0 || PlayerInfoExtension::IsEquipPlayer(party, card->tid);
            return IsNew(eRewardMainType::player, card->tid, isInUse) ||
                   Covers(card->count, row->BreakLimitCopies(card->breaklimit));
        });
    };
}

bool NewButler(const Facts& f) {
    auto party = PresetInfoExtension::GetPlayerEquipInfo(f.user, -1);
    return AnyOfAll(f.user.ruzazInfos, [&](auto& butler) {
        bool isInUse = butler->enchant > 0 || PlayerInfoExtension::IsEquipRuzaz(party, butler->tid);
        return IsNew(eRewardMainType::ruzaz, butler->tid, isInUse);
    });
}

bool ButlerBreakLimit(const Facts& f) {
    return Exists(f.user.ruzazInfos, [](auto& butler) {
        auto row = TableMgr::Get<tc_ruzaz>(butler->tid);
        return row && Covers(butler->count, row->BreakLimitCopies(butler->breaklimit));
    });
}

// If the player owns every butler, this stays off.
bool ButlersToCombine(const Facts& f) {
    bool isAnyMissing = false;
    std::map<int, int64_t> copiesByTier;
    for (auto& row : TableMgr::GetAllList<tc_ruzaz>()) {
        auto butler = FindHeld<RuzazInfo>(f.user, row->TID);
        isAnyMissing |= !butler;
        if (butler && !butler->Lock) copiesByTier[row->TIER] += butler->count;
    }
    auto set = Constant("combine_ruzaz_count");
    return isAnyMissing && Exists(TableMgr::GetAllList<tc_ruzaz_combine>(),
                                  [&](auto& chances) { return Covers(copiesByTier[chances->TIER], set); });
}

// ---- Growth ----

bool Training(const Facts& f) {
    int batch = tc_stat_enchant::Batch(f.user.player_enchant_count_type);
    return std::ranges::any_of(heroes, [&](auto hero) {
        return CanBuy(tc_stat_enchant::Price(hero), LevelOf(f, &PlayerEnchantInfo::lv, hero), batch);
    });
}

bool AccountLevel(const Facts& f) {
    return UserInfoExtension::CanLevelUp(f.user);
}

bool StatPoints(const Facts& f) {
    int batch = tc_stat_levelup::Batch(f.user.user_stat_count_type);
    return Exists(TableMgr::GetAllList<tc_stat_levelup>(), [&](auto& row) {
        bool isOpen = row->UNLOCK_TID == 0 || LevelOf(f, &UserStatInfo::lv, row->UNLOCK_TID) >= row->UNLOCK_LV;
        return isOpen && CanBuy(row->Price(), LevelOf(f, &UserStatInfo::lv, row->TID), batch);
    });
}

bool TitleNeverRolled(const Facts& f) {
    auto preset = FindHeld<TitlePreset>(f.user, int(f.user.userTitleInfo.activePresetID));
    return !f.user.userTitleInfo.titleInfos.empty() && preset && preset->statInfos.empty();
}

// Whether a hero's fitness can be raised or, if all are at the maximum, the account can advance.
bool Fitness(const Facts& f) {
    auto& fitness = f.user.userBreakLimitInfo.Value();
    if (!fitness) return false;
    bool allAtTop = true;
    for (auto hero : heroes) {
        auto row = TableMgr::Get<tc_user_break_limit>(fitness->user_break_limit, hero);
        if (!row) continue;
        auto held = Find(fitness->player_infos, [&](auto& info) { return info->type == hero; });
        int level = held ? held->lv : 0;
        if (CanBuy(row->Price(), level)) return true;
        allAtTop &= level >= row->MAX_LV;
    }
    auto next = TableMgr::Get<tc_user_break_limit>(fitness->user_break_limit + 1, ePlayerType::none);
    return allAtTop && next && GetAmount(next->COST_TYPE) >= next->INIT_COST;
}

bool Promotion(const Facts& f) {
    auto next = TableMgr::Get<tc_promotion>(f.user.user_tier + 1);
    return next && f.user.userStageInfo.clear_stage_id >= next->UNLOCK;
}

bool SpacePolice(const Facts& f) {
    BigInteger points = GetAmount(eSubTypeResource::space_police_point);
    return Exists(TableMgr::GetAllList<tc_space_police_stat>(), [&](auto& row) {
        if (!UserInfoExtension::IsOpenSpacePoliceStat(row->STEP)) return false;
        bool canRise = false;
        for (int index = 0; int top : row->STAT_MAX_LEVEL)
            canRise |= LevelOf(f, &SpacePoliceStatInfo::level, row->STEP, index++) < top;
        return canRise && Covers(points, row->Cost(LevelOf(f, &SpacePoliceStepInfo::level, row->STEP)));
    });
}

bool LimitStats(const Facts& f) {
    return std::ranges::any_of(heroes, [&](auto hero) {
        int total = 0;
        for (auto& line : f.user.limitStatInfos) total += line->type == hero ? line->level : 0;
        return Covers(GetAmount(tc_limit_stat_levelup::Resource(hero)), tc_limit_stat_levelup::Cost(total));
    });
}

// ---- The inventory and the profile ----

Question NewGear(eEquipSlotType slot, ePlayerType hero) {
    return [=](const Facts& f) { return Has(f.newGear, std::pair(slot, hero)); };
}

bool OrnamentCopies(const Facts& f) {
    return Exists(f.user.zirevInfos, [](auto& held) { return held->count > 0 && TableMgr::Get<tc_zirev>(held->tid); });
}

bool UnopenedArtifact(const Facts& f) {
    return Exists(f.user.artifactInfos, [](auto& artifact) { return !artifact->open; });
}

bool NewAccessoryOrEnchant(const Facts& f) {
    auto preset = FindHeld<RuzazEquipmentPreset>(f.user, int(f.user.userRuzazEquipmentInfo.activePresetID));
    return AnyOfAll(f.user.ruzazEquipmentInfos, [&](auto& held) {
        auto row = TableMgr::Get<tc_ruzaz_equipment>(held->tid);
        bool isWorn = preset && Exists(preset->equipInfos, [&](auto& worn) { return worn->tid == held->tid; });
        return row && (IsNew(eRewardMainType::ruzaz_equipment, held->tid, isWorn) ||
                       Covers(held->count, row->EnchantCopies(held->enchant)));
    });
}

bool PieceForEmptySlot(const Facts& f) {
    auto preset = FindHeld<EquipPuzzlePiecePresetInfo>(f.user, int(f.user.userPuzzlePieceEquipInfo.activePresetID));
    return preset && Exists(f.user.puzzlePieceInfos, [&](auto& piece) {
               auto row = TableMgr::Get<tc_puzzle_piece>(piece->tid);
               auto isThere = [&](auto& in) { return in->puzzle_tid == row->PUZZLE_TID && in->slot == row->SLOT; };
               return row && !Exists(preset->equipPuzzlePieceInfos, isThere);
           });
}

Question NewProfilePicture(ePlayerIconType type) {
    return [=](const Facts& f) {
        auto& view = f.user.viewInfo;
        int inUse = type == ePlayerIconType::icon ? view.viewPlayerIconTid : view.viewPlayerIconFrameTid;
        return AnyOfAll(f.user.playerIconInfos, [&](auto& held) {
            auto row = TableMgr::Get<tc_player_icon>(held->tid);
            return row && row->TYPE == int(type) && IsNew(eRewardMainType::player_icon, held->tid, held->tid == inUse);
        });
    };
}

// ---- Quests ----

Question QuestDone(eQuestCategory category) {
    return [=](const Facts& f) { return Has(f.completeQuests, category) && IsQuestDayOpen(f.user, category, f.now); };
}

bool BeginnerMilestone(const Facts& f) {
    auto group = Constant("new_user_quest_id");
    auto next = group ? tc_have_resource_event::Next(*group, f.user.haveResourceEventInfos) : nullptr;
    return next && GetAmount(next->NEED_RESOURCE_TYPE) >= next->NEED_VALUE;
}

bool NewbieQuest(const Facts& f) {
    auto& channel = f.data.MyNewbieChannelInfo;
    bool isRacing = channel && f.unixNow < channel->expire_date && !f.user.newbieRankReward;
    return isRacing && Has(f.completeQuests, eQuestCategory::newbie_ranking_quest);
}

bool SpecialQuest(const Facts& f) {
    auto& channel = f.data.MySPRankChannelInfo;
    if (!channel || f.unixNow >= channel->event_expire_date) return false;
    auto race = TableMgr::Get<tc_special_rank>(channel->open_tid);
    return race && Has(f.completeQuests, eQuestCategory(race->QUEST_CATEGORY_ID));
}

// ---- Summons, content modes, rankings and the clan ----

Question SummonReward(eSummonType type) {
    return [=](const Facts& f) {
        auto summons = FindHeld<SummonInfo>(f.user, type);
        return summons && summons->level_reward < summons->level;
    };
}

Question Ticket(eContentType type) {
    return [=](const Facts&) {
        auto mode = TableMgr::Get<tc_content>(type);
        return mode && int(mode->SWEEP_COST_TYPE) > 0 && GetAmount(mode->SWEEP_COST_TYPE) > 0;
    };
}

bool GameCenterReward(const Facts& f) {
    return !f.user.userStageInfo.weekly_gamecenter_reward_flag && f.user.userStageInfo.weekly_gamecenter_stage > 0;
}

template <class Step>
bool IsPlayRewardDue(const auto& record) {
    auto next = TableMgr::Get<Step>(record.rewardedPlayCountStep + 1);
    return next && record.playCount >= next->PLAY_COUNT;
}

bool SeasonTicket(const Facts&) {
    return GetAmount(eSubTypeResource::season_rank_ticket) > 0;
}

bool SeasonReward(const Facts& f) {
    return IsPlayRewardDue<tc_season_rank_play_reward>(f.user.userSeasonRankInfo);
}

bool NewbieReward(const Facts& f) {
    auto& channel = f.data.MyNewbieChannelInfo;
    return channel && !f.user.newbieRankReward && f.unixNow >= channel->expire_date;
}

bool SpecialReward(const Facts& f) {
    auto& channel = f.data.MySPRankChannelInfo;
    return channel && !f.user.specialRankReward && channel->event_expire_date < f.unixNow &&
           f.unixNow < channel->reward_expire_date;
}

Question InClan(Question question) {
    return [=](const Facts& f) { return f.data.MyClanUid > 0 && question(f); };
}

bool ClanDungeonReward(const Facts& f) {
    return LevelOf(f, &ContentInfo::level, eContentType::ClanDungeonStage) > 0 &&
           !f.user.userStageInfo.daily_clandungeon_reward_flag;
}

bool RaidRewardOrPlay(const Facts& f) {
    auto& raid = f.user.userClanRaidInfo;
    return IsPlayRewardDue<tc_clan_raid_play_reward>(raid) ||
           raid.playCount < Constant("clan_raid_play_count").value_or(0);
}

// ---- The lobby's menu ----

// `haveMail` tells that there is new mail until the mailbox has been loaded.
bool UnopenedMail(const Facts& f) {
    auto waits = [&](auto& mail) { return !mail->reward_flag && mail->expire_date > f.unixNow; };
    return f.user.haveMail || Exists(f.data.userMailInfos, waits);
}

Question UnreadNotice(bool ofEvents) {
    return [=](const Facts& f) {
        return Exists(f.notices, [&](auto& notice) {
            return (notice->notice_type == eNoticeType::notice_event) == ofEvents &&
                   !Has(f.user.userMailInfo.rewarded_notice_uid, notice->uid);
        });
    };
}

bool Attendance(const Facts& f) {
    return Exists(f.user.userAttendanceInfos, [&](auto& info) {
        auto board = TableMgr::Get<tc_attendance>(info->attendance_tid);
        auto day = tc_attendance_reward::Next(*info);
        auto isIt = [&](auto& running) { return running.attendance_tid == info->attendance_tid; };
        return board && day && day->CanClaim(*info) &&
               (board->ATTENDANCE_TYPE == eAttendanceType::permanent || Running(f, f.data.attendanceInfos, isIt));
    });
}

bool DailyStageReward(const Facts& f) {
    return !f.user.userStageInfo.daily_stage_reward_flag && f.user.userStageInfo.clear_stage_id > 0;
}

// Whether no butler is away, or an expedition has reached its highest reward.
bool Expedition(const Facts& f) {
    bool isAnyAway = false;
    for (auto& info : f.user.expeditionInfos) {
        auto area = TableMgr::Get<tc_expedition>(info->tid);
        if (!area || !info->start) continue;
        if (f.unixNow - info->start_date >= area->MAX_REWARD_TIME * int64_t(60)) return true;
        isAnyAway = true;
    }
    return !isAnyAway && tc_unlock::IsOpen(Unlock::expedition, f.user);
}

bool Roulette(const Facts& f) {
    auto ads = TableMgr::Get<tc_ad_reward>(eAdRewardType::roulette);
    return ads && ads->ViewsLeft(f.user.adInfos) > 0 && f.user.roulette_time <= f.unixNow;
}

bool StickerToStick(const Facts&) {
    return Exists(TableMgr::GetAllList<tc_sticker_collect_category>(),
                  [](auto& tab) { return PipmarkRules::CheckSticker(tab->CATEGORY); });
}

// ---- Passes, the shop and events ----

bool SeasonPass(const Facts& f) {
    return Exists(f.user.userSeasonPassInfos, [&](auto& info) {
        auto pass = TableMgr::Get<tc_season_pass>(info->pass_tid);
        auto isIt = [&](auto& running) { return running.pass_tid == info->pass_tid; };
        return pass && (pass->PASS_TYPE != eSeasonPassType::fixed_date || Running(f, f.data.seasonPassInfos, isIt)) &&
               PipmarkRules::CheckSeasonPass(info->pass_tid);
    });
}

bool FreePackage(const Facts& f) {
    auto id = TableMgr::Get<tc_const_string>("free_package_product_id", 0);
    auto package = id ? TableMgr::Get<tc_shop_billing>(id->VALUE) : nullptr;
    return package && package->Bought(f.user.buyLimitInfos) == 0;
}

bool UnseenStagePackage(const Facts& f) {
    return Exists(TableMgr::GetAllList<tc_shop_billing>(), [&](auto& package) {
        return package->NEED_STAGE_ID > 0 && !package->IsStageLocked(f.user.userStageInfo.clear_stage_id) &&
               !Has(f.user.pipmarkProductIds, package->PRODUCT_ID);
    });
}

bool UnseenMonthlyPackages(const Facts& f) {
    std::chrono::seconds seen(f.user.monthlyPackageCategoryOpenDate);
    return seen.count() <= 0 || DateTime(seen).YearMonthDay().month() != f.now.YearMonthDay().month();
}

bool AdShopGoods(const Facts& f) {
    return Exists(TableMgr::GetAllList<tc_shop>(), [&](auto& goods) {
        return goods->CATEGORY == eShopCategory::ad_shop && tc_unlock::IsOpen(goods->CONTENT_TYPE, f.user) &&
               goods->Bought(f.user.buyLimitInfos) < goods->BUY_LIMIT && goods->IsStepOpen(f.user.buyLimitInfos) &&
               GetAmount(goods->COST_RESOURCE_TYPE) >= goods->Cost(1);
    });
}

Shared<FixedTimeEventInfo> RunningEvent(const Facts& f, eFixedTimeEventType type) {
    return Running(f, f.data.fixedTimeEventInfos, [&](auto& event) { return event.eventType == type; });
}

bool CanPlayEvent(const Facts& f, eFixedTimeEventType type, std::optional<int> cost) {
    auto event = RunningEvent(f, type);
    return event && cost > 0 && GetAmount(event->GetResourceTypeByEventType()) >= *cost;
}

bool MarbleRoll(const Facts& f) {
    return CanPlayEvent(f, eFixedTimeEventType::marble, Constant("fixed_time_event_marble_cost"));
}

// Coins are useless once all prizes have been won.
bool LotteryDraw(const Facts& f) {
    constexpr auto type = eFixedTimeEventType::randomSummon;
    auto isLeft = [&](auto& prize) { return prize->Left(f.user.userFixedTimeEventInfo.summonLimitInfos) > 0; };
    return CanPlayEvent(f, type, Constant("fixed_time_event_summon_cost")) &&
           Exists(TableMgr::GetList<tc_event_random_shop>(RunningEvent(f, type)->shop_category), isLeft);
}

bool CardStageEntry(const Facts& f) {
    return CanPlayEvent(f, eFixedTimeEventType::zedadaCard, 1);
}

bool MarbleMilestone(const Facts& f) {
    auto& board = f.user.userFixedTimeEventInfo.marbleInfo;
    auto isDue = [&](auto& row) {
        return row->GetKind() != tc_marble_event_reward::Kind::Square && row->IsReached(board) &&
               !row->IsReceived(board);
    };
    return RunningEvent(f, eFixedTimeEventType::marble) &&
           Exists(TableMgr::GetAllList<tc_marble_event_reward>(), isDue);
}

// The event's shop_category selects its group of quests.
bool TreasureQuest(const Facts& f) {
    auto hunt = RunningEvent(f, eFixedTimeEventType::treasure);
    return hunt && Has(f.completeQuests, eQuestCategory(int(eQuestCategory::treasure_quest) + hunt->shop_category));
}

// ---- The tables. A badge is lit if any of its rules applies. Rules of locked contents are ignored ----

struct Rule {
    ePipmarkType badge;
    Question waits;
    Unlock content = Unlock::none;
};

const Rule rules[] = {
    {player_zoffle, NewCardOrBreakLimit(ePlayerType::zoffle)},
    {player_dorvik, NewCardOrBreakLimit(ePlayerType::dorvik)},
    {player_pelmora, NewCardOrBreakLimit(ePlayerType::pelmora)},
    {player_quillo, NewCardOrBreakLimit(ePlayerType::quillo)},
    {player_ruzaz, NewButler},
    {ruzaz_combine, ButlersToCombine, Unlock::ruzaz},
    {ruzaz_breaklimit, ButlerBreakLimit},

    {growth_playerlevelup, Training},
    {growth_userlevelup, AccountLevel, Unlock::level_growth},
    {growth_userlevelup, StatPoints, Unlock::level_growth},
    {growth_title, TitleNeverRolled, Unlock::title},
    {growth_fitness, Fitness, Unlock::fitness},
    {growth_promotion, Promotion, Unlock::promotion},
    {growth_space_police, SpacePolice, Unlock::spacepolice},
    {growth_limit, LimitStats, Unlock::limit_dungeon},

    {inventory_weapon_zoffle, NewGear(eEquipSlotType::weapon, ePlayerType::zoffle)},
    {inventory_weapon_dorvik, NewGear(eEquipSlotType::weapon, ePlayerType::dorvik)},
    {inventory_weapon_pelmora, NewGear(eEquipSlotType::weapon, ePlayerType::pelmora)},
    {inventory_weapon_quillo, NewGear(eEquipSlotType::weapon, ePlayerType::quillo)},
    {inventory_cherish_zoffle, NewGear(eEquipSlotType::cherish, ePlayerType::zoffle)},
    {inventory_cherish_dorvik, NewGear(eEquipSlotType::cherish, ePlayerType::dorvik)},
    {inventory_cherish_pelmora, NewGear(eEquipSlotType::cherish, ePlayerType::pelmora)},
    {inventory_cherish_quillo, NewGear(eEquipSlotType::cherish, ePlayerType::quillo)},
    {inventory_zirev, OrnamentCopies},
    {inventory_artifact, UnopenedArtifact, Unlock::artifact},
    {inventory_ruzaz_equipment, NewAccessoryOrEnchant},
    {puzzle, PieceForEmptySlot, Unlock::puzzle},
    {userinfo_player_icon, NewProfilePicture(ePlayerIconType::icon)},
    {userinfo_player_icon_frame, NewProfilePicture(ePlayerIconType::frame)},

    {lobby_quest_daily, QuestDone(eQuestCategory::daily)},
    {lobby_quest_repeat, QuestDone(eQuestCategory::repeat)},
    {lobby_quest_challenge, QuestDone(eQuestCategory::challenge)},
    {newbie_ranking_quest, NewbieQuest},
    {special_ranking_quest, SpecialQuest},
    {new_user_quest_all, BeginnerMilestone},
    {new_user_quest_1, QuestDone(eQuestCategory::new_user_daily_open_1)},
    {new_user_quest_2, QuestDone(eQuestCategory::new_user_daily_open_2)},
    {new_user_quest_3, QuestDone(eQuestCategory::new_user_daily_open_3)},
    {new_user_quest_4, QuestDone(eQuestCategory::new_user_daily_open_4)},
    {new_user_quest_5, QuestDone(eQuestCategory::new_user_daily_open_5)},
    {new_user_quest_6, QuestDone(eQuestCategory::new_user_daily_open_6)},
    {new_user_quest_7, QuestDone(eQuestCategory::new_user_daily_open_7)},
    {return_user_quest_1, QuestDone(eQuestCategory::return_user_daily_open_1)},
    {return_user_quest_2, QuestDone(eQuestCategory::return_user_daily_open_2)},
    {return_user_quest_3, QuestDone(eQuestCategory::return_user_daily_open_3)},
    {return_user_quest_4, QuestDone(eQuestCategory::return_user_daily_open_4)},
    {return_user_quest_5, QuestDone(eQuestCategory::return_user_daily_open_5)},
    {return_user_quest_6, QuestDone(eQuestCategory::return_user_daily_open_6)},
    {return_user_quest_7, QuestDone(eQuestCategory::return_user_daily_open_7)},
    {return_user_quest_8, QuestDone(eQuestCategory::return_user_daily_open_8)},
    {return_user_quest_9, QuestDone(eQuestCategory::return_user_daily_open_9)},
    {return_user_quest_10, QuestDone(eQuestCategory::return_user_daily_open_10)},

    {summon_player, SummonReward(eSummonType::player)},
    {summon_weapon, SummonReward(eSummonType::weapon)},
    {summon_cherish, SummonReward(eSummonType::cherish)},
    {summon_zirev, SummonReward(eSummonType::zirev)},
    {summon_ruzaz, SummonReward(eSummonType::ruzaz)},
    {summon_ruzaz_equipment, SummonReward(eSummonType::ruzaz_equipment)},

    {content_bank, Ticket(eContentType::RazizBankStage), Unlock::contents_1},
    {content_jj, Ticket(eContentType::JJMedicineStage), Unlock::contents_2},
    {content_express, Ticket(eContentType::ZazodaExpressStage), Unlock::contents_3},
    {content_zirev, Ticket(eContentType::ZirevBigBossStage), Unlock::contents_4},
    {content_space_police, Ticket(eContentType::SpacePoliceStage), Unlock::spacepolice},
    {content_puzzle, Ticket(eContentType::PuzzleStage), Unlock::puzzle},
    {content_limit, Ticket(eContentType::LimitDungeonZoffle), Unlock::limit_dungeon},
    {content_demolition, GameCenterReward, Unlock::contents_3},
    {season_rank_ticket, SeasonTicket},
    {season_rank_reward, SeasonReward},
    {newbie_ranking_reward, NewbieReward},
    {special_ranking_reward, SpecialReward},
    {clan_quest, InClan(QuestDone(eQuestCategory::clanQuest)), Unlock::clan},
    {clan_dungeon, InClan(ClanDungeonReward), Unlock::clan},
    {clan_raid, InClan(RaidRewardOrPlay)},

    {mail, UnopenedMail},
    {ingame_notice, UnreadNotice(false)},
    {ingame_event, UnreadNotice(true)},
    {attendance, Attendance, Unlock::character},
    {daily_stage_reward, DailyStageReward},
    {expedition, Expedition},
    {roulette, Roulette},
    {sticker, StickerToStick, Unlock::sticker},

    {season_pass, SeasonPass},
    {active_free_package, FreePackage},
    {shop_stage_lock_package, UnseenStagePackage},
    {monthly_package, UnseenMonthlyPackages},
    {ad_shop, AdShopGoods},
    {fixed_time_event_marble, MarbleRoll},
    {fixed_time_event_marble, MarbleMilestone},
    {fixed_time_event_summon, LotteryDraw},
    {fixed_time_event_zedada, CardStageEntry},
    {fixed_time_event_treasure, TreasureQuest},
};

struct Sum {
    ePipmarkType badge;
    std::vector<ePipmarkType> parts;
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
    auto counts = [&](auto& line) { return !isLit(line.badge) && tc_unlock::IsOpen(line.content, facts.user); };
    for (auto& rule : rules) {
        if (counts(rule) && rule.waits(facts)) lit.push_back(rule.badge);
    }
    for (auto& sum : sums) {
        if (counts(sum) && Exists(sum.parts, isLit)) lit.push_back(sum.badge);
    }
    return lit;
}

bool PipmarkRules::CheckSeasonPass(int pass_tid) {
    auto& user = User();
    auto info = FindHeld<UserSeasonPassInfo>(user, pass_tid);
    if (!info) return false;
    for (int step = 1; auto row = TableMgr::Get<tc_season_pass_reward>(pass_tid, step); ++step) {
        if (row->CanClaim(*info, user.billingInfo, true) || row->CanClaim(*info, user.billingInfo, false)) return true;
    }
    return false;
}

bool PipmarkRules::CheckSticker(int category) {
    auto& user = User();
    return Exists(TableMgr::GetAllList<tc_sticker_collect>(), [&](auto& page) {
        if (page->CATEGORY != category) return false;
        auto stuck = FindHeld<StickerCollectInfo>(user, page->TID);
        return Exists(page->STICKER, [&](int tid) {
            auto held = FindHeld<StickerInfo>(user, tid);
            return held && held->count > 0 && !(stuck && Has(stuck->stickers, tid));
        });
    });
}

void PipmarkRules::CheckStageLockPackage(const tc_shop_billing& package) {
    auto& seen = User().pipmarkProductIds;
    if (Has(seen, package.PRODUCT_ID)) return;
    seen.push_back(package.PRODUCT_ID);
    UserState::MarkChanged();
}

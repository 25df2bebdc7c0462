// Claiming quests, and the refresh at midnight for clients that stay signed in.
#include "game/records/calls/QuestCalls.h"

#include "server/Calls.h"
#include "server/Quests.h"

static GetQuestInfoRes GetQuestInfo(Caller& caller, const GetQuestInfoReq&) {
    return {.questInfos = caller.user.userQuestInfo.questInfos};
}

// Watching an advertisement pays a claimed daily quest a second time.
static void ClaimAgain(Caller& caller, const QuestInfo& quest, const QuestRewardReq& request) {
    auto& row = Row<tc_quest>(quest.group_id, request.step);
    auto purpose = Require(row.AdPurpose(), eResult::invalid_request);
    Require(quest.step > request.step, eResult::quest_condition_not_complete);
    caller.WatchAd(*purpose, request.use_ticket);
    caller.Grant(row.Rewards());
}

static QuestRewardRes QuestReward(Caller& caller, const QuestRewardReq& request) {
    auto quest = Require(FindHeld<QuestInfo>(caller.user, request.quest_groupid), eResult::quest_invalid_group_id);
    Quests::TakeClientCounts(caller, request.clientSideUpdateInfo);
    if (request.use_ads) {
        ClaimAgain(caller, *quest, request);
    } else {
        // On this result the client fetches its quests again. It may have missed a reply or the new day.
        Require(quest->step == request.step, eResult::quest_refresh);
        Quests::Claim(caller, quest);
    }
    QuestRewardRes reply;
    Hook<Replying<QuestRewardRes>>::Raise(caller, {reply});
    reply.retention_package_free_start_time = caller.user.billingInfo.retention_package_free_start_time;
    reply.new_user_quest_start_date = caller.user.userQuestInfo.new_user_quest_start_date;
    return reply;
}

static QuestRewardAllRes QuestRewardAll(Caller& caller, const QuestRewardAllReq& request) {
    Quests::TakeClientCounts(caller, request.clientSideUpdateInfo);
    auto isDue = [&](auto& quest) {
        auto row = tc_quest::Of(*quest);
        if (!row || !row->IsComplete(quest->currentValue) || !Quests::IsOpen(caller, row->QUEST_CATEGORY)) return false;
        if (request.targetCategory == eQuestCategory::none) return row->IsInLobby();
        return row->QUEST_CATEGORY == request.targetCategory && row->QUEST_CATEGORY != eQuestCategory::main;
    };
    auto& quests = caller.user.userQuestInfo.questInfos;
    Require(Exists(quests, isDue), eResult::not_have_reward);
    // A claim may complete further quests, so this goes on until none is left.
    while (auto quest = Find(quests, isDue)) Quests::Claim(caller, quest);
    return {};
}

static ClientSideQuestUpdateRes ClientSideQuestUpdate(Caller& caller, const ClientSideQuestUpdateReq& request) {
    Require(tc_quest::IsClientSide(request.actionType) && request.value > 0, eResult::invalid_request_not_show_popup);
    caller.Count(request.actionType, request.value, request.target);
    return {.success = !caller.questUpdateInfo.updateQuestInfos.empty()};
}

// This call names an account instead of a session, so anybody could use it to advance any player.
static ClearMainQuestRes ClearMainQuest(Realm&, const ClearMainQuestReq&) {
    throw Refusal{eResult::invalid_request};
}

// Every call begins the new day if it is due, so this one only reports the state.
static MidnightRefreshRes MidnightRefresh(Caller& caller, const MidnightRefreshReq&) {
    auto& user = caller.user;
    MidnightRefreshRes reply{
        .serverUnixTime = caller.realm.Now(),
        .resourceInfos = user.resourceInfos,
        .buyLimitInfos = user.buyLimitInfos,
        .questInfos = user.userQuestInfo.questInfos,
        .summonInfos = user.summonInfos,
        .contentInfos = user.contentInfos,
        .adInfos = user.adInfos,
        .userAttendanceInfos = user.userAttendanceInfos,
        .userSeasonPassInfos = user.userSeasonPassInfos,
        .billingInfo = std::make_shared<BillingInfo>(user.billingInfo),
        .daily_clandungeon_reward_flag = user.userStageInfo.daily_clandungeon_reward_flag,
        .weekly_clan_raid_reward_flag = user.userClanRaidInfo.weekly_clan_raid_reward_flag,
    };
    Hook<Replying<MidnightRefreshRes>>::Raise(caller, {reply});
    return reply;
}

static const Calls calls{GetQuestInfo,          QuestReward,    QuestRewardAll,
                         ClientSideQuestUpdate, ClearMainQuest, MidnightRefresh};

// Expeditions: butlers are sent to an area and bring back rewards.
#include "game/records/calls/RewardCalls.h"
#include "game/tables/ActivityTables.h"
#include "game/userdata/Held.h"
#include "server/Calls.h"

namespace {

// ---- Setting out ----

bool IsAway(const UserInfo& user, int butler) {
    return Exists(user.expeditionInfos,
                  [&](auto& info) { return info->start && std::ranges::count(info->ruzazInfos, butler) > 0; });
}

// Why these butlers can't be sent to this area; `success` if they can.
eResult Hindrance(const UserInfo& user, const tc_expedition& area, const std::vector<int>& butlers) {
    if (!area.IsOpen(user.userStageInfo.clear_stage_id)) return eResult::not_clear_stage;
    auto info = FindHeld<ExpeditionInfo>(user, area.TID);
    if (info && info->start) return eResult::already_expedition_area;
    if (std::ssize(butlers) != area.MEMBER) return eResult::invalid_expedition;
    for (int butler : butlers) {
        if (!FindHeld<RuzazInfo>(user, butler)) return eResult::not_have_ruzaz;
        if (IsAway(user, butler) || std::ranges::count(butlers, butler) > 1) return eResult::already_expedition_ruzaz;
    }
    return eResult::success;
}

Shared<ExpeditionInfo> SetOut(Caller& caller, const tc_expedition& area, std::vector<int> butlers) {
    auto info = HeldOrNew<ExpeditionInfo>(caller.user, area.TID);
    *info = {.tid = area.TID, .ruzazInfos = std::move(butlers), .start_date = caller.realm.Now(), .start = true};
    caller.Count(eQuestActionType::탐험보내기);
    return info;
}

StartExpeditionRes StartExpedition(Caller& caller, const StartExpeditionReq& request) {
    auto& area = Row<tc_expedition>(request.tid);
    eResult hindrance = Hindrance(caller.user, area, request.ruzazInfos);
    Require(hindrance == eResult::success, hindrance);
    return {.expeditionInfo = SetOut(caller, area, request.ruzazInfos)};
}

// Starts the expedition if possible, and adds it to `started`.
void TryToSetOut(Caller& caller, const tc_expedition& area, const std::vector<int>& butlers,
                 std::optional<Records<ExpeditionInfo>>& started) {
    if (Hindrance(caller.user, area, butlers) != eResult::success) return;
    if (!started) started.emplace();
    started->push_back(SetOut(caller, area, butlers));
}

// Later areas pay better, so they choose their butlers first. Butlers who earn the area's bonus are preferred.
AutoStartExpeditionAllRes AutoStartExpeditionAll(Caller& caller, const AutoStartExpeditionAllReq&) {
    AutoStartExpeditionAllRes reply;
    auto areas = TableMgr::GetAllList<tc_expedition>();
    for (size_t i = areas.size(); i-- > 0;) {
        auto& area = *areas[i];
        std::vector<int> butlers;
        for (auto& butler : caller.user.ruzazInfos) {
            if (!IsAway(caller.user, butler->tid)) butlers.push_back(butler->tid);
        }
        std::ranges::stable_partition(butlers, [&](int butler) { return area.Bonus({butler}) > 0; });
        butlers.resize(std::min(butlers.size(), size_t(area.MEMBER)));
        TryToSetOut(caller, area, butlers, reply.expeditionInfos);
    }
    return reply;
}

// Sends the same butlers as last time. A butler who has been to several areas goes to the latest of them.
StartExpeditionAllRes StartExpeditionAll(Caller& caller, const StartExpeditionAllReq&) {
    StartExpeditionAllRes reply;
    auto infos = caller.user.expeditionInfos;
    std::ranges::stable_sort(infos, std::greater(), &ExpeditionInfo::start_date);
    for (auto& info : infos) {
        if (auto area = TableMgr::Get<tc_expedition>(info->tid))
            TryToSetOut(caller, *area, info->ruzazInfos, reply.expeditionInfos);
    }
    return reply;
}

// ---- Coming back ----

// What the latest expedition to an area has brought. It is kept so that an advertisement can grant the same again.
struct ExpeditionYield {
    int tid = 0;
    std::vector<RewardInfo> rewards;
    RECORD(ExpeditionYield, tid, rewards)
};
struct ExpeditionYields {
    static constexpr bool canBeginAnew = true;
    Records<ExpeditionYield> areas;
    RECORD(ExpeditionYields, areas)
};

std::vector<RewardInfo>& YieldOf(Caller& caller, int area) {
    return FindOrAdd(caller.Own<ExpeditionYields>().areas, [=](auto& yield) { return yield->tid == area; }, {area})
        ->rewards;
}

std::vector<RewardInfo> DrawYield(Caller& caller, const ExpeditionInfo& info) {
    auto& area = Row<tc_expedition>(info.tid);
    auto yield = area.Yield(info.reward_count, info.ruzazInfos);
    auto chances = area.IntervalRewards();
    std::erase_if(chances, [](auto& reward) { return reward.main_type == 0; });
    for (int64_t draws = chances.empty() ? 0 : area.Draws(info.reward_count); draws > 0; --draws) {
        auto& drawn = chances[size_t(caller.realm.Roll(std::ssize(chances)))];
        // Boxes are opened here, because a second opening would give something else.
        bool isBox = drawn.main_type == int(eRewardMainType::random_box);
        for (int64_t boxes = isBox ? drawn.GetValue().ToInt64() : 0; boxes > 0; --boxes)
            yield.push_back(caller.DrawFromBox(drawn.sub_type));
        if (!isBox) yield.push_back(drawn);
    }
    return yield;
}

// Ends the expedition. `reward_count` goes back to 0 once an advertisement has granted the same again.
void ComeBack(Caller& caller, ExpeditionInfo& info) {
    info.start = false;
    info.reward_count = Row<tc_expedition>(info.tid).Periods(caller.realm.Now() - info.start_date);
    caller.Grant(YieldOf(caller, info.tid) = DrawYield(caller, info));
    caller.Count(eQuestActionType::특정시간탐험보상받기, info.reward_count * tc_expedition::periodMinutes);
}

// Returns false if there is nothing to grant again.
bool GrantAgain(Caller& caller, ExpeditionInfo& info) {
    if (info.reward_count == 0) return false;
    caller.Grant(std::exchange(YieldOf(caller, info.tid), {}));
    info.reward_count = 0;
    return true;
}

RewardExpeditionRes RewardExpedition(Caller& caller, const RewardExpeditionReq& request) {
    auto info = Require(FindHeld<ExpeditionInfo>(caller.user, request.tid), eResult::invalid_expedition);
    if (request.use_ads) {
        caller.WatchAd(eAdRewardType::expedition_reward, request.use_ticket);
        Require(GrantAgain(caller, *info), eResult::not_have_reward);
    } else {
        Require(info->start, eResult::invalid_expedition);
        ComeBack(caller, *info);
    }
    return {.expeditionInfo = info};
}

RewardExpeditionAllRes RewardExpeditionAll(Caller& caller, const RewardExpeditionAllReq& request) {
    auto& infos = caller.user.expeditionInfos;
    if (request.use_ads) {
        caller.WatchAd(eAdRewardType::expedition_reward, request.use_ticket);
        int granted = 0;
        for (auto& info : infos) granted += GrantAgain(caller, *info);
        Require(granted > 0, eResult::not_have_reward);
    } else {
        Require(Exists(infos, [](auto& info) { return info->start; }), eResult::invalid_expedition);
        for (auto& info : infos) {
            // An advertisement watched after this claim repeats only this claim, not earlier ones.
            info->reward_count = 0;
            if (info->start) ComeBack(caller, *info);
        }
    }
    return {.expeditionInfos = infos};
}

const Calls calls{StartExpedition, AutoStartExpeditionAll, StartExpeditionAll, RewardExpedition, RewardExpeditionAll};

}  // namespace

// Rewards that come with time: attendance, passes, expeditions, idle hours, the roulette and buffs. `use_ads` claims what
// an advertisement pays; with `use_ticket` the advertisement was skipped.
#pragma once

#include "game/net/Sent.h"
#include "game/records/calls/RewardCalls.h"

namespace Network {

// ---- What runs for a time ----

// Learns which boards, passes, events and notices run; the server's clock asks every five minutes.
Sent<EventCheckTimerRes> SendEventCheckTimer(eTimerType type);
Sent<GetAttendanceInfoRes> SendGetAttendanceInfo();
Sent<AttendanceRewardRes> SendAttendanceReward(int attendance_tid, int reward_step, bool use_ads, bool use_ticket);
Sent<GetSeasonPassInfoRes> SendGetSeasonPassInfo();
Sent<SeasonPassRewardRes> SendSeasonPassReward(int pass_tid, int target_reward_step, bool isFree);
Sent<SeasonPassRewardRes> SendSeasonPassRewardAll(int pass_tid);
Sent<RewardHaveResourceEventRes> SendRewardHaveResourceEvent(int group_id, int step);

// ---- Expeditions ----

Sent<StartExpeditionRes> SendStartExpedition(int tid, const std::vector<int>& ruzazInfos);
// Ends the expedition and claims what it earned; with `use_ads`, claims that once more.
Sent<RewardExpeditionRes> SendRewardExpedition(int tid, bool use_ads, bool use_ticket);
Sent<RewardExpeditionAllRes> SendRewardExpeditionAll(bool use_ads, bool use_ticket);
// The server chooses areas and butlers.
Sent<AutoStartExpeditionAllRes> SendAutoStartExpeditionAll();
// Sends the butlers who went last.
Sent<StartExpeditionAllRes> SendReStartExpeditionAll();

// ---- Idle hours, roulette and buffs ----

// Claims the idle reward a second time, for an ad.
Sent<IdleRewardRes> SendIdleReward(bool use_ticket);
// Spins the roulette. The wheel shows the prize once it has stopped.
Sent<RouletteRes> SendRoulette(bool use_ticket);
// Starts the buff, or lets it run longer.
Sent<ActiveAdBuffRes> SendActiveAdBuff(int buff_tid, bool use_ticket);
Sent<GetTodayHottimeBuffRes> SendGetTodayHottimeBuff();

}  // namespace Network

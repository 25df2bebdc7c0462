#include "game/net/DailyRefresh.h"

#include "game/core/app/AppLinks.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/app/TimeManager.h"
#include "game/net/NetLinks.h"
#include "game/net/RankCalls.h"
#include "game/net/ServerCall.h"
#include "game/net/Session.h"
#include "game/userdata/Merge.h"
#include "game/userdata/SocialWeek.h"
#include "game/userdata/StageDay.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/util/UtiltyHelper.h"

namespace Network {

// The clock repeats this call every ten seconds until the new day has begun. This is the session in which the player
// has already been told why it failed.
static Life told;

// Resets the daily and weekly fields that the reply doesn't contain, unless a login on the same day has done so.
static void RenewUnsentFields(UserInfoClient& user) {
    DateTime today = TimeManager::I().GetServerTime();
    DateTime last = std::exchange(Session::I().refreshedAt, today);
    if (last.Date() == today.Date()) return;
    // The device may have been asleep on Monday, so this compares the weeks.
    bool isNewWeek = UtiltyHelper::SelectWeeks(today) != UtiltyHelper::SelectWeeks(last);
    if (isNewWeek) RenewSocialWeek(user, today);
    RenewStageRewards(user, isNewWeek);
}

static void TakeNewDay(const MidnightRefreshRes& res) {
    told = {};
    if (res.serverUnixTime > 0) TimeManager::I().SetTimeManager(res.serverUnixTime);
    Merge(res.resourceInfos, res.buyLimitInfos, res.questInfos, res.summonInfos, res.userAttendanceInfos,
          res.userSeasonPassInfos, res.billingInfo, res.contentInfos, res.adInfos);
    auto& user = User();
    RenewUnsentFields(user);
    user.userStageInfo.daily_clandungeon_reward_flag = res.daily_clandungeon_reward_flag;
    user.userClanRaidInfo.weekly_clan_raid_reward_flag = res.weekly_clan_raid_reward_flag;
    if (res.have_mail_pipmark) user.haveMail = true;
    // A season of the boss raid may have ended or begun, which the reply doesn't tell.
    SendGetMySeasonRankInfo(true);
    GlobalEvent::MidnightRefreshCallback();
    NetLinks::ShowNotices();
    AppManager::I().SendAppsFlyerLoginEvent();
}

Sent<MidnightRefreshRes> SendMidnightRefresh(int64_t cur_client_unixtime) {
    Call<MidnightRefreshReq, MidnightRefreshRes> call({.cur_client_unixtime = cur_client_unixtime});
    call.retry = 300ms;
    call.background = true;
    call.toldBefore = told.Goes();
    call.success = TakeNewDay;
    call.refused = [](auto& res) {
        told = Session::I().calls.GetLife();
        if (res.serverUnixTime > 0) TimeManager::I().Correct(res.serverUnixTime);
    };
    return call.Send();
}

[[maybe_unused]] static const bool joined =
    AppLinks::SendMidnightRefresh.Answer([](int64_t unixTime, Callback<> onSuccess, Callback<> onFailed) {
        SendMidnightRefresh(unixTime).Then(onSuccess).Else(onFailed);
    });

}  // namespace Network

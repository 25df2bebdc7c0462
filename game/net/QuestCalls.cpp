/*
 * Sends the quest requests and brings their replies into the player's held data. A single claim
 * runs through TakeQuestReward, which merges the reply, shows the reward and then calls
 * AnnounceClaim, whose checks rely on the merged quest state. Claiming a whole category merges and
 * shows the reward but announces no step. When a claim is refused because the quests are out of
 * date, or a category's reply is lost, SendGetQuestInfo fetches them again.
 */
#include "game/net/QuestCalls.h"

#include "engine/time/Clock.h"
#include "game/core/app/AppVersion.h"
#include "game/core/ui/UILinks.h"
#include "game/net/ArenaCalls.h"
#include "game/net/NetLinks.h"
#include "game/net/ServerCall.h"
#include "game/net/Session.h"
#include "game/tables/ConstTables.h"
#include "game/tables/QuestTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/Held.h"
#include "game/userdata/Merge.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/util/Const.h"
#include "game/util/UtiltyHelper.h"

namespace Network {

Sent<GetQuestInfoRes> SendGetQuestInfo() {
    Call<GetQuestInfoReq, GetQuestInfoRes> call({}, {.unguarded = true, .changesPlayer = true});
    call.retry = 600ms;
    call.retryUnanswered = 2000ms;
    call.success = [](auto& res) { Merge(res.questInfos); };
    return call.Send();
}

// Asks at one step of the main quest, and after that whenever the player has been signed in for five minutes, until the
// player answers.
static bool IsTimeForReview(const UserInfoClient& user) {
    auto row = TableMgr::Get<tc_const>("review_open_main_quest", 0);
    auto main = FindHeld<QuestInfo>(user, Const::MAIN_QUEST_GROUP_ID);
    // Without the table row or a held main quest there is no step to compare, so nobody is asked.
    if (!row || !main || user.review || AppVersion::Vender() == VenderType::OneStore) return false;
    int64_t now = UtiltyHelper::ConvertToUnixTimestamp(DateTime::Local(Clock::I().Date()));
    // With VALUE 10, a player at step 10 is asked at once. One at step 12 who signed in at second
    // 1000 is asked from second 1300 on, and one at step 9 not at all.
    return row->VALUE == main->step || (row->VALUE < main->step && now - user.now_login_date >= 300);
}

static void OpenArenaAt(int step) {
    auto unlock = TableMgr::Get<tc_unlock>(eLimitContentsType::pvp);
    // Only the claim of exactly the unlocking step opens the arena. An `open_step` other than 0
    // means that it has been opened already.
    if (!unlock || step != unlock->UNLOCK_VALUE || User().pvpInfo.open_step != 0) return;
    NetLinks::AnnounceArena();
    SendOpenPvp(1);
}

void AnnounceClaim(int group, int step) {
    if (group == Const::MAIN_QUEST_GROUP_ID) {
        // Holds the step after the claimed one: claiming step 7 stores 8.
        Session::I().announcedStep = step + 1;
        OpenArenaAt(step);
    }
    // Runs for claims in other groups too. It judges by the held main quest, so the claim's reply
    // must be merged before.
    if (IsTimeForReview(User())) NetLinks::AskForReview();
    NetLinks::QuestClaimed();
}

static void TakeQuestReward(const QuestRewardRes& res, int group, int step) {
    auto& data = UserDataManager::I();
    auto& user = *data.userInfo;
    Merge(res.resourceInfos, res.adInfo, res.questUpdateInfo, res.rewardResult, res.newBV);
    user.billingInfo.retention_package_free_start_time = res.retention_package_free_start_time;
    user.userQuestInfo.new_user_quest_start_date = res.new_user_quest_start_date;
    // Only the first channel is taken. While one is held, a later reply neither replaces it nor
    // announces the ranking again.
    if (res.myNewbieChannelInfo && !data.MyNewbieChannelInfo) {
        data.MyNewbieChannelInfo = res.myNewbieChannelInfo;
        NetLinks::AnnounceNewbieRanking();
    }
    if (res.mySPRankChannelInfo && !data.MySPRankChannelInfo) data.MySPRankChannelInfo = res.mySPRankChannelInfo;
    NetLinks::ShowRewardResult(res.rewardResult);
    AnnounceClaim(group, step);
}

Sent<QuestRewardRes> SendQuestReward(int quest_groupid, int step, bool use_ads, bool use_ticket) {
    Call<QuestRewardReq, QuestRewardRes> call(
        {.quest_groupid = quest_groupid, .step = step, .use_ads = use_ads, .use_ticket = use_ticket});
    // The group and step are captured by value, because the reply arrives after this function has
    // returned.
    call.success = [=](auto& res) { TakeQuestReward(res, quest_groupid, step); };
    // The player can claim again once the quests are up to date.
    call.refused = [](auto& res) {
        if (res.result == eResult::tran_error_retry || res.result == eResult::quest_refresh) SendGetQuestInfo();
    };
    return call.Send();
}

Sent<QuestRewardAllRes> SendQuestRewardAll(eQuestCategory questCategory) {
    Call<QuestRewardAllReq, QuestRewardAllRes> call({.targetCategory = questCategory});
    call.success = [](auto& res) {
        Merge(res.questUpdateInfo, res.rewardResult);
        NetLinks::ShowRewardResult(res.rewardResult);
    };
    // Without a reply the client can't tell whether the rewards were granted, so the quests are
    // fetched to find out.
    call.broken = [] {
        TellOfNoReply();
        SendGetQuestInfo();
    };
    return call.Send();
}

Sent<ClientSideQuestUpdateRes> SendClientSideQuestUpdate(eQuestActionType actionType, int target, int64_t value) {
    Call<ClientSideQuestUpdateReq, ClientSideQuestUpdateRes> call(
        {.actionType = actionType, .target = target, .value = value});
    call.background = true;
    call.success = [](auto& res) { Merge(res.questUpdateInfo); };
    return call.Send();
}

Sent<ClearMainQuestRes> SendClearMainQuest() {
    Call<ClearMainQuestReq, ClearMainQuestRes> call({.uid = User().uid});
    call.success = [](auto& res) { Merge(res.updateInfo); };
    return call.Send();
}

[[maybe_unused]] static const bool joined =
    UILinks::SendClientSideQuestUpdate.Answer([](int actionType, int target, int64_t value, Callback<> onSuccess) {
        auto sent = SendClientSideQuestUpdate(eQuestActionType(actionType), target, value);
        sent.Then([=] {
            // If no quest counted the action, the asker hears nothing.
            if (sent->success) onSuccess();
        });
    });

}  // namespace Network

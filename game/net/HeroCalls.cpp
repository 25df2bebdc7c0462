/*
 * Sends the calls that upgrade the heroes and the account, and those that report what the player
 * has chosen or seen. Most of them pass a request, a success handler and a set of rules to Send;
 * the ones that need further settings build a Call and set its fields before sending it. Handlers
 * merge whole records, but write single values such as the level or the story step straight into
 * User(). Alarms, sounds, tracking events and the quest fetch come after that, so that they find
 * the new state.
 */
#include "game/net/HeroCalls.h"

#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/net/GrowthCall.h"
#include "game/net/QuestCalls.h"
#include "game/tables/HeroTables.h"
#include "game/tables/TableMgr.h"

namespace Network {

// ---- Cards and the party ----

Sent<LevelUpPlayerRes> SendLevelUpPlayer(int tid, int count) {
    auto success = [](auto& res) { Merge(res.playerInfo, res.resourceInfo, res.questUpdateInfo); };
    return Send<LevelUpPlayerRes>(LevelUpPlayerReq{.tid = tid, .count = count}, success, growth);
}

Sent<ResetLevelPlayerRes> SendResetLevelPlayer(int tid) {
    auto success = [](auto& res) {
        Merge(res.playerInfo, res.rewardResult);
        // Shows the refund, which has been merged together with the reset card.
        NetLinks::ShowRewardResult(res.rewardResult);
    };
    return Send<ResetLevelPlayerRes>(ResetLevelPlayerReq{.tid = tid}, success, growth);
}

static void AnnounceLastBreakLimit(int tid) {
    auto row = TableMgr::Get<tc_player>(tid);
    auto card = FindHeld<PlayerInfo>(User(), tid);
    // The alarm is for the last break limit only, which is reached when BreakLimitCopies returns
    // zero for the card's current one. With ALARM_BREAKLIMIT at 1, a result of 1 stays silent and
    // 0 sends the alarm. The card is read from the held data, so the reply must have been merged
    // before.
    if (!row || !card || row->ALARM_BREAKLIMIT <= 0 || row->BreakLimitCopies(card->breaklimit)) return;
    GlobalEvent::SendAlarm(eAlarmType::breaklimit_player, tid);
}

Sent<BreakLimitPlayerRes> SendBreakLimitPlayer(int tid) {
    auto success = [=](auto& res) {
        Merge(res.playerInfo, res.questUpdateInfo);
        AnnounceLastBreakLimit(tid);
    };
    return Send<BreakLimitPlayerRes>(BreakLimitPlayerReq{.tid = tid}, success, growth);
}

Sent<EquipPlayerRes> SendEquipPlayer(const PlayerEquipInfo& info) {
    // The request holds a shared record, so the party is copied into a new one. Later changes to
    // the caller's `info` don't reach the request.
    Call<EquipPlayerReq, EquipPlayerRes> call({.playerEquipInfo = std::make_shared<PlayerEquipInfo>(info)});
    call.skip_error_popup = true;
    // The next party is built from the one that the reply brings.
    call.blurs = true;
    call.retry = 600ms;
    call.success = [](auto& res) { Merge(res.questUpdateInfo, res.playerEquipPreset); };
    return call.Send();
}

// ---- Training ----

Sent<EnchantPlayerStatRes> SendEnchantPlayerStat(ePlayerType playerType, int count) {
    auto success = [](auto& res) { Merge(res.playerEnchantInfo, res.resourceInfo, res.questUpdateInfo); };
    return Send<EnchantPlayerStatRes>(EnchantPlayerStatReq{.player_type = playerType, .count = count}, success, growth);
}

Sent<PlayerEnchantCountTypeRes> SendPlayerEnchantCountType(int type) {
    // Stores the type that the server confirms and not the argument, so a refused call leaves the
    // old choice in place. SendUserStatCountType does the same.
    auto success = [](auto& res) { User().player_enchant_count_type = res.type; };
    return Send<PlayerEnchantCountTypeRes>(PlayerEnchantCountTypeReq{.type = type}, success, growth);
}

// ---- The account's level and stats ----

Sent<LevelUpUserRes> SendLevelUpUser() {
    auto success = [](auto& res) {
        Merge(res.rewardResult, res.questUpdateInfo, res.newBV);
        // Without a positive level in the reply, the rewards are still merged, but the stored
        // level stays as it is and no event is sent.
        if (res.user_lv <= 0) return;
        User().user_lv = res.user_lv;
        auto level = std::to_string(res.user_lv);
        // For level 12 this sends the event "af_level_12" with the parameter "level_12" set to
        // "12". Each level thus has an event name of its own.
        AppManager::I().SendAppsFlyerEvent("af_level_" + level, {{"level_" + level, level}});
    };
    return Send<LevelUpUserRes>(LevelUpUserReq{}, success, growth);
}

Sent<LevelUpUserStatRes> SendLevelUpUserStat(int tid, int count) {
    auto success = [](auto& res) { Merge(res.resourceInfo, res.userStatInfo, res.questUpdateInfo); };
    return Send<LevelUpUserStatRes>(LevelUpUserStatReq{.tid = tid, .count = count}, success, growth);
}

Sent<ResetUserStatLevelRes> SendResetUserStatLevel() {
    auto success = [](auto& res) {
        Merge(res.resourceInfos, res.rewardResult, res.questUpdateInfo);
        // Drops all held stat records by replacing them with an empty list. The merge above
        // doesn't include any stats, so without this line the old levels would remain beside the
        // returned points.
        ReplaceHeld<UserStatInfo>({});
    };
    return Send<ResetUserStatLevelRes>(ResetUserStatLevelReq{}, success, growth);
}

Sent<UserStatCountTypeRes> SendUserStatCountType(int type) {
    auto success = [](auto& res) { User().user_stat_count_type = res.type; };
    return Send<UserStatCountTypeRes>(UserStatCountTypeReq{.type = type}, success, growth);
}

// ---- Fitness and limit stats ----

Sent<UserBreakLimitLevelUpRes> SendUserBreakLimitLevelUp(ePlayerType type) {
    // This handler also runs for a try that gained no level, as that is paid for too. It therefore
    // plays no sound of victory.
    auto success = [](auto& res) { Merge(res.resourceInfos, res.userBreakLimitInfo, res.questUpdateInfo); };
    return Send<UserBreakLimitLevelUpRes>(UserBreakLimitLevelUpReq{.type = type}, success, growth);
}

Sent<UserBreakLimitTranscendRes> SendUserBreakLimit() {
    auto success = [](auto& res) {
        Merge(res.resourceInfos, res.userBreakLimitInfo, res.questUpdateInfo);
        Play(SOUND::promotion_win);
    };
    return Send<UserBreakLimitTranscendRes>(UserBreakLimitTranscendReq{}, success, growth);
}

Sent<LimitStatLevelUpRes> SendLimitStatLevelUp(ePlayerType type) {
    auto success = [](auto& res) {
        Merge(res.resourceInfos, res.limitStatInfo, res.questUpdateInfo);
        Play(SOUND::title_stat);
    };
    // The retry equals that of `growth`, but skip_error_popup is left at its default, so don't
    // swap the two without checking how errors are shown.
    return Send<LimitStatLevelUpRes>(LimitStatLevelUpReq{.type = type}, success, {.retry = 600ms});
}

// ---- Profile, story and review ----

Sent<EquipPlayerIconRes> SendEquipPlayerIcon(int tid) {
    auto success = [](auto& res) {
        Merge(res.viewInfo);
        // Comes after the merge, so that the chat is refreshed when the new icon or frame is
        // already stored.
        GlobalEvent::RefreshConnectChatEvent();
    };
    return Send<EquipPlayerIconRes>(EquipPlayerIconReq{.tid = tid}, success);
}

Sent<UserTotalPowerRes> SendUserTotalPower(const std::string& power) {
    Call<UserTotalPowerReq, UserTotalPowerRes> call({.total_power = power});
    call.background = true;
    // An empty handler for any outcome: nothing from the reply is stored, and a failed report has
    // no effect on the player's data.
    call.any = [](auto&) {};
    return call.Send();
}

Sent<SynopsisRes> SendSysnopsis() {
    auto success = [](auto& res) { User().synopsis = res.synopsis; };
    return Send<SynopsisRes>(SynopsisReq{}, success, {.skip_error_popup = true, .retry = 300ms});
}

Sent<EndScenarioRes> SendEndScenario(int step) {
    // The main quest depends on this call, and the dialogue can't be opened a second time.
    Call<EndScenarioReq, EndScenarioRes> call({.step = step}, {.skip_error_popup = true, .retry = 300ms});
    // A separate, longer delay for the case of no answer; the 300ms above remain the ordinary
    // retry.
    call.retryUnanswered = 3s;
    call.background = call.mustSucceed = true;
    call.success = [](auto& res) {
        // A step of 0 in the reply leaves the stored one alone, while a 7 is stored as 7. The
        // quests are fetched in both cases.
        if (res.step > 0) User().scenario = res.step;
        // Hearing the story may complete a quest, but the reply contains no quests.
        SendGetQuestInfo();
    };
    return call.Send();
}

Sent<ReviewRes> SendReview() {
    // The flag is stored from the reply, so it stays unchanged if the call fails.
    auto success = [](auto& res) { User().review = res.review; };
    return Send<ReviewRes>(ReviewReq{}, success, {.skip_error_popup = true, .retry = 300ms});
}

}  // namespace Network

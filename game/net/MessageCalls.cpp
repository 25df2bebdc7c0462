/*
 * Sends the requests for mail, notices, chat moderation and reports, and carries the replies into
 * the user data or onto the screen. Fetching, opening and removing mails all work on the one list
 * `userMailInfos`. The reply handlers run later and capture only values, so they look up the user
 * data anew when the reply is there.
 */
#include "game/net/MessageCalls.h"

#include "game/core/app/AppManager.h"
#include "game/core/app/TimeManager.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/net/SendForReward.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/Reward.h"

namespace Network {

// ---- Mail ----

Sent<GetMailInfoRes> SendGetMailInfo() {
    Call<GetMailInfoReq, GetMailInfoRes> call({}, {.unguarded = true});
    call.success = [](auto& res) {
        // The list is replaced as a whole, so a mail that the reply lacks disappears. A player
        // must be installed already, because `haveMail` is part of the user record.
        auto& data = UserDataManager::I();
        data.userMailInfos = res.mailInfos;
        // From now on the list of mails shows whether there are any.
        data.userInfo->haveMail = false;
    };
    return call.Send();
}

Sent<OpenMailRes> SendOpenMail(int64_t mail_uniqueID, bool reward_all) {
    // Looks after the mails of the reply only. The reward result, which may be null, is read just
    // to see whether something was sent back by mail; in that case the list is fetched again,
    // since the new mail isn't in it yet.
    auto mergeMails = [](OpenMailRes& res) {
        Merge(res.mailInfos);
        // What the player has no room for comes back in a new mail.
        if (res.rewardResult && !res.rewardResult->sendMailRewardInfos.empty()) SendGetMailInfo();
    };
    return SendForReward<OpenMailRes>(OpenMailReq{.mail_uniqueID = mail_uniqueID, .reward_all = reward_all},
                                      mergeMails);
}

Sent<RemoveMailRes> SendRemoveMail(int64_t mail_uniqueID, bool remove_all) {
    Call<RemoveMailReq, RemoveMailRes> call({.mail_uniqueID = mail_uniqueID, .remove_all = remove_all});
    call.success = [](auto& res) {
        // Goes by the ids that the server confirms, not by the arguments: with `remove_all` the id
        // is 0, and mails with rewards stay. If the list holds 5, 6 and 7 and the reply names 5
        // and 7, then 6 remains.
        std::erase_if(UserDataManager::I().userMailInfos,
                      [&](auto& mail) { return std::ranges::count(res.mail_uniqueIDs, mail->uniqueID) > 0; });
    };
    return call.Send();
}

Sent<MailRewardRes> SendMailReward(bool use_ticket) {
    return SendForReward<MailRewardRes>(MailRewardReq{.use_ticket = use_ticket},
                                        [](auto& res) { Merge(res.adInfo, res.resourceInfos); }, {.retry = 600ms});
}

// ---- Notices ----

Sent<InGameNoticeInfoRes> SendInGameNoticeInfo() {
    Call<InGameNoticeInfoReq, InGameNoticeInfoRes> call;
    call.unguarded = call.background = true;
    // The notices aren't stored here. Handlers of the event get them, and without a handler the
    // list is dropped.
    call.success = [](auto& res) { NetLinks::NoticesArrived(res.infos); };
    return call.Send();
}

Sent<InGameNoticeRewardRes> SendInGameNoticeReward(int64_t notice_uid) {
    Call<InGameNoticeRewardReq, InGameNoticeRewardRes> call({.notice_uid = notice_uid});
    call.success = [=](auto& res) {
        Merge(res.rewardResult, res.questUpdateInfo);
        // The id comes from the request and is noted even if there was no reward, which is how a
        // plain notice becomes read.
        User().userMailInfo.rewarded_notice_uid.push_back(notice_uid);
        // Notices without rewards give an empty result.
        if (res.rewardResult && !Reward::Gained(*res.rewardResult).empty())
            NetLinks::ShowRewardResult(res.rewardResult);
    };
    return call.Send();
}

// ---- Chat ----

static void TellOfBan(int64_t expireDate) {
    // The inner pattern first turns the Unix seconds into a date text, which then fills the `{0}`
    // of the message.
    AppManager::I().OpenMsgBox(LocalizeHelper::Format(
        "채팅 정책 위반으로 채팅이 일시적으로 중단 되었습니다.<br><color=red>해제일 : {0}</color>",
        TextPattern::Format("{0:yyyy-MM-dd HH:mm:ss}", DateTime(std::chrono::seconds(expireDate)))));
}

Sent<CheckChatBannedUserRes> SendCheckChatBannedUser(Callback<> mayChat) {
    Call<CheckChatBannedUserReq, CheckChatBannedUserRes> call({}, {.unguarded = true});
    call.success = [=](auto& res) {
        // The ban ends at the very second of `expireDate`: with 1000, a server time of 999 is
        // still banned, and 1000 may chat. An `expireDate` of 0 therefore means no ban.
        if (TimeManager::I().GetUnixServerTime() < res.expireDate) return TellOfBan(res.expireDate);
        mayChat();
    };
    return call.Send();
}

Sent<CheckChatBannedUserRes> SendChatBannedUser() {
    // The reply has the same type as that of the check, but its date isn't read here;
    // SendCheckChatBannedUser asks for it when the player wants to chat.
    Call<ChatBannedUserReq, CheckChatBannedUserRes> call;
    call.retry = 300ms;
    call.background = true;
    return call.Send();
}

Sent<ChatReportRes> SendChatReport(int64_t target_uid, const std::string& message) {
    Call<ChatReportReq, ChatReportRes> call({.target_user_uid = target_uid, .message = message});
    call.success = [](auto&) { AppManager::I().OpenGlobalFlowUI("채팅 신고가 완료되었습니다.", 0.5f); };
    return call.Send();
}

Sent<SetChatBlockListRes> SendSetChatBlockList(int64_t target_uid, bool isAdd) {
    Call<SetChatBlockListReq, SetChatBlockListRes> call({.uid = target_uid, .add = isAdd});
    call.success = [=](auto& res) {
        // The server's complete list replaces the client's, as at login, so the two can't drift
        // apart. `isAdd` only chooses the message.
        UserDataManager::I().SetChatBlockList(res.chatBlockList);
        AppManager::I().OpenGlobalFlowUI(isAdd ? "채팅 차단이 완료되었습니다." : "채팅 차단이 해제되었습니다.", 0.5f);
    };
    return call.Send();
}

// ---- Reports ----

Sent<HudUIRes> SendHudUI(int hud, int ui, int mt, int tid, float rate, const std::string& note, int con) {
    Call<HudUIReq, HudUIRes> call({.hud = hud, .ui = ui, .mt = mt, .tid = tid, .rate = rate, .note = note, .c = con});
    // No handler is set, so the reply changes nothing here.
    call.background = true;
    return call.Send();
}

}  // namespace Network

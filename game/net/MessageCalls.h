// What is said to the player, and who may speak: mail, notices, and the settings of the chat.
#pragma once

#include "game/net/Sent.h"
#include "game/userdata/records/AccountCalls.h"
#include "game/userdata/records/MessageCalls.h"

namespace Network {

// ---- Mail ----

// Fills the mailbox of UserDataManager anew.
Sent<GetMailInfoRes> SendGetMailInfo();
// One mail, or with 0 and true all of them. Mails that still hold rewards are not removed.
Sent<OpenMailRes> SendOpenMail(int64_t mail_uniqueID, bool reward_all);
Sent<RemoveMailRes> SendRemoveMail(int64_t mail_uniqueID, bool remove_all);
// The diamonds for an advertisement.
Sent<MailRewardRes> SendMailReward(bool use_ticket);

// ---- Notices ----

Sent<InGameNoticeInfoRes> SendInGameNoticeInfo();
// Claims its rewards, or marks one without any as read.
Sent<InGameNoticeRewardRes> SendInGameNoticeReward(int64_t notice_uid);

// ---- Chat ----

// Calls back only if the player may speak; one who is banned is told until when.
Sent<CheckChatBannedUserRes> SendCheckChatBannedUser(Callback<> mayChat);
// Has the player banned for spamming.
Sent<CheckChatBannedUserRes> SendChatBannedUser();
Sent<ChatReportRes> SendChatReport(int64_t target_uid, const std::string& message);
Sent<SetChatBlockListRes> SendSetChatBlockList(int64_t target_uid, bool isAdd);

// ---- Reports ----

Sent<HudUIRes> SendHudUI(int hud, int ui, int mt, int tid, float rate, const std::string& note, int con);

}  // namespace Network

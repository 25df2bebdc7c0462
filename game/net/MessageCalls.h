// The calls for mail, notices and chat moderation.
#pragma once

#include "game/net/Sent.h"
#include "game/records/calls/AccountCalls.h"
#include "game/records/calls/MessageCalls.h"

namespace Network {

// ---- Mail ----

// Fills the mailbox of UserDataManager anew.
Sent<GetMailInfoRes> SendGetMailInfo();
// Act on one mail, or on all of them with the arguments 0 and true. Mails that still hold rewards are not removed.
Sent<OpenMailRes> SendOpenMail(int64_t mail_uniqueID, bool reward_all);
Sent<RemoveMailRes> SendRemoveMail(int64_t mail_uniqueID, bool remove_all);
// Claims the diamonds for watching an ad.
Sent<MailRewardRes> SendMailReward(bool use_ticket);

// ---- Notices ----

Sent<InGameNoticeInfoRes> SendInGameNoticeInfo();
// Claims a notice's rewards, or marks a notice without rewards as read.
Sent<InGameNoticeRewardRes> SendInGameNoticeReward(int64_t notice_uid);

// ---- Chat ----

// Calls `mayChat` only if the player isn't banned. A banned player is told when the ban ends.
Sent<CheckChatBannedUserRes> SendCheckChatBannedUser(Callback<> mayChat);
// Asks the server to ban this player for spamming.
Sent<CheckChatBannedUserRes> SendChatBannedUser();
Sent<ChatReportRes> SendChatReport(int64_t target_uid, const std::string& message);
Sent<SetChatBlockListRes> SendSetChatBlockList(int64_t target_uid, bool isAdd);

// ---- Reports ----

Sent<HudUIRes> SendHudUI(int hud, int ui, int mt, int tid, float rate, const std::string& note, int con);

}  // namespace Network

// Sends mail to a player's mailbox.
#pragma once

#include "server/Caller.h"

// Puts a mail into the mailbox, where it waits for so many seconds. Title and contents are Korean texts that the client
// translates by its table; `arguments` fill the places in the contents.
void SendMail(Caller& receiver, const std::string& title, const std::string& contents,
              const std::vector<RewardInfo>& rewards, int64_t lifetime = Const::default_notice_expire_time,
              std::optional<std::vector<std::string>> arguments = {});

// Mails what the player had earned in something that has ended, but not claimed. Without rewards there is no mail.
//
// Call it on the new day, before the record starts over: the client's daily refresh then shows the red dot.
void MailUnclaimed(Caller& receiver, const std::string& title, const std::vector<RewardInfo>& rewards);

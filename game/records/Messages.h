// What the server says to players in words: mails, notices, chat. Each text may come in several languages.
#pragma once

#include "game/records/Rewards.h"
#include "game/util/DateTime.h"

// A text in one language. If its message is empty, the record's plain text is used.
struct LocaleStringInfo {
    eLocale locale{};
    std::optional<std::string> message;
    RECORD(LocaleStringInfo, locale, message)
};

// The text for `locale`, falling back to English and then to `plain`.
std::string TextFor(eLocale locale, const Records<LocaleStringInfo>& texts, const std::string& plain = {});

// What fills a place such as {0} in a text. It is a key of the localization table unless isTranslate is off.
struct MailDescArguments {
    std::string desc;
    bool isTranslate = true;
    RECORD(MailDescArguments, desc, isTranslate)
};

// How a player looks to others: the tids of a picture and of the frame around it.
struct UserViewInfo {
    int viewPlayerIconTid = 1;
    int viewPlayerIconFrameTid = 0;
    RECORD(UserViewInfo, viewPlayerIconTid, viewPlayerIconFrameTid)
};

// ---- Mails ----

struct MailInfo {
    int64_t uniqueID = 0;
    std::string sender_name = "GM";
    std::string title;
    std::string contents;
    Records<LocaleStringInfo> localeTitles;
    Records<LocaleStringInfo> localeContents;
    Records<RewardInfo> rewardInfos;
    bool reward_flag = false;  // the rewards were taken
    int64_t expire_date = 0;
    std::optional<std::vector<std::string>> arguments;  // fill the places in the contents, if there are any
    RECORD(MailInfo, uniqueID, sender_name, title, contents, localeTitles, localeContents, rewardInfos, reward_flag,
           expire_date, arguments)
};

// A mail on its way to many players.
struct PendingMailInfo {
    int64_t uniqueID = 0;
    std::vector<int64_t> target_uids;
    Shared<MailInfo> mailInfo;
    RECORD(PendingMailInfo, uniqueID, target_uids, mailInfo)
};

// A mail that every player gets who comes within a period.
struct GMNotice {
    DateTime start_date;
    DateTime end_date;
    MailInfo notice;
    RECORD(GMNotice, start_date, end_date, notice)
};

// A mail that the operators put into mailboxes.
struct GMInsertMailInfo {
    int64_t max_mail_uid = 0;
    Records<MailInfo> mailInfos;
    RECORD(GMInsertMailInfo, max_mail_uid, mailInfos)
};

// A message on the device at a certain hour of the day, with a reward for coming.
struct DailyPushInfo {
    int64_t uid = 0;
    int startHour = 0;
    int endHour = 0;
    std::string title;
    std::string content;
    Records<RewardInfo> rewardInfos;
    RECORD(DailyPushInfo, uid, startHour, endHour, title, content, rewardInfos)
};

// ---- Notices ----

// A notice on the board in the game.
struct InGameNoticeInfo {
    int64_t uid = 0;
    eNoticeType notice_type{};
    std::string title;
    std::string content;
    std::string linkURL;
    Records<LocaleStringInfo> localeTitles;
    Records<LocaleStringInfo> localeContents;
    Records<LocaleStringInfo> localeLinkURL;
    DateTime start_date;
    DateTime end_date;
    Records<RewardInfo> rewardInfos;
    RECORD(InGameNoticeInfo, uid, notice_type, title, content, linkURL, localeTitles, localeContents, localeLinkURL,
           start_date, end_date, rewardInfos)
};

// ---- Chat ----

// The sender of a chat message.
struct ChatClientInfo {
    int64_t uid = 0;
    std::string nick;
    eLocale locale{};
    UserViewInfo viewInfo;

    // The channel of the speaker's language, as the chat server calls it.
    std::string GetLocaleGroupKey() const;

    RECORD(ChatClientInfo, uid, nick, locale, viewInfo)
};

struct ChatInfo {
    Shared<ChatClientInfo> client_info;
    std::string msg;
    int rank = 0;
    int64_t send_date = 0;  // by the speaker's own clock
    eChatType chat_type{};
    Records<LocaleStringInfo> localeRollingMsgs;

    // Creates a message dated now.
    static ChatInfo New(Shared<ChatClientInfo> client_info, std::string msg, int rank);
    // Whole seconds from 1970-01-01 00:00:00 to what the clock shows.
    static int64_t ConvertToUnixTimestamp(DateTime date);

    RECORD(ChatInfo, client_info, rank, msg, send_date, chat_type, localeRollingMsgs)
};

// What the system tells everybody about one player; it travels as JSON in the text of a chat message.
struct ChatAlarmInfo {
    std::string msg;
    Records<MailDescArguments> arguments;
    RECORD(ChatAlarmInfo, msg, arguments)
};

// A message that the operators repeat for a while.
struct GMRollingMsgInfo {
    int64_t uid = 0;
    DateTime startDate;
    DateTime endDate;
    Records<LocaleStringInfo> localeMessages;
    int term = 0;
    RECORD(GMRollingMsgInfo, uid, startDate, endDate, localeMessages, term)
};

/*
 * Picks the text for a reader's language, names chat channels by language and dates new chat
 * messages.
 */
#include "game/records/Messages.h"

#include "engine/time/Clock.h"
#include "game/util/Extensions.h"

std::string TextFor(eLocale locale, const Records<LocaleStringInfo>& texts, const std::string& plain) {
    auto in = [&](eLocale wanted) { return Find(texts, [&](auto& text) { return text->locale == wanted; }); };
    auto text = in(locale);
    if (!text) text = in(eLocale::English);
    // English is tried only when the locale has no record; a record without a message goes
    // straight to `plain`.
    return text && text->message ? *text->message : plain;
}

std::string ChatClientInfo::GetLocaleGroupKey() const {
    return "locale:" + NameOrNumber(locale);
}

int64_t ChatInfo::ConvertToUnixTimestamp(DateTime date) {
    // Rounds down, so half a second before 1970 gives -1, not 0.
    return std::chrono::floor<std::chrono::seconds>(date.Since1970()).count();
}

ChatInfo ChatInfo::New(Shared<ChatClientInfo> client_info, std::string msg, int rank) {
    int64_t now = ConvertToUnixTimestamp(DateTime::Local(Clock::I().Date()));
    return {std::move(client_info), std::move(msg), rank, now};
}

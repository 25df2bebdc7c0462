/*
 * Picks a message from records in several languages with a plain fallback, turns chat times into
 * whole seconds, and names a chat group after its language.
 */
#include "game/records/Messages.h"

namespace {

TEST(MessagesTest, PlayersReadTheirOwnLanguage) {
    auto text = [](eLocale locale, std::optional<std::string> message) {
        return std::make_shared<LocaleStringInfo>(locale, std::move(message));
    };
    Records<LocaleStringInfo> all = {text(eLocale::Korean, "안녕"), text(eLocale::English, "hello")};
    Records<LocaleStringInfo> emptyKorean = {text(eLocale::Korean, std::nullopt), text(eLocale::English, "hello")};
    EXPECT_EQ(TextFor(eLocale::Korean, all, "plain"), "안녕");
    // A language without a record of its own reads the English one.
    EXPECT_EQ(TextFor(eLocale::ChineseSimplified, all, "plain"), "hello");
    // His record exists but holds no message, so the plain text comes and not the English one.
    EXPECT_EQ(TextFor(eLocale::Korean, emptyKorean, "plain"), "plain");
    EXPECT_EQ(TextFor(eLocale::English, {all[0]}, "plain"), "plain");
    EXPECT_EQ(TextFor(eLocale::English, {}), "");
}

TEST(MessagesTest, AChatMessageCarriesTheSecondsOfTheSpeakersClock) {
    EXPECT_EQ(ChatInfo::ConvertToUnixTimestamp(DateTime(std::chrono::milliseconds(1900))), 1);
    // Rounds down and not toward zero: -500 ms is second -1, as 1900 ms is second 1.
    EXPECT_EQ(ChatInfo::ConvertToUnixTimestamp(DateTime(std::chrono::milliseconds(-500))), -1);
    EXPECT_EQ(ChatClientInfo{.locale = eLocale::English}.GetLocaleGroupKey(), "locale:English");
}

}  // namespace

/*
 * Converts between Unix seconds and DateTime, counts weeks from fixed days, makes random texts and
 * enciphers texts with AES in CBC mode. AesKey and AesIV are shared state, so SetAesTexts has to
 * run before AESEncrypt and AESDecrypt, which both complete the key with FullKey. The two mirror
 * each other: UTF-8 becomes UTF-16 bytes, then cipher bytes, then Base64, and back.
 */
#include "game/util/UtiltyHelper.h"

#include <boost/locale/encoding_utf.hpp>

#include "engine/device/Bytes.h"
#include "engine/draw/Utf8.h"
#include "engine/math/Random.h"
#include "engine/time/Clock.h"

namespace {

// The quotient is cut to whole weeks: 13 days after start still give 1, and 14 give 2.
int WeeksSince(DateTime start, DateTime date) {
    return static_cast<int>((date.Date() - start) / std::chrono::weeks(1));
}

// Counts characters, not bytes, so that a character of several bytes isn't cut apart. Characters
// after the fifth are ignored. With a fixed part of 11 ASCII characters the key has 16 bytes, the
// size for AES-128.
std::string FullKey(std::string_view dynamicPart, std::string_view fixedPart) {
    constexpr size_t dynamicLength = 5;
    std::u32string characters = FromUtf8(dynamicPart);
    if (characters.size() < dynamicLength) throw std::out_of_range("the changing part of the key is too short");
    return ToUtf8(characters.substr(0, dynamicLength)) + std::string(fixedPart);
}

}  // namespace

std::string UtiltyHelper::AesKey;
std::string UtiltyHelper::AesIV;

DateTime UtiltyHelper::ConvertFromUnixTimestamp(double timestamp) {
    constexpr double limit = 1e15;  // more seconds than any date can represent
    // The bounds apply to the product, in thousandths of a second, and keep it within what llround
    // can return. A timestamp of 1.5 becomes 1500.
    return DateTime(DateTime::Span(std::llround(std::clamp(timestamp * 1000, -limit, limit))));
}

int64_t UtiltyHelper::ConvertToUnixTimestamp(DateTime date) {
    // A plain cast would round towards zero: half a second before 1970 has to give -1, not 0.
    return std::chrono::floor<std::chrono::seconds>(date.Since1970()).count();
}

int UtiltyHelper::SelectWeeks() {
    return SelectWeeks(DateTime::Local(Clock::I().Date()));
}

int UtiltyHelper::SelectWeeks(DateTime targetDate) {
    return WeeksSince(DateTime(2020, 6, 1), targetDate);
}

int UtiltyHelper::GetPvpWeeks(DateTime targetDate, int last_week) {
    return WeeksSince(DateTime(2020, 6, 4), targetDate) - last_week;
}

int UtiltyHelper::GetDayOfWeekByIndex(DateTime dateTime) {
    return static_cast<int>(dateTime.DayOfWeek().iso_encoding());
}

std::string UtiltyHelper::GetRandomString() {
    constexpr std::string_view characters = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";
    std::string text(4, ' ');
    // Relies on Range leaving out its upper bound, since index 62 would be past the last
    // character.
    for (char& c : text) c = characters[Random::Range(0, characters.size())];
    return text;
}

void UtiltyHelper::SetAesTexts(std::string key, std::string startVector) {
    AesKey = std::move(key);
    AesIV = std::move(startVector);
}

// The server encrypts texts as UTF-16 in little-endian order, which is also how this machine stores them.
static_assert(std::endian::native == std::endian::little);

std::string UtiltyHelper::AESEncrypt(std::string_view dynamincKey, std::string_view text) {
    auto wide = boost::locale::conv::utf_to_utf<char16_t>(text.data(), text.data() + text.size());
    // Only a view of wide, which must therefore live until the cipher has run.
    std::string_view bytes(reinterpret_cast<const char*>(wide.data()), wide.size() * sizeof(char16_t));
    return ToBase64(AesEncrypt(AesMode::Cbc, FullKey(dynamincKey, AesKey), AesIV, bytes));
}

std::string UtiltyHelper::AESDecrypt(std::string_view dynamincKey, std::string_view text) {
    std::string bytes = AesDecrypt(AesMode::Cbc, FullKey(dynamincKey, AesKey), AesIV, FromBase64(text));
    std::u16string wide(bytes.size() / sizeof(char16_t), u'\0');
    // Copied rather than cast, because the bytes of a std::string needn't be aligned for char16_t.
    std::memcpy(wide.data(), bytes.data(), wide.size() * sizeof(char16_t));
    return boost::locale::conv::utf_to_utf<char>(wide);
}

std::string RandomGenerator::GenerateString(int length) {
    constexpr std::string_view AllowableCharacters = "abcdefghijklmnopqrstuvwxyz0123456789";
    if (length < 0) throw std::overflow_error("a text can't have a negative length");
    std::string text = RandomBytes(length);
    // Each random byte is replaced in place by one of 36 characters: 255 % 36 is 3, which gives
    // 'd'.
    for (char& c : text) c = AllowableCharacters[static_cast<unsigned char>(c) % AllowableCharacters.size()];
    return text;
}

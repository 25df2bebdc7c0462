// Small rules that the client shares with the game server: its times and weeks, random texts and the cipher for texts.
#pragma once

#include <string>
#include <string_view>

#include "game/util/DateTime.h"

class UtiltyHelper {
public:
    // Server times are seconds since 1970; neither direction knows a time zone.
    static DateTime ConvertFromUnixTimestamp(double timestamp);
    // Whole seconds, rounded down.
    static int64_t ConvertToUnixTimestamp(DateTime date);

    // Whole weeks since Monday, 2020-06-01; without a date, until today on the device.
    static int SelectWeeks();
    static int SelectWeeks(DateTime targetDate);
    // Whole weeks of the arena, which begin on Thursdays, since 2020-06-04, less last_week.
    static int GetPvpWeeks(DateTime targetDate, int last_week);
    // 1 for Monday to 7 for Sunday.
    static int GetDayOfWeekByIndex(DateTime dateTime);

    // Four random letters and digits.
    static std::string GetRandomString();

    // Sets the fixed part of the key, 11 characters, and the initialisation vector, 16 characters; both belong to the
    // build.
    static void SetAesTexts(std::string key, std::string startVector);
    // Enciphers a text; the first 5 characters of dynamincKey complete the key. Throws when the key is too short.
    static std::string AESEncrypt(std::string_view dynamincKey, std::string_view text);
    // Throws as well when the text is damaged or was enciphered with another key.
    static std::string AESDecrypt(std::string_view dynamincKey, std::string_view text);

private:
    static std::string AesKey, AesIV;
};

struct RandomGenerator {
    // A cryptographically random string of lower-case letters and digits.
    static std::string GenerateString(int length);
};

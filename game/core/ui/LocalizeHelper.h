// The language that the player reads. All texts are written in Korean, in the code, the templates and the tables, and the
// Korean text is the key of its translations in tc_localization. Labels translate by themselves what they show; code only
// asks for a translation when it fills a text with values:
//
//     text->text = LocalizeHelper::Format("{0:#,##0}개 보유", count);
#pragma once

#include <string>

#include "game/util/Enums.h"
#include "game/util/TextPattern.h"

struct LocalizeHelper {
    // The text in the player's language, or the key itself when there is no translation.
    static std::string GetText(const std::string& key);
    // The same with its values filled in, as TextPattern describes. If the translation's placeholders don't match the
    // values, the Korean text is used.
    template <class... Values>
    static std::string Format(const std::string& key, const Values&... values) {
        return Fill(key, {PatternValue(values)...});
    }
    static std::string Fill(const std::string& key, PatternValues values);

    static eLocale Locale() { return mLocale; }
    // Changes the language now and for later starts. Labels follow at once; what was put together from parts before
    // stays as it is until its screen is filled again.
    static void SetLocale(eLocale locale);
    // Takes the language that the player chose before, or else the device's, or else English.
    static void RefreshLocale();

    // The device's language in two letters, as the sign-in services call it.
    static std::string GetSystemLanguageToLocalCode();
    // Whether the device says that it is in a country of the European Union, or in one that protects data likewise.
    static bool IsEuCountry();
    // Whether the device's language is Korean.
    static bool IsKRServer();

private:
    static inline eLocale mLocale = eLocale::none;
};

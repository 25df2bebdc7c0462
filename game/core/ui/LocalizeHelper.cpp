/*
 * Looks texts up by their Korean key and keeps the current language, which labels, fonts and
 * settings follow. RefreshLocale has to run first: it installs GetText as the translator of all
 * labels and picks the starting language, then leaves the rest to SetLocale. The last three
 * functions ask the device instead and ignore the language chosen in the game.
 */
#include "game/core/ui/LocalizeHelper.h"

#include <set>

#include "engine/Engine.h"
#include "engine/device/Device.h"
#include "engine/device/Settings.h"
#include "engine/draw/Font.h"
#include "engine/reflect/Letters.h"
#include "engine/ui/Text.h"
#include "game/core/app/NativePlugin.h"
#include "game/tables/TableMgr.h"
#include "game/tables/TextTables.h"

// SetLocale stores the name of the eLocale value under this key and RefreshLocale reads it back,
// so renaming the key or a value loses the player's choice.
static constexpr const char* languageSetting = "LocalLanguageCode";

std::string LocalizeHelper::GetText(const std::string& key) {
    auto row = TableMgr::Get<tc_localization>(key);
    const std::string* text = row ? row->LOCALIZED_TEXT.Find(mLocale) : nullptr;
    return text ? *text : key;
}

std::string LocalizeHelper::Fill(const std::string& key, PatternValues values) {
    // Tries the translation first, then the table's Korean text, then the key itself. TryFill
    // gives nothing when a pattern doesn't fit the values, so a bad translation costs the player
    // the language but not the numbers.
    if (auto text = TextPattern::TryFill(GetText(key), values)) return *text;
    auto row = TableMgr::Get<tc_localization>(key);
    auto korean = row ? TextPattern::TryFill(row->LOCALIZED_TEXT.KOREAN, values) : std::nullopt;
    return korean ? *korean : TextPattern::Fill(key, values);
}

void LocalizeHelper::SetLocale(eLocale locale) {
    if (locale == mLocale) return;
    mLocale = locale;
    Engine::I().settings->SetString(languageSetting, NameOf(locale));
    // Chinese and Korean share character codes but draw some characters differently, so the style
    // follows the language. Every language but simplified Chinese gets the Korean shapes.
    Text::SetHanStyle(locale == eLocale::ChineseSimplified ? HanStyle::simplifiedChinese : HanStyle::korean);
    Text::Retranslate();
}

void LocalizeHelper::RefreshLocale() {
    std::string language = Engine::I().settings->GetString(languageSetting);
    if (language.empty()) language = Engine::I().device->Language();
    // A name that eLocale doesn't know becomes `none`. The names `none` and `max` themselves are
    // ruled out below, so all of these end in English.
    eLocale locale = EnumOf<eLocale>(language).value_or(eLocale::none);
    bool isSpoken = locale > eLocale::none && locale < eLocale::max;
    Text::translate = GetText;
    // SetLocale returns early if the language is unchanged. Resetting it here makes sure that the
    // font style is set and the labels are translated. SetLocale also stores the result, so a
    // language taken from the device counts as chosen from then on.
    mLocale = eLocale::none;
    SetLocale(isSpoken ? locale : eLocale::English);
}

std::string LocalizeHelper::GetSystemLanguageToLocalCode() {
    static const std::map<std::string_view, const char*> codes = {
        {"Afrikaans", "af"},  {"Arabic", "ar"},    {"Basque", "eu"},        {"Belarusian", "be"}, {"Bulgarian", "bg"},
        {"Catalan", "ca"},    {"Chinese", "zh"},   {"Czech", "cs"},         {"Danish", "da"},     {"Dutch", "nl"},
        {"English", "en"},    {"Estonian", "et"},  {"Faroese", "fo"},       {"Finnish", "fi"},    {"French", "fr"},
        {"German", "de"},     {"Greek", "gr"},     {"Hebrew", "he"},        {"Hungarian", "hu"},  {"Icelandic", "is"},
        {"Indonesian", "id"}, {"Italian", "it"},   {"Japanese", "ja"},      {"Korean", "ko"},     {"Latvian", "lv"},
        {"Lithuanian", "lt"}, {"Norwegian", "no"}, {"Polish", "pl"},        {"Portuguese", "pt"}, {"Romanian", "ro"},
        {"Russian", "ru"},    {"Slovak", "sk"},    {"SerboCroatian", "sr"}, {"Slovenian", "sl"},  {"Spanish", "es"},
        {"Swedish", "sv"},    {"Thai", "th"},      {"Turkish", "tr"},       {"Ukrainian", "uk"},  {"Vietnamese", "vi"}};
    auto code = codes.find(Engine::I().device->Language());
    // A language that isn't listed gives "ko", unlike RefreshLocale, which falls back to English.
    return code == codes.end() ? "ko" : code->second;
}

bool LocalizeHelper::IsEuCountry() {
    static const std::set<std::string_view> countries = {
        "gr", "nl", "dk", "de", "lv", "ro", "lu", "lt", "mt", "be", "bg", "se", "es", "sk", "is", "no",
        "si", "ie", "ee", "gb", "at", "it", "cz", "hr", "cy", "pt", "pl", "fr", "fi", "hu", "li"};
    std::string country = NativeBinder::API()->GetCountryCode();
    // The set holds small letters, so "DE" has to become "de" to be found. An empty code is in no
    // country.
    std::ranges::transform(country, country.begin(), LowerLetter);
    return countries.contains(country);
}

bool LocalizeHelper::IsKRServer() {
    return Engine::I().device->Language() == "Korean";
}

/*
 * Turns an achievement into a ChatAlarmInfo, and such a record back into rich text. Make picks a
 * sentence and a table by the alarm type, and About packs the arguments: 0 and 1 are the sender's
 * link and nick, and those of the thing or tier follow from 2. TextOf parses the JSON, translates
 * or defuses each argument and fills them into the pattern. The numbers in the patterns therefore
 * depend on the order in About, and must change with it.
 */
#include "game/userdata/queries/ChatAlarm.h"

#include "engine/reflect/Json.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/tables/GearTables.h"
#include "game/tables/HeroTables.h"
#include "game/tables/StageTables.h"
#include "game/tables/TableMgr.h"
#include "game/tables/TextTables.h"
#include "game/userdata/queries/RewardInfoExtension.h"
#include "game/userdata/queries/StringExtension.h"

namespace ChatAlarm {

namespace {

const std::string playerLink = R"(<link="{0}"><color=#00BEFA>[{1}]</color></link>)";
// Takes the arguments after the sender's two: {2} is the link's target, {3} has to open the colour
// that is closed here, and {4} is the name.
const std::string thingLink = R"(<link="{2}">{3}[{4}]</color></link>)";
// Longer than any real message. A pattern may repeat its arguments, so a short message can produce a very long text.
constexpr size_t maxTextBytes = 2048;

// Falls back to the key itself when the row or the language is missing. For the sentences below,
// the key is the Korean text, so the result is still a usable pattern.
std::string Translated(const std::string& key, eLocale locale) {
    auto row = TableMgr::Get<tc_localization>(key);
    const std::string* text = row ? row->LOCALIZED_TEXT.Find(locale) : nullptr;
    return text ? *text : key;
}

// The flag of each argument decides its treatment in TextOf: true sends it through the
// localization, false through WithoutTags. The nick is the one argument with false, so it can't
// bring tags of its own.
ChatAlarmInfo About(const ChatClientInfo& sender, std::string pattern, std::initializer_list<std::string> more) {
    ChatAlarmInfo alarm{.msg = std::move(pattern)};
    alarm.arguments.push_back(std::make_shared<MailDescArguments>(fmt::format("USERUID:{}", sender.uid), true));
    alarm.arguments.push_back(std::make_shared<MailDescArguments>(sender.nick, false));
    for (auto& desc : more) alarm.arguments.push_back(std::make_shared<MailDescArguments>(desc, true));
    return alarm;
}

// `isAnnounced` names the column that decides whether this event is announced, so one function
// serves tables with different flags, and even two flags of one table.
template <class Row>
std::optional<ChatAlarmInfo> AboutThing(const ChatClientInfo& sender, const char* sentence, eRewardMainType kind,
                                        int tid, int Row::*isAnnounced) {
    auto row = TableMgr::Get<Row>(tid);
    if (!row || (*row).*isAnnounced == 0) return std::nullopt;
    // This first pass replaces the sentence's {0} and {1} with the two link patterns. Their own
    // {0} to {4} must survive it, because TextOf fills them later from the arguments.
    return About(sender, TextPattern::Format(Translated(sentence, sender.locale), playerLink, thingLink),
                 {fmt::format("REWARD:{}:{}", int(kind), tid), RewardInfoExtension::GetTierColor(row->TIER),
                  Translated(row->NAME, sender.locale)});
}

// There are sentences for weapons and cherished items alone, so gear of another slot gives
// nothing, whatever its flag says.
std::optional<ChatAlarmInfo> AboutEquipment(const ChatClientInfo& sender, int tid) {
    auto row = TableMgr::Get<tc_equipment>(tid);
    bool isWeapon = row && row->SLOT_TYPE == eEquipSlotType::weapon;
    if (!row || (!isWeapon && row->SLOT_TYPE != eEquipSlotType::cherish)) return std::nullopt;
    return AboutThing(sender, isWeapon ? "{0}님이 무기 {1}을 획득하였습니다." : "{0}님이 애장품 {1}을 획득하였습니다.",
                      eRewardMainType::equipment, tid, &tc_equipment::ALARM_GET);
}

std::optional<ChatAlarmInfo> AboutPromotion(const ChatClientInfo& sender, int tier) {
    auto row = TableMgr::Get<tc_promotion>(tier);
    if (!row || row->ALARM == 0) return std::nullopt;
    // The player's link is joined on in front, so the translated part starts after it and uses
    // {2}, the third argument, for the tier's name.
    return About(sender, playerLink + Translated("님이 [<color=green>{2}</color>]로 승급하셨습니다.", sender.locale),
                 {Translated(row->NAME, sender.locale)});
}

}  // namespace

std::optional<ChatAlarmInfo> Make(eAlarmType type, int value, const ChatClientInfo& sender) {
    switch (type) {
        case eAlarmType::max_promotion:
            return AboutPromotion(sender, value);
        case eAlarmType::get_equipment:
            return AboutEquipment(sender, value);
        case eAlarmType::get_ruzaz:
            return AboutThing(sender, "{0}님이 집사 {1}을 획득하였습니다.", eRewardMainType::ruzaz, value,
                              &tc_ruzaz::ALARM_GET);
        case eAlarmType::breaklimit_player:
            return AboutThing(sender, "{0}님이 쿠뮬라 {1}의 최대 초월을 달성하셨습니다.", eRewardMainType::player,
                              value, &tc_player::ALARM_BREAKLIMIT);
        case eAlarmType::enchant_ruzaz_equipment:
            return AboutThing(sender, "{0}님이 장신구 {1}의 최대 초월을 달성하셨습니다.",
                              eRewardMainType::ruzaz_equipment, value, &tc_ruzaz_equipment::ALARM_ENCHANT);
        case eAlarmType::breaklimit_ruzaz:
            return AboutThing(sender, "{0}님이 집사 {1}의 최대 초월을 달성하셨습니다.", eRewardMainType::ruzaz, value,
                              &tc_ruzaz::ALARM_GET);
        default:
            return std::nullopt;
    }
}

std::string TextOf(const std::string& json, bool inOneLine) {
    ChatAlarmInfo alarm;
    try {
        alarm = FromJson<ChatAlarmInfo>(json);
    } catch (const JsonError&) {
        // Malformed input is treated like a text that can't be filled: the result is empty, and
        // the error goes no further.
        return "";
    }
    std::vector<std::string> words;
    for (auto& argument : alarm.arguments) {
        // Translated arguments keep their tags, which {3} needs for its colour. The others are
        // shown literally.
        words.push_back(argument->isTranslate ? LocalizeHelper::GetText(argument->desc) : WithoutTags(argument->desc));
    }
    // The line breaks become spaces before the lookup, so in one line the localization is asked
    // for the changed text.
    auto pattern = LocalizeHelper::GetText(inOneLine ? StringExtension::Replaced(alarm.msg, "<br>", " ") : alarm.msg);
    auto text = TextPattern::TryFill(pattern, std::vector<PatternValue>(words.begin(), words.end()));
    // A text over the limit is dropped whole. Cutting it could split a tag or a multi-byte
    // character.
    return text && text->size() <= maxTextBytes ? *text : "";
}

std::string WithoutTags(std::string name) {
    // The full-width sign looks similar but doesn't start a tag. The closing signs can stay, since
    // they mean nothing without an opening one.
    return StringExtension::Replaced(std::move(name), "<", "＜");
}

}  // namespace ChatAlarm

/*
 * Stores the recent lines of the chat channels as JSON and hands them out for replay. Public and
 * clan channels live in separate stores, and the type of the ChatGroup decides which one is used.
 * Add builds a line from the server's data about the sender and drops the oldest line of a full
 * channel. AddGreetings writes its lines through Add as well, so they look like those of real
 * players.
 */
#include "server/chat/Backlog.h"

#include "engine/reflect/Json.h"
#include "game/userdata/queries/ChatAlarm.h"
#include "server/social/Clans.h"
#include "server/social/Neighbours.h"
#include "server/social/Standings.h"

namespace {

// Each line is the JSON of a ChatInfo.
struct Lines {
    static constexpr bool canBeginAnew = true;
    std::vector<std::string> lines;
    RECORD(Lines, lines)

    // Throws if a line can't be read.
    bool IsWhole(int64_t) const {
        for (auto& line : lines) FromJson<ChatInfo>(line);
        return true;
    }
};

// Stored under the eLocale number of its language. The global channel has the number 0.
struct PublicChat : Lines {
    RECORD(PublicChat)
};

// Stored under the clan's uid.
struct ClanChat : Lines {
    RECORD(ClanChat)
};

// Returns a copy. A channel without a record gives an empty list, so reading doesn't need one to
// exist.
template <class Chat>
std::vector<std::string> LinesIn(Realm& realm, int64_t number) {
    auto* chat = realm.Kept<Chat>().Look(number);
    return chat ? chat->lines : std::vector<std::string>();
}

std::vector<std::string>& LinesToChange(Realm& realm, ChatGroup group) {
    if (group.type == eChatType::clan) return realm.Kept<ClanChat>().Get(group.number).lines;
    return realm.Kept<PublicChat>().Get(group.number).lines;
}

void ForgetDissolvedClans(Realm& realm) {
    // The uids are collected first, because removing an entry while walking through the same
    // container could invalidate the iteration.
    std::vector<int64_t> gone;
    for (auto& [uid, chat] : realm.Kept<ClanChat>().All()) {
        // A damaged clan can't be looked up, but it isn't dissolved, so its chat is kept.
        if (!realm.Kept<Clan>().Look(uid) && !realm.Kept<Clan>().IsDamaged(uid)) gone.push_back(uid);
    }
    for (int64_t uid : gone) realm.Kept<ClanChat>().Remove(uid);
}

struct Greeting {
    int neighbour;
    eLocale locale;
    eChatType type;
    const char* text;  // null for the announcement
};

using enum eLocale;
// The order is that of the conversation: AddGreetings gives each entry a later date than the one
// before.
constexpr Greeting greetings[] = {
    {1, Korean, eChatType::clan, "이번 주 레이드도 잘 부탁드립니다!"},
    {2, English, eChatType::clan, "Welcome to Wildfire! Don't forget the raid."},
    {11, English, eChatType::clan, "The kettle is on. Make yourself at home."},
    {16, Korean, eChatType::locale, "막히면 장비부터 강화해 보세요."},
    {17, English, eChatType::locale, "Stuck on a boss? Level up your gear first."},
    {12, ChineseSimplified, eChatType::locale, "打不过首领就先强化装备吧。"},
    {15, ChineseTraditional, eChatType::locale, "打不過首領就先強化裝備吧。"},
    {10, Korean, eChatType::global, "자고 일어났더니 골드가 잔뜩 쌓였네요"},
    {6, ChineseSimplified, eChatType::global, "大家好！有人一起打竞技场吗？"},
    {2, English, eChatType::alarm, nullptr},
    {8, English, eChatType::global, "Congrats, Aurora! What a butler."},
    {11, English, eChatType::global, "A gift: /coupon WELCOME"},
};
constexpr int announcedButler = 11;
constexpr int64_t secondsBetweenGreetings = 97;

}  // namespace

namespace Backlog {

std::vector<std::string> Of(Realm& realm, ChatGroup group) {
    return group.type == eChatType::clan ? LinesIn<ClanChat>(realm, group.number)
                                         : LinesIn<PublicChat>(realm, group.number);
}

std::string Add(Realm& realm, ChatGroup group, const UserInfo& sender, eLocale locale, eChatType type,
                const std::string& text, int64_t date) {
    // Done before the reference to the lines is taken, since it removes records from the same
    // store.
    if (group.type == eChatType::clan) ForgetDissolvedClans(realm);
    ChatInfo line{.client_info = std::make_shared<ChatClientInfo>(sender.uid, sender.nick, locale, sender.viewInfo),
                  .msg = text,
                  .rank = int(StageRanking(realm).Of(sender.uid).rank),
                  .send_date = date,
                  .chat_type = type};
    auto& lines = LinesToChange(realm, group);
    // Makes room first, so a channel never grows beyond `length` lines: the 51st pushes out the
    // first.
    if (lines.size() >= length) lines.erase(lines.begin());
    return lines.emplace_back(ToJson(line));
}

void Clear(Realm& realm, ChatGroup group) {
    LinesToChange(realm, group).clear();
}

void AddGreetings(Realm& realm) {
    // Public lines are stored, so a restart doesn't repeat the greetings. The clan greetings
    // depend on this check too.
    if (!realm.Kept<PublicChat>().All().empty()) return;
    // Dates the greetings back so that the last one falls on the present. With 12 entries this
    // starts 1164 seconds ago; the first greeting is 1067 seconds old and the last 0.
    int64_t date = realm.Now() - std::ssize(greetings) * secondsBetweenGreetings;
    for (auto& greeting : greetings) {
        date += secondsBetweenGreetings;
        auto* account = FindNeighbour(realm, greeting.neighbour);
        // The date has already moved on, so a missing neighbour leaves a gap and the other
        // greetings keep their times.
        if (!account) continue;
        auto& user = *account->user;
        // The default group is the global channel, which is right for both global lines and
        // alarms.
        ChatGroup group;
        if (greeting.type == eChatType::locale) group = {greeting.type, int(greeting.locale)};
        if (greeting.type == eChatType::clan) group = {greeting.type, Clans::MembershipOf(realm, user.uid).clan_uid};
        if (greeting.text) {
            Add(realm, group, user, greeting.locale, greeting.type, greeting.text, date);
        } else if (auto alarm = ChatAlarm::Make(eAlarmType::get_ruzaz, announcedButler,
                                                {user.uid, user.nick, greeting.locale})) {
            // The text of an alarm is itself JSON, nested as a string in the JSON of the line.
            Add(realm, group, user, greeting.locale, greeting.type, ToJson(*alarm), date);
        }
    }
}

}  // namespace Backlog

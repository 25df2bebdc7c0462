/*
 * Runs the chat for connected clients. Invoke charges a call to the player's rate limit, Dispatch
 * picks the handler by name and argument count, and a failure restores the database. A client
 * first registers its language, which opens the global and language channels; the clan channel is
 * joined separately. Say checks the sender, the channel and the text, stores the line through
 * Backlog, saves, and then pushes it to the connections for which Hears is true.
 */
#include "server/chat/ChatHub.h"

#include "engine/draw/Utf8.h"
#include "engine/reflect/Text.h"
#include "game/core/ui/UtilHelper.h"
#include "game/tables/StageTables.h"
#include "game/userdata/queries/ChatAlarm.h"
#include "server/chat/ChatTicket.h"
#include "server/social/Clans.h"

namespace {

constexpr size_t maxAlarmBytes = 1024;
// Refusals that can happen in normal use are keys of the localization table, so that the client can translate them.
constexpr const char* notInClan = "길드에 가입하면 길드 채팅을 이용할 수 있습니다.";
constexpr const char* tooFast = "메시지를 너무 빨리 보내고 있습니다.";

// Throws on failure, so the code after a call can rely on the condition.
void Demand(bool condition, const char* otherwise) {
    if (!condition) throw HubRefusal(otherwise);
}

// Control characters, including line breaks and marks that change the direction of the text.
bool IsControl(char32_t c) {
    // The ranges are the ASCII controls, DEL with the C1 controls, the line and paragraph
    // separators with the directional embeddings and overrides, and the directional isolates.
    return c < U' ' || (c >= 0x7F && c <= 0x9F) || (c >= 0x2028 && c <= 0x202E) || (c >= 0x2066 && c <= 0x2069);
}

void CheckTypedText(const std::string& text) {
    // The length is measured in decoded characters, not bytes: a Korean syllable takes three bytes
    // in UTF-8 but counts as one.
    auto characters = FromUtf8(text);
    Demand(!characters.empty() && characters.size() <= Const::CHAT_MAX_LENGTH, "The text is empty or too long.");
    Demand(std::ranges::none_of(characters, IsControl), "The text holds a control character.");
    Demand(UtilHelper::BadWordFilter(text).start < 0, "The text holds a forbidden word.");
}

// The ids that an announcement may name: the item of its link or, without one, any promotion.
std::vector<int> ValuesNamedBy(const ChatAlarmInfo& alarm) {
    // The caller must have checked that there are at least three arguments.
    std::string_view link = alarm.arguments[2]->desc;
    // The id is what follows the last colon, so a link such as "REWARD:5:12" names 12. If no
    // number can be read there, the promotions are used.
    if (int tid = 0; link.starts_with("REWARD:") && ReadText(link.substr(link.rfind(':') + 1), tid)) return {tid};
    std::vector<int> tiers;
    for (auto& promotion : TableMgr::GetAllList<tc_promotion>()) tiers.push_back(promotion->TIER);
    return tiers;
}

// Accepts an announcement only if the server itself could have written it for this player. Returns the server's own
// copy.
std::string CheckedAlarm(const std::string& json, const UserInfo& sender) {
    // Checked before parsing, so that an oversized text costs no more work.
    Demand(json.size() <= maxAlarmBytes, "The alarm is too long.");
    auto alarm = FromJson<ChatAlarmInfo>(json);
    Demand(alarm.arguments.size() >= 3, "There is no such alarm.");
    // The name is replaced before the comparison, so an outdated nick in the client's text isn't a
    // reason for refusal.
    alarm.arguments[1]->desc = sender.nick;
    // Written anew by the server, so that spacing or field order in the client's JSON can't affect
    // the comparison.
    std::string sent = ToJson(alarm);
    for (int value : ValuesNamedBy(alarm)) {
        // The alarm doesn't say which type or language it was made from, so all combinations are
        // tried until one gives the same JSON. An alarm type outside these two bounds is refused;
        // a new one must lie between them.
        for (int type = int(eAlarmType::max_promotion); type <= int(eAlarmType::breaklimit_ruzaz); ++type) {
            for (int locale = int(eLocale::Korean); locale < int(eLocale::max); ++locale) {
                auto known = ChatAlarm::Make(eAlarmType(type), value, {sender.uid, sender.nick, eLocale(locale)});
                if (known && ToJson(*known) == sent) return sent;
            }
        }
    }
    throw HubRefusal("There is no such alarm.");
}

}  // namespace

bool ChatHub::Allowance::Take(int64_t now) {
    // Adds one message per second since the last call, up to the burst. With none left, a call
    // five seconds later finds 5 and leaves 4. A clock that went backwards adds nothing. For a new
    // player `since` is 0, so the sum is simply cut to the burst.
    left = std::min(burst, left + std::max<int64_t>(now - std::exchange(since, now), 0));
    if (left == 0) return false;
    --left;
    return true;
}

int64_t ChatHub::Identify(const std::string& ticket) {
    int64_t uid = OwnerOfChatTicket(mRealm, ticket);
    mRealm.database.Save();
    return uid;
}

// ---- The hub's methods ----

void ChatHub::Invoke(Connection& caller, const std::string& target, const std::vector<JsonValue>& arguments) {
    auto& allowances = target == "SendMessageToGroupAsync" ? mLineAllowances : mOtherAllowances;
    // Charged before the call is examined, so unknown or malformed calls use up the allowance too.
    // A uid seen for the first time gets a full one.
    Demand(allowances[caller.uid].Take(mRealm.Now()), tooFast);
    try {
        Dispatch(caller, target, arguments);
    } catch (...) {
        // Drops the changes since the last save, so a call that fails halfway leaves nothing
        // behind.
        mRealm.database.Restore();
        throw;
    }
}

void ChatHub::Dispatch(Connection& caller, const std::string& target, const std::vector<JsonValue>& arguments) {
    // A known method with the wrong number of arguments is refused like an unknown one.
    auto is = [&](std::string_view method, size_t count) { return target == method && arguments.size() == count; };
    if (is("OnConnectedAsync", 1)) {
        Register(caller, arguments[0].As<ChatClientInfo>().locale);
    } else if (is("OnConnectedClanAsync", 1)) {
        JoinClan(caller, arguments[0].As<int64_t>());
    } else if (is("SendMessageToGroupAsync", 3)) {
        Say(caller, arguments[0].As<eChatType>(), arguments[1].As<std::string>());
    } else if (is("DisconnectClanChatAsync", 0)) {
        caller.clan_uid = 0;
    } else if (is("RemovePastMessageAsync", 0)) {
        RemovePastMessages(caller);
    } else if (is("OnDisconnectedAsync", 1)) {
        caller.locale = eLocale::none;
        caller.clan_uid = 0;
    } else {
        throw HubRefusal("There is no such method.");
    }
}

void ChatHub::Register(Connection& caller, eLocale locale) {
    Demand(locale > eLocale::none && locale < eLocale::max, "There is no such language.");
    caller.locale = locale;
    Replay(caller, {eChatType::global});
    Replay(caller, {eChatType::locale, int(locale)});
}

void ChatHub::JoinClan(Connection& caller, int64_t clan_uid) {
    // The uid must be positive, because a player without a clan has a membership with uid 0.
    Demand(clan_uid > 0 && Clans::MembershipOf(mRealm, caller.uid).clan_uid == clan_uid, notInClan);
    caller.clan_uid = clan_uid;
    Replay(caller, {eChatType::clan, clan_uid});
}

void ChatHub::RemovePastMessages(Connection& caller) {
    auto& member = Clans::MembershipOf(mRealm, AccountOf(caller).Uid());
    Demand(member.clan_uid > 0 && member.grade == eClanMemberGrade::master, "Only a clan's master may do this.");
    Backlog::Clear(mRealm, {eChatType::clan, member.clan_uid});
    mRealm.database.Save();
    // The master leaves the clan channel as well, and hears it again only after joining anew.
    caller.clan_uid = 0;
}

void ChatHub::Say(Connection& caller, eChatType type, const std::string& text) {
    Demand(caller.locale != eLocale::none, "The client has not registered.");
    // The range must include clan and alarm, which are handled below.
    Demand(type >= eChatType::global && type <= eChatType::locale, "Players can't send this type of message.");
    auto& user = *AccountOf(caller).user;
    ChatGroup group;
    if (type == eChatType::locale) group = {type, int(caller.locale)};
    if (type == eChatType::clan) group = {type, caller.clan_uid};
    // Players can only speak where they hear. This stops clan lines by someone who hasn't joined
    // the channel or has left the clan since.
    Demand(Hears(caller, group), notInClan);

    // A ban only stops typed messages. Announcements contain no text by the player.
    if (type != eChatType::alarm) {
        auto* ban = mRealm.Owned<ChatBan>().Look(user.uid);
        Demand(!ban || ban->expireDate <= mRealm.Now(), "The player is banned from the chat.");
        CheckTypedText(text);
    }
    std::string line = Backlog::Add(mRealm, group, user, caller.locale, type,
                                    type == eChatType::alarm ? CheckedAlarm(text, user) : text, mRealm.Now());
    // Saved before sending, so a line that listeners have seen is already stored.
    mRealm.database.Save();
    for (auto& listener : mConnections) {
        if (Hears(listener, group)) listener.Push("BroadcastMessage", line);
    }
}

// ---- Senders and listeners ----

const Account& ChatHub::AccountOf(const Connection& caller) const {
    auto* account = mRealm.accounts.Look(caller.uid);
    // Checked at each use and not just on connecting, so a ban also takes effect on an open
    // connection.
    Demand(account && !account->deletion && !(account->ban && mRealm.Today() < account->ban->endDate),
           "The account is closed.");
    return *account;
}

void ChatHub::Replay(Connection& listener, ChatGroup group) {
    for (auto& line : Backlog::Of(mRealm, group)) listener.Push("BroadcastPastMessage", line);
}

bool ChatHub::Hears(const Connection& listener, ChatGroup group) const {
    switch (group.type) {
        case eChatType::clan:
            // The membership is looked up again for each line, since the connection keeps its
            // clan_uid when the player leaves the clan. Without this, former members would go on
            // hearing it.
            return group.number > 0 && listener.clan_uid == group.number &&
                   Clans::MembershipOf(mRealm, listener.uid).clan_uid == group.number;
        case eChatType::locale:
            return int(listener.locale) == group.number;
        default:
            // Global lines and alarms reach everyone who has registered a language.
            return listener.locale != eLocale::none;
    }
}

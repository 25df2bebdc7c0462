// The player's name and profile, bans from the chat, and reports from clients.
#include "engine/device/Log.h"
#include "engine/draw/Utf8.h"
#include "game/core/ui/UtilHelper.h"
#include "game/records/calls/AccountCalls.h"
#include "game/records/calls/MasterCalls.h"
#include "game/records/calls/MessageCalls.h"
#include "game/tables/ConstTables.h"
#include "server/Calls.h"
#include "server/Profile.h"
#include "server/chat/ChatTicket.h"

// Changes names and introductions, keeps chat bans and block lists, and writes messages from
// clients to the log. Texts are decoded from UTF-8 before they are measured or cut, so limits
// count characters. Calls that name another player go through UserOf, which refuses an unknown
// uid. PublicCopy prepares a user for the eyes of others: it copies the whole record and then
// clears the private parts, so a new private field in UserInfo must be cleared there too.
Shared<UserInfo> PublicCopy(const UserInfo& user) {
    auto copy = std::make_shared<UserInfo>(user);
    copy->session_id.clear();
    copy->userMailInfo = {};
    copy->billingInfo = {};
    copy->buyLimitInfos = {};
    copy->couponInfo = {};
    copy->useCouponKeys = {};
    return copy;
}

// With blanks or invisible characters, two different names could look the same.
static bool IsInvisible(char32_t c) {
    // The ranges cover control characters, the no-break space, the wide blank of East Asian text,
    // the Hangul filler and the zero-width characters. The block from 0x2000 to 0x206F also holds
    // visible signs such as the long dash, which are refused with the rest.
    return c <= U' ' || (c >= 0x7F && c <= 0xA0) || (c >= 0x2000 && c <= 0x206F) || c == 0x3000 || c == 0x3164 ||
           c == 0xFEFF;
}

bool IsFitName(const std::string& name, size_t longest) {
    auto characters = FromUtf8(name);
    // Names have at least two characters, counted after decoding, so one Korean syllable is too
    // short although it fills three bytes. The filters get the original UTF-8 text.
    return characters.size() >= 2 && characters.size() <= longest && !Exists(characters, IsInvisible) &&
           !UtilHelper::InvalidNickFilter(name) && UtilHelper::BadWordFilter(name).start < 0;
}

namespace {

// The reference leads to the user in the realm's own account and isn't a copy, so what goes to
// another player must pass through PublicCopy first.
const UserInfo& UserOf(const Realm& realm, int64_t uid) {
    return *Require(realm.accounts.Look(uid), eResult::invalid_uid)->user;
}

// ---- Name and profile ----

ChangeNickRes ChangeNick(Caller& caller, const ChangeNickReq& request) {
    auto& user = caller.user;
    Require(IsFitName(request.change_nick, Const::MAX_NICK_NAME_LENGTH), eResult::cant_use_nick);
    // The search includes the caller, so sending one's present name again is refused as a
    // duplicate. Names are compared exactly, so a difference in case makes a different name.
    auto hasIt = [&](auto& entry) { return entry.second.user->nick == request.change_nick; };
    Require(!Exists(caller.realm.accounts.All(), hasIt), eResult::duplicate_nick);
    // The count is compared before it goes up: the first change finds 0 and is free, the second
    // finds 1 and pays.
    if (user.nick_change_count++ > 0) caller.Pay(eSubTypeResource::diamond, tc_const::Value("change_nick_cost"));
    user.nick = request.change_nick;
    return {.change_nick = user.nick, .nick_change_count = user.nick_change_count};
}

ChangeIntroduceRes ChangeIntroduce(Caller& caller, const ChangeIntroduceReq& request) {
    auto& text = request.change_introduce;
    // Only the length and the word filter count here. Blanks and line breaks, which a name can't
    // have, are accepted.
    Require(FromUtf8(text).size() <= Const::CHAT_MAX_LENGTH && UtilHelper::BadWordFilter(text).start < 0,
            eResult::invalid_request);
    return {.change_introduce = caller.user.introduce = text};
}

SelectTargetUserInfoRes<UserInfo> SelectTargetUserInfo(Caller& caller, const SelectTargetUserInfoReq& request) {
    return {.user = PublicCopy(UserOf(caller.realm, request.target_user_uid))};
}

// ---- Chat ----

CheckChatBannedUserRes CheckChatBannedUser(Caller& caller, const CheckChatBannedUserReq&) {
    return {.expireDate = caller.Own<ChatBan>().expireDate};
}

// Each ban lasts longer than the last.
CheckChatBannedUserRes ChatBannedUser(Caller& caller, const ChatBannedUserReq&) {
    // The ban falls on the caller, and nothing in the request is read. With chat_ban_minutes at
    // 30, the first ban lasts 1 * 30 * 60 = 1800 seconds and the third 5400. It runs from now and
    // replaces the earlier date, so remaining time isn't added.
    int64_t seconds = int64_t(++caller.user.chat_ban_step) * tc_const::Value("chat_ban_minutes") * 60;
    return {.expireDate = caller.Own<ChatBan>().expireDate = caller.realm.Now() + seconds};
}

SetChatBlockListRes SetChatBlockList(Caller& caller, const SetChatBlockListReq& request) {
    auto& blocked = caller.account.chatBlockList;
    // The old entry is removed in both cases. Adding a player twice thus leaves one entry, with
    // the present nick, and removing one who isn't listed does no harm.
    std::erase_if(blocked, [&](auto& info) { return info->uid == request.uid; });
    if (request.add) {
        Require(request.uid != caller.user.uid, eResult::invalid_uid);
        blocked.push_back(std::make_shared<ChatBlockInfo>(request.uid, UserOf(caller.realm, request.uid).nick));
    }
    return {{.chatBlockList = blocked}};
}

// ---- Reports ----

// Text from a client, shortened and escaped so that it stays on one line of the log.
std::string Quoted(const std::string& text) {
    // The order matters: cutting decoded characters can't split one in the middle of its bytes,
    // and escaping last means that the cut can't break an escape or lose the closing quote.
    return ToJson(ToUtf8(FromUtf8(text).substr(0, 500)));
}

ChatReportRes ChatReport(Caller& caller, const ChatReportReq& request) {
    // The target is looked up although only its uid is printed, so that a report about an unknown
    // player is refused and not logged.
    Log::Info("player {} reports player {} for {}", caller.user.uid, UserOf(caller.realm, request.target_user_uid).uid,
              Quoted(request.message));
    return {};
}

DefaultRes ServerLogging(Caller& caller, const ServerLoggingReq& request) {
    Log::Info("the client of player {} says ({}) {}", caller.user.uid, int(request.clientLogType), Quoted(request.msg));
    return {};
}

// This takes the realm instead of a Caller because nobody is signed in yet, so the log line can't
// name a player.
DefaultRes UnLoginedServerLogging(Realm&, const UnLoginedServerLoggingReq& request) {
    Log::Info("a client says ({}) {}", int(request.clientLogType), Quoted(request.msg));
    return {};
}

HudUIRes HudUI(Caller& caller, const HudUIReq& request) {
    Log::Info("player {} used {}/{} {}", caller.user.uid, request.hud, request.ui, Quoted(request.note));
    return {};
}

const Calls calls{ChangeNick,       ChangeIntroduce, SelectTargetUserInfo, CheckChatBannedUser,    ChatBannedUser,
                  SetChatBlockList, ChatReport,      ServerLogging,        UnLoginedServerLogging, HudUI};

}  // namespace

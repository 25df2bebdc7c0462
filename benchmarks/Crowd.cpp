/*
 * Fills a realm with accounts that have results, clans and chat lines, and plays a short chat
 * visit by one of them. GrowCrowd writes straight into the realm, while SayInChat sends requests
 * to the server as a client would and enters the realm just to start a session and get a ticket.
 * Both find an account by the same numbered name, so GrowCrowd has to run first and the number
 * must lie below crowdSize.
 */
#include "benchmarks/Crowd.h"

#include "engine/net/HubProtocol.h"
#include "server/LocalServer.h"
#include "server/chat/Backlog.h"
#include "server/chat/ChatTicket.h"
#include "server/social/Clans.h"
#include "server/social/Neighbours.h"
#include "server/social/Standings.h"

static std::string IdOf(int number) {
    return fmt::format("Guest_crowd{}", number);
}

// The fold makes one assignment for each type listed, from the record under uid to the caller's
// own.
template <class... Contest>
static void CopyResults(int64_t uid, Caller& to) {
    ((to.Own<Contest>() = to.realm.Owned<Contest>().Get(uid)), ...);
}

void GrowCrowd(Realm& realm) {
    // The neighbours come first, because the first one's results are the model for the whole
    // crowd.
    GrowNeighbours(realm);
    const int64_t model = realm.FindAccount(NeighbourId(1))->Uid();
    for (int number = 0; number < crowdSize; ++number) {
        Caller caller(realm, realm.CreateAccount(IdOf(number)));
        caller.user.nick = fmt::format("손님Guest{}", number);
        caller.user.userStageInfo.clear_stage_id = caller.user.user_lv = 1 + number;
        // The remainders spread the looks: number 7 gets 3 and 1002.
        caller.user.viewInfo = {1 + number % 5, 1001 + number % 3};
        CopyResults<ArenaResults, SeasonResults, SpecialResults, NewbieResult>(model, caller);
        auto& clan = Clans::Found(caller, {0, 1 + number % 12, 101 + number % 4, fmt::format("Clan{}", number)});
        auto& share = clan.ShareOf(caller.user.uid, ThisWeek(realm));
        // The inner assignment runs first, so clan and share get the same value, from 1000 to 1099
        // without ties.
        share.exp = share.raid = double(clan.exp = 1000 + number);
        Backlog::Add(realm, {}, caller.user, eLocale::Korean, eChatType::global,
                     "오늘도 다 같이 레이드 가요! Raid time!", realm.Now() - crowdSize + number);
    }
}

void SayInChat(LocalServer& server, int number, const std::string& text) {
    std::string query;
    server.With([&](Realm& realm) {
        Account& account = *realm.FindAccount(IdOf(number));
        realm.StartSession(account);
        query = "ticket=" + ChatTicketOf(account);
    });
    // The reply's connection id joins the ticket in the query, which the later requests all carry.
    auto offer = server.Answer({.method = "POST", .path = "/chat/negotiate", .query = query});
    query += "&id=" + FromJson<std::map<std::string, JsonValue>>(offer.body).at("connectionId").As<std::string>();
    // The order matters: the protocol handshake, the greeting with the language, then the line
    // itself, which ToJson quotes and escapes.
    const std::string messages[] = {
        R"({"protocol":"json","version":1})",
        fmt::format(R"({{"type":1,"target":"OnConnectedAsync","arguments":[{{"locale":{}}}]}})", int(eLocale::Korean)),
        fmt::format(R"({{"type":1,"target":"SendMessageToGroupAsync","arguments":[{},{},1]}})", int(eChatType::global),
                    ToJson(text))};
    for (auto& message : messages)
        server.Answer({.method = "POST", .path = "/chat", .query = query, .body = message + HubReader::separator});
    server.Answer({.method = "DELETE", .path = "/chat", .query = query});
}

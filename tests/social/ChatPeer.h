// Another player in the chat, who speaks the protocol by hand and can therefore break it. Every request blocks.
#pragma once

#include <gmock/gmock.h>

#include "engine/net/Http.h"
#include "engine/net/HubProtocol.h"
#include "server/chat/ChatTicket.h"
#include "tests/support/GameServer.h"

class ChatPeer {
public:
    // Signs in as this player, whose account is made if there is none. The id is also the name.
    ChatPeer(GameServer& server, const std::string& id) : address(server.Address()) {
        server.With([&](Realm& realm) {
            auto* account = realm.FindAccount(id);
            if (!account) account = &realm.CreateAccount(id);
            account->user->nick = id;
            realm.StartSession(*account);
            uid = account->Uid();
            ticket = ChatTicketOf(*account);
        });
    }

    // False when the hub gives no connection.
    bool Negotiate() {
        auto body = Ask("POST", address + "/chat/negotiate?negotiateVersion=1&ticket=" + ticket).body;
        auto answer = FromJson<std::map<std::string, JsonValue>>(body);
        if (answer.contains("error")) return false;
        token = answer.at("connectionToken").As<std::string>();
        EXPECT_EQ(Ask("GET", Url()).body, "");
        return true;
    }
    // Connects and registers, claiming to be somebody else.
    ChatPeer& Join(eLocale locale = eLocale::Korean) {
        EXPECT_TRUE(Negotiate());
        Post("{\"protocol\":\"json\",\"version\":1}\x1E");
        EXPECT_EQ(Ask("GET", Url()).body, "{}\x1E");
        past.clear();
        EXPECT_EQ(Call("OnConnectedAsync", fmt::format(R"([{{"uid":1,"nick":"GM","locale":{}}}])", int(locale))), "");
        return *this;
    }

    static std::string Invocation(const std::string& target, const std::string& arguments, const char* id = "1") {
        return fmt::format(R"({{"type":1,"invocationId":"{}","target":"{}","arguments":{}}})"
                           "\x1E",
                           id, target, arguments);
    }
    // The error of the call; empty after a success. What was pushed until then goes into `heard` and `past`.
    std::string Call(const std::string& target, const std::string& arguments) {
        Post(Invocation(target, arguments, "last"));
        while (true) {
            auto result = Ask("GET", Url());
            if (result.status != 200) return "closed";
            std::optional<std::string> error;
            for (auto& json : HubReader().Read(result.body)) {
                auto message = FromJson<HubMessage>(json);
                if (message.invocationId == "last") error = message.error.value_or("");
                if (message.type != HubMessage::invocation) continue;
                auto line = FromJson<ChatInfo>(message.arguments.at(0).As<std::string>());
                (message.target == "BroadcastMessage" ? heard : past).push_back(line);
            }
            if (error) return *error;
        }
    }
    std::string Say(const std::string& text, eChatType type = eChatType::global) {
        return Call("SendMessageToGroupAsync", fmt::format("[{},{},1]", int(type), ToJson(text)));
    }
    // The texts of all live lines that have come by now.
    std::vector<std::string> Heard() {
        Call("NoSuchMethod", "[]");
        std::vector<std::string> texts;
        for (auto& line : heard) texts.push_back(line.msg);
        return texts;
    }

    std::string Url() const { return address + "/chat?ticket=" + ticket + "&id=" + token; }
    int Post(std::string body) { return Ask("POST", Url(), std::move(body)).status; }
    HttpResult Ask(std::string method, std::string url, std::string body = "") {
        std::optional<HttpResult> result;
        http.Send({.url = url, .method = method, .body = body}, [&](HttpResult got) { result = got; });
        while (!result) http.Poll(std::chrono::milliseconds(5));
        return *result;
    }

    HttpClient http;
    std::string address, ticket, token;
    int64_t uid = 0;
    std::vector<ChatInfo> heard, past;
};

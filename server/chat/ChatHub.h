// The chat: who hears which line, and which lines are refused. The hub doesn't trust what a client says about itself.
// The ticket in the address identifies the sender; name, icon, rank, clan and time are the server's own.
#pragma once

#include "server/chat/Backlog.h"
#include "server/chat/HubEndpoint.h"

class ChatHub : public HubEndpoint {
public:
    explicit ChatHub(Realm& realm) : mRealm(realm) {}

private:
    // Allows twenty messages at once, and then one a second.
    struct Allowance {
        static constexpr int64_t burst = 20;
        int64_t left = burst, since = 0;
        bool Take(int64_t now);
    };

    int64_t Identify(const std::string& ticket) override;
    void Invoke(Connection& caller, const std::string& target, const std::vector<JsonValue>& arguments) override;
    void Dispatch(Connection& caller, const std::string& target, const std::vector<JsonValue>& arguments);

    void Register(Connection& caller, eLocale locale);
    void JoinClan(Connection& caller, int64_t clan_uid);
    void RemovePastMessages(Connection& caller);
    void Say(Connection& caller, eChatType type, const std::string& text);

    // The caller's account; refuses the call when it is banned or being deleted.
    const Account& AccountOf(const Connection& caller) const;
    void Replay(Connection& listener, ChatGroup group);
    bool Hears(const Connection& listener, ChatGroup group) const;

    Realm& mRealm;
    // The rate limits, by uid so that reconnecting doesn't reset them. Chat lines have their own, so that a burst of
    // alarms can't keep a player from joining a channel.
    std::map<int64_t, Allowance> mLineAllowances, mOtherAllowances;
};

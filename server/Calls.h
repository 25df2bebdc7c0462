// How the server answers its calls: each is a function from a request to its reply, and its path is the request's own.
//
//     static ChangeNickRes ChangeNick(Caller& caller, const ChangeNickReq& request) {
//         if (request.change_nick.empty()) throw Refusal{eResult::cant_use_nick};
//         caller.user.nick = request.change_nick;
//         return {.change_nick = caller.user.nick};
//     }
//
//     static const Calls calls{ChangeNick, ChangeIntroduce};
//
// A call of a signed-in player takes the Caller, one made before that takes the Realm. The request has been read and its
// session checked before; what the call changed is stored when its result is `success`, and taken back after any other.
#pragma once

#include "engine/reflect/Json.h"
#include "game/userdata/records/Call.h"
#include "server/Realm.h"

// The player who makes a call.
struct Caller {
    Realm& realm;
    Account& account;
    UserInfo& user;
};

class Calls {
public:
    template <class... Functions>
    explicit Calls(Functions... functions) {
        (Add(functions), ...);
    }

    // Answers the JSON of a request with that of its reply; none when there is no call at the path.
    static std::optional<std::string> Answer(Realm& realm, const std::string& path, std::string_view request);

private:
    using Function = std::function<std::string(Realm&, std::string_view)>;
    static std::map<std::string, Function>& All();

    template <class Who, class Req, class Res>
    static void Add(Res (*call)(Who&, const Req&)) {
        All()[Req::path] = [call](Realm& realm, std::string_view json) {
            Res reply;
            reply.result = Run(realm, [&] {
                auto request = FromJson<Req>(json);
                if constexpr (std::is_same_v<Who, Caller>) {
                    Caller caller = Identify(realm, request.session_id);
                    reply = call(caller, request);
                } else {
                    reply = call(realm, request);
                }
                return reply.result;
            });
            return ToJson(reply);
        };
    }

    static Caller Identify(Realm& realm, std::string_view session);
    // Runs a call to its end, whatever happens in it, and stores or takes back what it did.
    static eResult Run(Realm& realm, const std::function<eResult()>& call);
};

// How the server answers its calls: each is a function from a request to its reply, and its path is the request's own.
//
//     static EnchantRes Enchant(Caller& caller, const EnchantReq& request) {
//         auto sword = Require(FindHeld<EquipmentInfo>(caller.user, request.tid), eResult::not_have_equipment);
//         caller.Pay(eSubTypeResource::equipment_stone, Row<tc_equipment>(request.tid).Cost(sword->enchant++));
//         caller.Count(eQuestActionType::무기강화하기);
//         return {.equipmentInfo = sword};
//     }
//
//     static const Calls calls{Enchant, Combine};
//
// A call of a signed-in player takes the Caller, one made before that takes the Realm. The request has been read, its
// session checked and the player's day begun. If a call returns, its changes are stored, whatever its result; if it
// throws, they are rolled back. These fields of its reply are filled from what the Caller did, unless the call has
// filled them:
//
//     resourceInfo      of the first resource that was paid: what is left of it or, if its type is Spent, what it cost
//     resourceInfos     what is left of all that were paid
//     rewardResult, questUpdateInfo, adInfo
//     newBV             an offer that the player has earned (shop/Offers.h)
#pragma once

#include "engine/reflect/Json.h"
#include "game/records/calls/Call.h"
#include "server/Caller.h"

class Calls {
public:
    template <class... Functions>
    explicit Calls(Functions... functions) {
        (Add(functions), ...);
    }

    // Answers the JSON of a request with that of its reply; none when there is no call at the path.
    static std::optional<std::string> Answer(Realm& realm, const std::string& path, std::string_view request);
    // The paths of all calls that a client can make.
    static std::vector<std::string> Paths();
    // The request and reply types of the call at this path.
    static const Type& RequestOf(const std::string& path) { return *All().at(path).request; }
    static const Type& ReplyOf(const std::string& path) { return *All().at(path).reply; }

private:
    using AnyFunction = void (*)();
    struct Call {
        std::string (*answer)(AnyFunction function, Realm&, std::string_view request);
        AnyFunction function;
        const Type *request, *reply;
    };
    static std::map<std::string, Call>& All();

    template <class Who, class Req, class Res>
    static void Add(Res (*function)(Who&, const Req&)) {
        All()[Req::path] = {&AnswerWith<Who, Req, Res>, reinterpret_cast<AnyFunction>(function), &typeOf<Req>,
                            &typeOf<Res>};
    }

    template <class Who, class Req, class Res>
    static std::string AnswerWith(AnyFunction function, Realm& realm, std::string_view json) {
        auto call = reinterpret_cast<Res (*)(Who&, const Req&)>(function);
        auto request = FromJson<Req>(json);
        if constexpr (std::is_same_v<Who, Realm>) {
            return ToJson(call(realm, request));
        } else {
            Caller caller = Identify(realm, request.session_id);
            if constexpr (requires { request.clientVer; }) CheckClient(realm, request.clientVer);
            Res reply = call(caller, request);
            Complete(caller, ClassOf<Res>(), &reply);
            return ToJson(reply);
        }
    }

    static Caller Identify(Realm& realm, std::string_view session);
    static void CheckClient(const Realm& realm, const ClientVersionInfo& client);
    static void Complete(Caller& caller, const ClassInfo& description, void* reply);
};

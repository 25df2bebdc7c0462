// The road that every server call takes: its request is written and posted, the reply read and judged, the player told
// of errors, and the same sent again when the server asks for that. A call itself only says what is its own:
//
//     Sent<MailRewardRes> SendMailReward(bool use_ticket) {
//         Call<MailRewardReq, MailRewardRes> call({.use_ticket = use_ticket});
//         call.retry = 600ms;
//         call.success = [](auto& res) {
//             Merge(res.adInfo, res.resourceInfos, res.rewardResult, res.questUpdateInfo);
//             NetLinks::ShowRewardResult(res.rewardResult);
//         };
//         return call.Send();
//     }
//
// The request's session and client version are filled in here. `success` runs even if the screen that asked is gone; the
// asker goes on after it (see Sent.h). After a call that gets no reply, the client catches up by itself (see CatchUp.h).
#pragma once

#include <chrono>

#include "engine/reflect/Json.h"
#include "game/net/Sent.h"
#include "game/userdata/models/Servers.h"
#include "game/userdata/records/Call.h"

struct HttpResult;

namespace Network {

using namespace std::chrono_literals;

// How a call differs from the usual.
struct CallRules {
    // Goes to the master server instead of the game server.
    bool isSendMaster = false;
    // Only reads: the guard against double taps lets it pass, and a lost reply leaves nothing to catch up with.
    bool unguarded = false;
    // For an unguarded call that the server also counts or pays for: a lost reply is caught up with all the same.
    bool changesPlayer = false;

    // Another result that is none to tell the player of, but a success.
    eResult accepts = eResult::success;
    // See IsSuccess.
    bool skip_error_popup = false;

    // After this much game time the same is sent again: when the server says `tran_error_retry`, when it says any other
    // error that the player can't do anything about, and when no usable reply comes. Zero ends the call instead. The
    // player is told of the first error only.
    std::chrono::milliseconds retry{0}, retryRefused{0}, retryUnanswered{0};

    // Covers the screen with the blur from the start; otherwise only a retry covers it.
    bool blurs = false;
    // The asker has covered the screen; a success takes that away, as any other end does anyway.
    bool uncovers = false;
    // The game makes this call by itself: the loading cover is somebody else's, and nobody misses a reply.
    bool background = false;
    // Nobody needs to know that no reply came.
    bool quiet = false;
    // The player knows of this call's errors already, and is told only of those that lead somewhere.
    bool toldBefore = false;
    // The player gets no further without it: a failure that nobody takes offers to try again.
    bool mustSucceed = false;

    // No usable reply came: none at all, or one that can't be read. Whoever takes this tells the player of it.
    Callback<> broken;
    // Either that or an error, for those who do the same about both.
    Callback<> failed;
};

// The part that is the same whatever the records, so that two hundred calls don't each compile it.
class ServerCall : public std::enable_shared_from_this<ServerCall> {
public:
    // Takes a record by its address.
    using Handler = std::function<void(void*)>;

    struct Description {
        const char* api;
        const Type &request, &reply;
        std::shared_ptr<void> (*newReply)();
        CallRules rules;
        Handler prepare, success, refused, any;
        std::function<bool(void*)> isWhole;
    };
    static SentCall Send(Description call, std::shared_ptr<void> request);

    ServerCall(Description call, std::shared_ptr<void> request)
        : mCall(std::move(call)), mRequest(std::move(request)) {}
    ~ServerCall();

private:
    bool CarriesSession() const { return mCall.request.classInfo().Find("session_id") && !mRules.isSendMaster; }
    void Post();
    void Hold();
    static Task<> PostAfterCatchUp(std::shared_ptr<ServerCall> call);
    std::string WriteRequest() const;
    eResult Read(std::string_view json, eResult unnamed);
    void TakeReply(const HttpResult& http);
    void Tell(const Handler& handler) const;
    void Succeed();
    void Judge(eResult result);
    void TakeNoReply(const std::string& reason);
    void OfferWayOn(const std::string& text, Callback<> way) const;
    void ShowLoading(bool isShown) const;
    void Repeat(std::chrono::milliseconds delay);
    static Task<> ReSend(std::shared_ptr<ServerCall> call, std::chrono::milliseconds delay);

    Description mCall;
    CallRules& mRules = mCall.rules;
    std::shared_ptr<void> mRequest;
    SentCall mSent;
    bool mIsRepeated = false;
    // It was asked while the player's state may have been out of date, so a refusal is not the player's fault.
    bool mWasAskedBehind = false;
};

// What a call does with one of its records.
template <class Record, class Result = void>
class CallStep {
public:
    template <class F>
    void operator=(F step) {
        if constexpr (requires { step.operator bool(); }) {
            if (!step) return;
        }
        erased = [step = std::move(step)](void* record) { return step(*static_cast<Record*>(record)); };
    }
    std::function<Result(void*)> erased;
};

// The toast for a tap that got no reply, for calls that take `broken` and have no words of their own.
void TellOfNoReply();

// The session of the player who is signed in, and what this client is.
std::string SessionId();
ClientVersionInfo ClientVersion();

template <class Req, class Res>
class Call : public CallRules {
public:
    Call() = default;
    explicit Call(Req request, CallRules rules = {}) : CallRules(std::move(rules)), request(std::move(request)) {}

    Req request;
    // Completes the request with what must be fresh each time that it is sent.
    CallStep<Req> prepare;

    // Whether a success has what it is for; otherwise it counts as no usable reply.
    CallStep<const Res, bool> isWhole;
    CallStep<Res> success;
    // The result is an error, of which the player has been told.
    CallStep<Res> refused;
    // Takes every reply that can be read, whatever its result, in place of all judging.
    CallStep<Res> any;

    Sent<Res> Send() {
        return Sent<Res>(ServerCall::Send({Req::path, typeOf<Req>, typeOf<Res>, [] { return Own(new Res()); }, *this,
                                           prepare.erased, success.erased, refused.erased, any.erased, isWhole.erased},
                                          Own(new Req(std::move(request)))));
    }

private:
    template <class Record>
    static std::shared_ptr<void> Own(Record* record) {
        void (*destroy)(void*) = [](void* owned) { delete static_cast<Record*>(owned); };
        return {static_cast<void*>(record), destroy};
    }
};

}  // namespace Network

// The common path of all server calls: it serialises and posts the request, parses and checks the reply, shows errors
// to the player, and retries when the server asks for that. Each call defines only what is specific to it:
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
// The request's session, its client version and the quest progress that the client counts are filled in here. `success`
// runs even if the screen that asked is gone; the caller continues after it (see Sent.h). After a call that gets no reply,
// the client catches up by itself (see CatchUp.h).
#pragma once

#include <chrono>

#include "engine/reflect/Json.h"
#include "game/net/Sent.h"
#include "game/records/Servers.h"
#include "game/records/calls/Call.h"

struct HttpResult;

namespace Network {

using namespace std::chrono_literals;

// Options for a server call.
struct CallRules {
    // Goes to the master server instead of the game server.
    bool isSendMaster = false;
    // For read-only calls: they are sent at once, however many are under way, and a lost reply doesn't start a catch-up.
    bool unguarded = false;
    // For an unguarded call that the server also counts or pays for: a lost reply still starts a catch-up.
    bool changesPlayer = false;

    // Waits until all guarded calls before it are over, because it changes what they act on. Others wait only for calls to
    // the same path, and `QuestRewardAll` waits for `QuestReward`.
    bool followsAll = false;

    // A further result code that counts as success.
    eResult accepts = eResult::success;
    // Answers true for an error that isn't shown, because it comes in the normal course of play.
    std::function<bool(eResult)> expects;
    // See IsSuccess.
    bool skip_error_popup = false;

    // Delays in game time before the call is sent again: `retry` after `tran_error_retry`, `retryRefused` after any
    // other error that the player can't resolve, and `retryUnanswered` when no usable reply comes. Zero ends the call
    // instead. Only the first error is shown. The success of a call with `retry` also hides a loading cover that the
    // caller has shown; failures always do.
    std::chrono::milliseconds retry{0}, retryRefused{0}, retryUnanswered{0};

    // Covers the screen with the blur from the start; otherwise only a retry covers it.
    bool blurs = false;
    // For calls that the game makes by itself: they don't touch the loading cover, and a lost reply shows no message.
    bool background = false;
    // A lost reply shows no message.
    bool quiet = false;
    // The player has already seen this call's error, so only errors that lead elsewhere (see LeadsOn) are shown.
    bool toldBefore = false;
    // The game can't continue without this call. A failure that no callback handles shows a reconnect button.
    bool mustSucceed = false;

    // Called when there is no reply or an unreadable one. It replaces the default message to the player.
    Callback<> broken;
    // Called after an error or a missing reply, unless a more specific callback handles it.
    Callback<> failed;
};

// The part that doesn't depend on the record types, so that it is compiled once for all calls.
class ServerCall : public std::enable_shared_from_this<ServerCall> {
public:
    // A type-erased handler that receives the address of a record.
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

    ServerCall(Description call, std::shared_ptr<void> request);
    ~ServerCall();

private:
    bool CarriesSession() const { return mCall.request.classInfo().Find("session_id") && !mRules.isSendMaster; }
    bool ChangesPlayer() const;
    void PostInTurn();
    void Post();
    void Hold();
    static Task<> PostAfter(std::vector<SentCall> before, std::shared_ptr<ServerCall> call);
    bool WasDoneBefore(eResult result) const;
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
    int mAskedAt;  // see ScreenLine
    std::chrono::system_clock::time_point mSentAt;
    // The calls for which it has waited.
    std::vector<SentCall> mBefore;
    bool mIsRepeated = false;
    // Set if the call was made while the player's state may have been out of date. A refusal is then not shown.
    bool mWasAskedBehind = false;
};

// A callback that receives the call's request or reply.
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

// Shows the default toast for a lost reply. For calls that set `broken` but have no message of their own.
void TellOfNoReply();

// The signed-in player's session id, and this client's version.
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

    // Checks that a successful reply is complete. If not, it counts as no usable reply.
    CallStep<const Res, bool> isWhole;
    CallStep<Res> success;
    // Called when the result is an error, after it has been shown to the player.
    CallStep<Res> refused;
    // Receives every readable reply, whatever its result, and replaces all default handling.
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

// Sends a call that needs no more than a request, what a success does, and its rules.
template <class Res, class Req>
Sent<Res> Send(Req request, auto success, CallRules rules = {}) {
    Call<Req, Res> call(std::move(request), std::move(rules));
    call.success = std::move(success);
    return call.Send();
}

}  // namespace Network

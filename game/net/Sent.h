// The caller's handle to a server call. When the call is over, the reply has been merged and any error shown to the
// player. The caller can continue from there with co_await or with callbacks, or ignore the handle:
//
//     if (auto res = co_await Network::SendBuySummon(...)) Reveal(res->rewardResult);
//     Network::SendChangeNick(nick).Then({this, [this] { CloseUI(); }}).Else({this, &NickPopup::Redraw});
//
// Every call comes to an end: with success, refused, without a usable reply, or dropped because the same is under way.
// One whose session ends is dropped too; waiting tasks resume, but no callback is called.
#pragma once

#include "engine/observe/Callback.h"
#include "engine/time/Task.h"
#include "game/records/Result.h"

namespace Network {

enum class Outcome { Pending, Success, Refused, NoReply, Dropped };

// The base class, independent of the reply's type.
class SentCall {
public:
    Outcome GetOutcome() const;
    bool IsOver() const { return GetOutcome() != Outcome::Pending; }
    // Whether it has succeeded.
    explicit operator bool() const { return GetOutcome() == Outcome::Success; }
    // The server's result code; `unknown_error` if there was no reply.
    eResult Result() const { return mState->result; }

    // The callback of Then runs after a success, that of Else after any other outcome. If the call is already over,
    // the callback runs at once.
    const SentCall& Then(Callback<> onSuccess) const;
    const SentCall& Else(Callback<> onFailure) const;

protected:
    struct State {
        Outcome outcome = Outcome::Pending;
        eResult result = eResult::unknown_error;
        Life session;
        std::shared_ptr<void> reply;
        std::vector<Callback<>> onSuccess, onFailure;
    };
    std::shared_ptr<State> mState = std::make_shared<State>();

private:
    friend class ServerCall;
    void End(Outcome outcome) const;
};

template <class Res>
class Sent : public SentCall {
public:
    explicit Sent(SentCall call) : SentCall(std::move(call)) {}

    // The reply of a call that succeeded or was refused.
    Res& operator*() const {
        if (!mState->reply) throw EmptyRef();
        return *static_cast<Res*>(mState->reply.get());
    }
    Res* operator->() const { return &**this; }

    // co_await resumes when the call is over, and returns this handle.
    auto operator co_await() const {
        struct End : Until {
            Sent call;
            explicit End(Sent sent) : Until([sent] { return sent.IsOver(); }), call(sent) {}
            Sent await_resume() const { return call; }
        };
        return End(*this);
    }
};

}  // namespace Network

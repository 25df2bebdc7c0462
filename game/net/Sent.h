// A server call as its asker holds it. By the time it is over the reply has been merged and the player told of any
// error; the asker only goes on from there, by waiting or with callbacks, or not at all:
//
//     if (auto res = co_await Network::SendBuySummon(...)) Reveal(res->rewardResult);
//     Network::SendChangeNick(nick).Then({this, [this] { CloseUI(); }}).Else({this, &NickPopup::Redraw});
//
// Every call comes to an end: with success, refused, without a usable reply, or dropped because the same is under way.
// One whose session ends is dropped too; whoever waits goes on, but no callback runs any more.
#pragma once

#include "engine/observe/Callback.h"
#include "engine/time/Task.h"
#include "game/userdata/models/Result.h"

namespace Network {

enum class Outcome { Pending, Success, Refused, NoReply, Dropped };

// The part that is the same whatever the reply.
class SentCall {
public:
    Outcome GetOutcome() const;
    bool IsOver() const { return GetOutcome() != Outcome::Pending; }
    // Whether it has succeeded.
    explicit operator bool() const { return GetOutcome() == Outcome::Success; }
    // What the server said; `unknown_error` when it said nothing.
    eResult Result() const { return mState->result; }

    // After a success, and after any other end. A call that is over already calls back at once.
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

    // Waiting gives the call back once it is over.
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

/*
 * Settles server calls: callbacks wait in the shared state until End runs the list that fits the
 * outcome.
 */
#include "game/net/Sent.h"

#include "engine/time/Failure.h"

namespace Network {

// A pending call whose session has ended reads as dropped, although End was never called.
Outcome SentCall::GetOutcome() const {
    return mState->outcome == Outcome::Pending && !mState->session.Goes() ? Outcome::Dropped : mState->outcome;
}

const SentCall& SentCall::Then(Callback<> onSuccess) const {
    if (!IsOver()) mState->onSuccess.push_back(onSuccess);
    if (*this) onSuccess();
    return *this;
}

const SentCall& SentCall::Else(Callback<> onFailure) const {
    if (!IsOver()) mState->onFailure.push_back(onFailure);
    if (IsOver() && !*this && mState->session.Goes()) onFailure();
    return *this;
}

void SentCall::End(Outcome outcome) const {
    mState->outcome = outcome;
    // With the outcome set and the lists emptied first, a callback that adds another to this call
    // doesn't disturb the loop.
    auto onSuccess = std::exchange(mState->onSuccess, {}), onFailure = std::exchange(mState->onFailure, {});
    for (auto& callback : outcome == Outcome::Success ? onSuccess : onFailure) {
        try {
            // Asked before each callback, because the previous one may have ended the session.
            if (mState->session.Goes()) callback();
        } catch (...) {
            LogFailure("the asker of a server call");
        }
    }
}

}  // namespace Network

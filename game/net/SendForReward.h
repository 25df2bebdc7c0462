// The commonest kind of call: the player claims or buys something, and is shown what it brought.
#pragma once

#include "game/net/NetLinks.h"
#include "game/net/ServerCall.h"
#include "game/userdata/Merge.h"

namespace Network {

// Rules for a call that the player waits for: if the server asks for a retry, it is sent again after `retry`.
inline CallRules Insisting(std::chrono::milliseconds retry) {
    return {.retry = retry, .uncovers = true};
}

// Merges the reply's rewards and quests, lets `mergeRest` take what else it has, and opens the reward popup.
template <class Res, class Req>
Sent<Res> SendForReward(Req request, const CallRules& rules, void (*mergeRest)(std::type_identity_t<Res>&)) {
    Call<Req, Res> call(std::move(request), rules);
    call.success = [mergeRest](Res& res) {
        mergeRest(res);
        Merge(res.rewardResult);
        if constexpr (requires { res.questUpdateInfo; }) Merge(res.questUpdateInfo);
        NetLinks::ShowRewardResult(res.rewardResult);
    };
    return call.Send();
}

}  // namespace Network

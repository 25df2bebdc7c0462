// The commonest kind of call: the player claims or buys something, and is shown what it brought.
#pragma once

#include "game/net/NetLinks.h"
#include "game/net/ServerCall.h"
#include "game/userdata/Merge.h"

namespace Network {

// Merges the reply's rewards and quests, lets `mergeRest` take what else it has, and opens the reward popup.
template <class Res, class Req>
Sent<Res> SendForReward(Req request, void (*mergeRest)(std::type_identity_t<Res>&), CallRules rules = {}) {
    auto success = [mergeRest](Res& res) {
        mergeRest(res);
        Merge(res.rewardResult);
        if constexpr (requires { res.questUpdateInfo; }) Merge(res.questUpdateInfo);
        NetLinks::ShowRewardResult(res.rewardResult);
    };
    return Send<Res>(std::move(request), success, std::move(rules));
}

}  // namespace Network

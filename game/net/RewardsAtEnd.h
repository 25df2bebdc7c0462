// Shows rewards once the animation that leads up to them is over. If the animation is cut short, because its screen is
// closed or a fight begins, the rewards are shown all the same. Hold this object in the task of the animation:
//
//     auto call = Network::SendSummonRandomShop(count);
//     RewardsAtEnd rewards(call);
#pragma once

#include "game/net/Sent.h"
#include "game/records/RewardResult.h"

class RewardsAtEnd {
public:
    explicit RewardsAtEnd(Shared<RewardResult> rewards) : mShow([=] { Show(rewards); }) {}
    // The rewards of a call that may still be under way, or fail.
    template <class Res>
    explicit RewardsAtEnd(const Network::Sent<Res>& call)
        : mShow([call] { call.Then([call] { Show(call->rewardResult); }); }) {}
    ~RewardsAtEnd();
    RewardsAtEnd(const RewardsAtEnd&) = delete;
    RewardsAtEnd& operator=(const RewardsAtEnd&) = delete;

private:
    static void Show(const Shared<RewardResult>& rewards);

    std::function<void()> mShow;
};

// Rewards for watching an advertisement. It keeps the daily limit of each purpose, lets those who bought the removal of
// advertisements or spend a ticket go without one, and has the reward claimed from the server. This base is the manager
// of a device without an advertisement network: it grants at once.
//
// It holds one request at a time; a newer one takes the place of one whose advertisement hasn't ended.
#pragma once

#include "engine/object/Object.h"
#include "game/core/app/Link.h"

enum class eAdRewardType : int32_t;

class IAdsManager : public Component {
    COMPONENT(IAdsManager)

public:
    // Lets the player choose between spending a ticket (true) and watching. Without a handler, the ad is shown.
    static inline Link<void(eAdRewardType type, Callback<bool> choose)> AskForTicket{"AskForTicket"};
    // Sends the call that pays the reward of this purpose (net/AdClaims.cpp).
    static inline Link<void(eAdRewardType type, int tid, bool use_ticket)> Claim{"Claim"};

    // Starts the network; ends when advertisements can be asked for.
    virtual Task<> Init();
    // Shows one for a reward; `tid` says which one of its kind: an expedition, a buff, a rate-up summon or a content.
    void RewardAd(eAdRewardType type, int tid);
    // Opens the ad network's debugging page.
    virtual void OpenAdInspector() {}

protected:
    // Shows an advertisement, and calls AdReward when the player has earned the reward.
    virtual void ShowAd() { AdReward(); }
    void AdReward();

private:
    void OnShowAd(bool skip_ad);

    eAdRewardType type{};
    int tid = 0;
    // The reward is claimed without watching: a ticket is spent, or advertisements are removed.
    bool use_ticket = false;
};

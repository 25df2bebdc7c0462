// Shows advertisements that the player watches for a reward. This base is the manager of a device without an
// advertisement network.
#pragma once

#include "engine/object/Object.h"

enum class eAdRewardType : int32_t;

class IAdsManager : public Component {
    COMPONENT(IAdsManager)

public:
    // Starts the network; ends when advertisements can be asked for.
    virtual Task<> Init();
    // Shows one for a reward; `tid` says which one of its kind.
    virtual void RewardAd(eAdRewardType type, int tid);
    // The network's own page for those who test.
    virtual void OpenAdInspector() {}
};

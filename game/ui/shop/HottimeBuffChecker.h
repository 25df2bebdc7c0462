// The lobby's sign of the hot time: bonuses that the server gives during fixed hours of each day. It keeps today's list
// for other screens, and asks for it again with each new day and after each won wave.
//
//     for (auto& buff : HottimeBuffChecker::RunningBuffs()) bonuses[buff->statType] += buff->statValue;
#pragma once

#include "engine/object/Object.h"
#include "game/records/Progress.h"
#include "game/util/DateTime.h"

class HottimeBuffChecker : public Component {
    COMPONENT(HottimeBuffChecker, obj_active, obj_deactive)

public:
    struct Day {
        int dow = -1;  // day of the week: 0 is Sunday, 6 is Saturday
        Records<HotTimeBuffInfo> buffs;
    };
    // Empty until the server has answered, and where there is no lobby.
    static Day GetBuffInfos() { return mInLobby ? mInLobby->mToday : Day(); }
    // Those of today's buffs whose start hour has come and whose end hour hasn't, by the server's clock.
    static Records<HotTimeBuffInfo> RunningBuffs();

private:
    void OnStart() override;
    void SetBuffInfo();
    void Refresh();

    Ref<Object> obj_active, obj_deactive;

    static inline Ref<HottimeBuffChecker> mInLobby;
    Day mToday;
    DateTime mAskedOn;
};

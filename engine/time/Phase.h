// The steps of one frame, in their fixed order.
#pragma once

#include <cstdint>

enum class Phase : uint8_t {
    Input,
    Network,          // finished requests and downloads
    Physics,          // once for each physics step
    Update,           // tasks, then hooks
    Animation,        // with its events
    LateUpdate,       // tasks, then hooks
    AfterLateUpdate,  // tasks only
    Layout,
    Draw,
    Destruction,
    Count,
};

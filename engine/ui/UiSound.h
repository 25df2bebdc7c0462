// The sounds that the theme gives to switches and screens. Elements only say which one is due; the game plays it, as
// loud as the player wants.
#pragma once

#include <string>

#include "engine/observe/Event.h"

struct UiSound {
    static inline Event<void(const std::string& path)> due;

    static void Play(const std::string& path) {
        if (!path.empty()) due(path);
    }
};

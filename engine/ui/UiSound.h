// The sounds that the theme gives to toggles and screens. Elements only request a sound; the game plays it at the
// player's volume.
#pragma once

#include <string>

#include "engine/observe/Event.h"

struct UiSound {
    static inline Event<void(const std::string& path)> due;

    static void Play(const std::string& path) {
        if (!path.empty()) due(path);
    }
};

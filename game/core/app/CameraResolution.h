// The aspect ratio that the game is designed for. Cameras keep to it on every screen.
#pragma once

struct CameraResolution {
    static inline float TargetWidth = 16;
    static inline float TargetHeight = 9;
};

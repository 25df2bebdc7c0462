// The shape of picture that the game is made for: width to height. Cameras keep to it on every screen.
#pragma once

struct CameraResolution {
    static inline float TargetWidth = 16;
    static inline float TargetHeight = 9;
};

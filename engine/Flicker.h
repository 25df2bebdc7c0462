// Finds flicker in a played run: a large part of the interface that changes and is back within a few frames, like a cover
// that goes as soon as it has come. The world isn't looked at, because its hits may flash and its camera may shake.
#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <vector>

#include "engine/draw/Pixels.h"

class Flicker {
public:
    // Draws this frame's interface and compares it with the last ones. Logs each flicker as an error with the step that is
    // under way, and writes the pictures before, during and after it beside the run's other pictures.
    void Look(const std::string& step);

private:
    struct Frame {
        Pixels picture;
        std::vector<uint8_t> cells;  // the average colours of its squares
    };
    // Whether much of the interface was other during the last `length` frames than before them and now.
    bool HasFlickered(size_t length) const;

    std::deque<Frame> mFrames;  // the newest first
};

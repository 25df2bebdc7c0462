#include "engine/Flicker.h"

#include "engine/Engine.h"
#include "engine/Steps.h"
#include "engine/device/Log.h"
#include "engine/draw/Renderer.h"
#include "engine/ui/Canvas.h"

namespace {

// What lasts longer, in frames, is seen as something that comes and goes.
constexpr size_t longest = 8;
constexpr int cellSize = 8;  // pixels
// How much a colour must differ, of 255.
constexpr int clearlyOther = 16;
// Buttons light up for a moment when they are pressed. They are smaller than this part of the screen.
constexpr double largePart = 0.1;

Pixels DrawInterface() {
    Renderer& renderer = *Engine::I().renderer;
    renderer.Begin({0.5f, 0.5f, 0.5f, 1});
    Canvas::PaintAll(renderer);
    renderer.End();
    return renderer.Capture();
}

std::vector<uint8_t> CellsOf(const Pixels& picture) {
    std::vector<uint8_t> cells;
    for (int top = 0; top + cellSize <= picture.height; top += cellSize) {
        for (int left = 0; left + cellSize <= picture.width; left += cellSize) {
            int sums[3] = {};
            for (int y = top; y < top + cellSize; ++y) {
                for (int x = left; x < left + cellSize; ++x) {
                    for (int colour = 0; colour < 3; ++colour) sums[colour] += picture.At(x, y)[colour];
                }
            }
            for (int sum : sums) cells.push_back(uint8_t(sum / (cellSize * cellSize)));
        }
    }
    return cells;
}

int Difference(const uint8_t* a, const uint8_t* b) {
    return std::max({std::abs(a[0] - b[0]), std::abs(a[1] - b[1]), std::abs(a[2] - b[2])});
}

}  // namespace

bool Flicker::HasFlickered(size_t length) const {
    auto& now = mFrames[0].cells;
    auto& before = mFrames[length + 1].cells;
    size_t flickered = 0;
    for (size_t i = 0; i < now.size(); i += 3) {
        // What comes next may already fade in, so before and after are rarely equal.
        int least = std::max(clearlyOther, 3 * Difference(&now[i], &before[i]));
        flickered += std::all_of(mFrames.begin() + 1, mFrames.begin() + 1 + long(length), [&](const Frame& between) {
            const uint8_t* cell = &between.cells[i];
            return Difference(cell, &now[i]) >= least && Difference(cell, &before[i]) >= least;
        });
    }
    return double(flickered * 3) > largePart * double(now.size());
}

void Flicker::Look(const std::string& step) {
    Pixels picture = DrawInterface();
    auto cells = CellsOf(picture);
    mFrames.push_front({std::move(picture), std::move(cells)});
    if (mFrames.size() > longest + 2) mFrames.pop_back();
    for (size_t length = 1; length + 1 < mFrames.size(); ++length) {
        if (!HasFlickered(length)) continue;
        auto name = fmt::format("flicker-{}", Clock::I().Frame());
        Log::Error("{}: the screen flickers; see {}-*.png", step, name);
        SavePicture(mFrames[length + 1].picture, name + "-before.png");
        SavePicture(mFrames[(length + 1) / 2].picture, name + "-during.png");
        SavePicture(mFrames[0].picture, name + "-after.png");
        return;
    }
}

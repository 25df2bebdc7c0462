/*
 * Listens for keys while its object is shown, and draws the camera once more for each picture,
 * over a transparent background. A series is a loop around the same Capture that a single picture
 * uses. Each picture is encoded as PNG and written under the first free number.
 */
#include "game/core/assets/TransparencyCaptureToFile.h"

#include <fstream>

#include "engine/Engine.h"
#include "engine/draw/Renderer.h"
#include "engine/ui/Input.h"

void TransparencyCaptureToFile::OnShow() {
    Input::I().letter.Add(shown, [this](char key) {
        if (key == 'c') shown.Run(Capture(this));
        // A second series would interleave with the running one, so R is ignored until it ends.
        if (key == 'r' && !mIsRapidCapture) shown.Run(RapidCapture(this));
    });
}

Task<> TransparencyCaptureToFile::RapidCapture(TransparencyCaptureToFile* self) {
    self->mIsRapidCapture = true;
    float time = 0;
    while (time < self->RapidCaptureSec) {
        // The loop below waits at least one frame, so an interval of 0 takes every frame. With 0.1
        // and frames of 0.04 seconds, every third is taken.
        float sinceLast = 0;
        do {
            co_await NextFrame();
            // Uses real time, so that a paused game can be captured too.
            time += Clock::I().RealDelta();
            sinceLast += Clock::I().RealDelta();
        } while (sinceLast < self->RapidCaptureIntervalTime);
        co_await Capture(self);
    }
    // Not reached when the series is cut off by hiding; OnHide clears the flag then.
    self->mIsRapidCapture = false;
}

Task<> TransparencyCaptureToFile::Capture(TransparencyCaptureToFile* self) {
    // At the end of the frame, everything has reached its position.
    co_await Until([] { return true; }, {}, Phase::Destruction);
    Renderer& renderer = *Engine::I().renderer;
    Color background = std::exchange(self->CaptureCam->background, {0, 0, 0, 0});
    renderer.Begin({0, 0, 0, 0});
    self->CaptureCam->Draw(renderer);
    // The camera gets its own background back, so that later frames look as before.
    self->CaptureCam->background = background;
    auto png = EncodePng(renderer.Capture());

    std::ofstream file(self->NextFile(), std::ios::binary);
    file.write(reinterpret_cast<const char*>(png.data()), std::streamsize(png.size()));
    // Flushing here brings out a write error that would go unnoticed when the file closes.
    if (!file.flush()) throw std::runtime_error("can't write " + self->NextFile().string());
}

// Picks a new name, so that earlier pictures are kept.
std::filesystem::path TransparencyCaptureToFile::NextFile() const {
    // Counts from 1 each time, so a gap left by a deleted picture is filled first. With 001 and
    // 002 present, the defaults give captures/capture_003.png.
    for (int number = 1;; ++number) {
        std::string name = fmt::format("{}_{:03}.png", CaptureFileName, number);
        std::filesystem::path file = fmt::format(fmt::runtime(PathCaptureDir), name);
        std::filesystem::create_directories(file.parent_path());
        if (!std::filesystem::exists(file)) return file;
    }
}

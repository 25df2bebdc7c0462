// A tool for artists, for scenes of their own: saves what a camera sees as pictures with a transparent background. The
// key C takes one, R takes a series. None of the game's templates has one.
#pragma once

#include <filesystem>

#include "engine/draw/Camera.h"

class TransparencyCaptureToFile : public Component {
    COMPONENT(TransparencyCaptureToFile, CaptureCam, PathCaptureDir, CaptureFileName, RapidCaptureSec,
              RapidCaptureIntervalTime)

public:
    Ref<Camera> CaptureCam;
    // Where the pictures go; "{0}" stands for their name, and each gets a number.
    std::string PathCaptureDir = "captures/{0}";
    std::string CaptureFileName = "capture";
    // How long a series takes, and what lies between two of its pictures; 0 takes every frame.
    float RapidCaptureSec = 1;
    float RapidCaptureIntervalTime = 0;

private:
    void OnShow() override;
    void OnHide() override { mIsRapidCapture = false; }
    static Task<> Capture(TransparencyCaptureToFile* self);
    static Task<> RapidCapture(TransparencyCaptureToFile* self);
    std::filesystem::path NextFile() const;

    bool mIsRapidCapture = false;
};

// Where sounds go: the speakers, or nowhere if there are none. Without speakers sounds still take their time, by the
// game's clock, so that a run without sound behaves the same.
#pragma once

#include <atomic>
#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "engine/audio/Mixer.h"

union SDL_Event;

class AudioDevice {
public:
    enum class Output { Speakers, None };

    // Never fails: without speakers it logs a line and runs silently.
    explicit AudioDevice(Output output = Output::Speakers);
    ~AudioDevice();
    AudioDevice(const AudioDevice&) = delete;

    Voice Play(std::shared_ptr<const AudioClip> clip, const PlayOptions& options = {}) {
        return mMixer.Play(std::move(clip), options);
    }

    // The level of a mixer group in decibels: 0 leaves it as it is, -80 and less is silence.
    void SetLevel(const std::string& group, float decibels) { mMixer.SetLevel(group, decibels); }
    float Level(const std::string& group) const { return mMixer.Level(group); }

    // Call once a frame, with the game time that has passed.
    void Advance(double seconds);

    bool HasSpeakers() const { return mDevice != 0; }

    // Called from Advance when an output device was added or removed. Playback moves to the new device by itself.
    std::function<void()> onOutputChanged;

private:
    static int OnEvent(void* self, SDL_Event* event);
    bool Open();
    void Close();
    void LookForServer();

    Mixer mMixer;
    Output mOutput;
    std::uint32_t mDevice = 0;  // 0 is none
    int mKnownDevices = 0;

    // SDL's name for the sound server that has played so far; empty without one.
    std::string mServer;
    std::chrono::steady_clock::time_point mLastLook;

    // Set from whichever thread SDL reports the change on.
    std::atomic<bool> mDevicesChanged = false;
    std::atomic<std::uint32_t> mLostDevice = 0;
};

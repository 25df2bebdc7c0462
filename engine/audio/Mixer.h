// Adds up everything that sounds: each voice at its own volume and at the level of its group. The main thread starts
// and steers voices; the sound thread mixes them. Neither waits for the other's work.
#pragma once

#include <atomic>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "engine/audio/AudioClip.h"

// A handle to a playing sound. The sound keeps playing if the handle is dropped.
class Voice {
public:
    Voice() = default;

    void SetVolume(float volume);  // 0 to 1
    float Volume() const;
    void Stop();

    bool IsPlaying() const;
    // Whether the sound has played to its end. Stays false for a sound that was stopped.
    bool IsFinished() const;

private:
    friend class Mixer;
    struct State;
    std::shared_ptr<State> mState;
};

struct PlayOptions {
    std::string group;  // such as "SFXVolume"; without one, the volume alone counts
    float volume = 1;   // 0 to 1
    bool loop = false;
};

class Mixer {
public:
    // Starts a sound. Call from the main thread.
    Voice Play(std::shared_ptr<const AudioClip> clip, const PlayOptions& options);

    // The level of a group in decibels: 0 leaves it as it is, -80 and less is silence.
    void SetLevel(const std::string& group, float decibels);
    float Level(const std::string& group) const;

    // Fills the frames with what comes next; called by the sound thread.
    void Mix(float* frames, int count);

    // Advances all sounds without mixing them. Used when there is no sound thread.
    void Skip(double seconds);

private:
    struct Group {
        float decibels = 0;
        std::atomic<float> gain = 1;
    };
    friend struct Voice::State;
    using Playing = std::shared_ptr<Voice::State>;

    void TakeStarted();
    void Limit(float* frames, int count);

    std::map<std::string, std::shared_ptr<Group>> mGroups;

    std::mutex mStartedMutex;
    std::vector<Playing> mStarted;

    // Accessed only by the mixing thread.
    std::vector<Playing> mPlaying;
    std::vector<float> mBuffer;
    float mLimit = 1;      // the limiter's gain, which prevents clipping
    double mSkipRest = 0;  // part of a frame that is still to be skipped
};

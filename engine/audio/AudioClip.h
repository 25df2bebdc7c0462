// A sound that can be played, from the bytes of an OGG or WAV file. Everything that may still play it holds a shared
// pointer.
//
// Short sounds are decoded at once, for many play together; long ones, which are music, stay packed and are decoded
// while they play, so that loading them takes no time and little memory.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

// Reads a clip during one playback. Frames are pairs of samples, left and right, 48,000 a second.
class ClipReader {
public:
    static constexpr int kRate = 48'000;

    virtual ~ClipReader() = default;
    // Returns the number of frames read, which is less than `count` only at the end of the clip.
    virtual int Read(float* frames, int count) = 0;
    // Goes to this frame from the start of the clip.
    virtual void Seek(std::int64_t frame) = 0;
};

class AudioClip {
public:
    // Throws if the bytes aren't a complete sound. `name` is used in the error message.
    static std::shared_ptr<const AudioClip> Decode(std::string bytes, const std::string& name);
    virtual ~AudioClip() = default;

    virtual std::int64_t Frames() const = 0;
    double Seconds() const { return static_cast<double>(Frames()) / ClipReader::kRate; }

    // A reader at the start. It may outlive the clip.
    virtual std::unique_ptr<ClipReader> Open() const = 0;
};

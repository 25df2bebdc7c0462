/*
 * Sums the playing voices into one stream of stereo frames, a piece at a time. Play builds a
 * voice's state on the main thread and leaves it in mStarted; the next Mix or Skip moves it to
 * mPlaying and drops it once it is over. From then on the two sides meet only in the atomic fields
 * of the state and its group, so the mutex is held just long enough to pass pointers on. The
 * finished sum goes through Limit, which keeps it within -1 to 1.
 */
#include "engine/audio/Mixer.h"

#include <algorithm>
#include <cmath>

#include "engine/device/Log.h"

struct Voice::State {
    std::shared_ptr<const AudioClip> clip;
    std::shared_ptr<Mixer::Group> group;
    bool loop = false;
    std::atomic<float> volume = 1;
    std::atomic<bool> stopped = false;
    std::atomic<bool> finished = false;

    // Touched by mixing alone.
    std::unique_ptr<ClipReader> reader;
    std::int64_t position = 0;
    float gain = -1;  // at the end of the last piece; below 0 before the first

    float WantedGain() const { return stopped ? 0 : volume * (group ? group->gain.load() : 1); }
    bool IsOver() const { return stopped || finished; }
    void Mix(float* frames, int count, std::vector<float>& buffer);
    int Read(float* frames, int count);
    void Skip(std::int64_t count);
};

namespace {

float Clamp01(float value) {
    return value > 0 ? std::min(value, 1.f) : 0;
}  // not-a-number becomes silence

}  // namespace

void Voice::SetVolume(float volume) {
    if (mState) mState->volume = Clamp01(volume);
}

float Voice::Volume() const {
    return mState ? mState->volume.load() : 0;
}

void Voice::Stop() {
    // A sound that has already ended stays finished, so a late Stop doesn't turn IsFinished back
    // to false.
    if (mState && !mState->finished) mState->stopped = true;
}

bool Voice::IsPlaying() const {
    return mState && !mState->IsOver();
}

bool Voice::IsFinished() const {
    return mState && mState->finished && !mState->stopped;
}

// Reads on, over the end of a loop.
int Voice::State::Read(float* frames, int count) {
    int done = reader->Read(frames, count);
    // One piece may span several rounds of a short loop: with 300 frames left of a 500-frame clip,
    // a request for 1000 reads 300, 500 and 200. A clip that yields nothing right after the seek
    // would keep this running forever, hence the break.
    while (loop && done < count) {
        reader->Seek(0);
        int more = reader->Read(frames + 2 * done, count - done);
        if (more == 0) break;
        done += more;
    }
    position = (position + done) % std::max<std::int64_t>(clip->Frames(), 1);
    return done;
}

void Voice::State::Mix(float* frames, int count, std::vector<float>& buffer) {
    buffer.resize(2 * static_cast<std::size_t>(count));
    int read = Read(buffer.data(), count);

    // A jump of the volume would click: it is reached over the whole piece.
    float wanted = WantedGain();
    if (gain < 0) gain = wanted;
    float step = (wanted - gain) / static_cast<float>(count);
    for (int i = 0; i < read; i++) {
        gain += step;
        frames[2 * i] += buffer[2 * i] * gain;
        frames[2 * i + 1] += buffer[2 * i + 1] * gain;
    }
    gain = wanted;
    // A clip that ends exactly with the piece is marked only by the next one, which reads nothing.
    if (read < count) finished = true;
}

void Voice::State::Skip(std::int64_t count) {
    position += count;
    if (position >= clip->Frames()) {
        if (!loop) finished = true;
        position %= clip->Frames();
    }
    // Keeps the reader in step with the position, so that mixing can take over from here when
    // speakers appear.
    if (!finished) reader->Seek(position);
}

Voice Mixer::Play(std::shared_ptr<const AudioClip> clip, const PlayOptions& options) {
    Voice voice;
    // A sound that is missing was told of when it was asked for.
    if (!clip) return voice;
    voice.mState = std::make_shared<Voice::State>();
    auto& state = *voice.mState;
    // The reader has to be opened before the clip pointer is moved away in the next line.
    state.reader = clip->Open();
    state.clip = std::move(clip);
    state.loop = options.loop;
    state.volume = Clamp01(options.volume);
    if (!options.group.empty()) {
        auto& group = mGroups[options.group];
        if (!group) group = std::make_shared<Group>();
        // Voices share the group object, so a later SetLevel reaches sounds that already play, and
        // mixing never has to look into mGroups.
        state.group = group;
    }
    std::lock_guard lock(mStartedMutex);
    mStarted.push_back(voice.mState);
    return voice;
}

void Mixer::SetLevel(const std::string& name, float decibels) {
    auto& group = mGroups[name];
    if (!group) group = std::make_shared<Group>();
    group->decibels = decibels;
    // -6 decibels give a gain of about 0.5. Gain stops growing at 20 decibels, a factor of 10,
    // while Level still returns the number that was set.
    group->gain = decibels > -80 ? std::pow(10.f, std::min(decibels, 20.f) / 20) : 0;
}

float Mixer::Level(const std::string& name) const {
    auto found = mGroups.find(name);
    return found == mGroups.end() ? 0 : found->second->decibels;
}

void Mixer::TakeStarted() {
    std::lock_guard lock(mStartedMutex);
    mPlaying.insert(mPlaying.end(), mStarted.begin(), mStarted.end());
    mStarted.clear();
}

void Mixer::Mix(float* frames, int count) {
    TakeStarted();
    std::fill_n(frames, 2 * count, 0.f);
    std::erase_if(mPlaying, [&](const Playing& voice) {
        bool wasStopped = voice->stopped;  // then this piece lets it fade
        // A clip that fails while decoding ends alone; the other voices of this piece are still
        // mixed.
        try {
            voice->Mix(frames, count, mBuffer);
        } catch (const std::exception& error) {
            Log::Error("a sound broke off: {}", error.what());
            voice->finished = true;
        }
        return wasStopped || voice->finished;
    });
    Limit(frames, count);
}

// Many loud sounds at once would be cut off harshly; they are turned down together instead, and slowly up again.
void Mixer::Limit(float* frames, int count) {
    float peak = 0;
    for (int i = 0; i < 2 * count; i++) peak = std::max(peak, std::abs(frames[i]));
    float wanted = peak > 1 ? 1 / peak : 1;
    float upAgain = mLimit + static_cast<float>(count) / ClipReader::kRate;  // from nothing to full in a second
    // Turning down takes effect within this piece, turning up is rationed: a peak of 2 gives 0.5
    // at once, and pieces of 1024 frames then win back about 0.021 each.
    float next = std::min(wanted, upAgain);
    if (mLimit == 1 && next == 1) return;

    constexpr int kRamp = 32;  // frames
    for (int i = 0; i < count; i++) {
        // Going from 1 to 0.5, frame 16 gets 0.75. A peak of 2 is still 1.5 there, which is why
        // the result is clamped as well.
        float limit = i < kRamp ? mLimit + (next - mLimit) * static_cast<float>(i) / kRamp : next;
        for (float* sample : {&frames[2 * i], &frames[2 * i + 1]}) *sample = std::clamp(*sample * limit, -1.f, 1.f);
    }
    mLimit = next;
}

void Mixer::Skip(double seconds) {
    TakeStarted();
    // Whole frames are skipped and the fraction is carried over, so short steps don't drift:
    // 0.01001 seconds are 480.48 frames, of which 0.48 wait for the next call.
    mSkipRest += std::max(seconds, 0.) * ClipReader::kRate;
    auto count = static_cast<std::int64_t>(mSkipRest);
    mSkipRest -= static_cast<double>(count);
    std::erase_if(mPlaying, [&](const Playing& voice) {
        if (!voice->stopped) voice->Skip(count);
        return voice->IsOver();
    });
}

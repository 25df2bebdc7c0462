/*
 * Turns the bytes of an OGG or WAV file into a clip whose readers deliver pairs of floats at the
 * mixer's rate. WAV files and short OGG files are decoded at once into 16-bit samples that all
 * their readers share. A long OGG file stays compressed, and each reader decodes it piece by piece
 * with a decoder of its own. Both ways go through Resampler, which pulls frames from a source
 * until that returns 0. What can't be decoded at loading throws an exception that names the sound.
 */
#include "engine/audio/AudioClip.h"

#include <SDL_audio.h>
#include <SDL_error.h>
#include <SDL_hints.h>
#include <fmt/format.h>
#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cstring>
#include <functional>
#include <stdexcept>
#include <vector>

namespace {

constexpr int kRate = ClipReader::kRate;
constexpr double kLongSeconds = 10;  // from here on, a sound is music
// Slower ones would grow beyond all memory when they are brought to the mixer's rate.
constexpr int kSlowestRate = 4'000;

using Bytes = std::shared_ptr<const std::string>;

// Fills frames at the file's own rate, as many as there are.
using Source = std::function<int(float* frames, int count)>;

// Brings a source to the mixer's rate. Between two of its frames, a curve through four of them tells the value.
class Resampler {
public:
    // The step is counted in source frames: a file at half the mixer's rate has a step of 0.5, so
    // each of its frames serves two of ours.
    Resampler(Source source, int rate) : mSource(std::move(source)), mStep(static_cast<double>(rate) / kRate) {}

    int Read(float* frames, int count) {
        for (int i = 0; i < count; i++, mPlace += mStep) {
            // The curve needs the frame two behind the current one. With 1024 frames filled, place
            // 1021 still has its four, 1020 to 1023; beyond that more are fetched.
            if (mPlace + 3 > mFilled && !mAtEnd) Refill();
            // Fewer frames than asked for are returned only at the end of the source. An empty
            // source ends here too, so Sample always has at least one frame.
            if (mPlace >= mFilled) return i;
            auto middle = static_cast<int>(mPlace);
            auto part = static_cast<float>(mPlace - middle);
            for (int side = 0; side < 2; side++) {
                float a = Sample(middle - 1, side), b = Sample(middle, side);
                float c = Sample(middle + 1, side), d = Sample(middle + 2, side);
                // The curve passes through b and c, with slopes taken from the neighbours on
                // either side. Part 0 gives b and part 1 gives c; for 0, 1, 2, 3 the bend is 0 and
                // the middle is 1.5.
                float slopeB = (c - a) / 2, slopeC = (d - b) / 2;
                float bend = slopeB + slopeC - 2 * (c - b);
                frames[2 * i + side] = b + part * (slopeB + part * (c - b - slopeB - bend + part * bend));
            }
        }
        return count;
    }

    // For a source that goes on elsewhere.
    void Reset() {
        // Forgets the buffered frames and a reached end, so the next Read asks the source again.
        // The caller moves the source itself.
        mPlace = mFilled = 0;
        mAtEnd = false;
    }

private:
    // At both ends the outermost frame stands in for neighbours that don't exist.
    float Sample(int frame, int side) const { return mInput[2 * std::clamp(frame, 0, mFilled - 1) + side]; }

    // Keeps the frame before the place and those behind it, and fills up the rest.
    void Refill() {
        // At place 1022.3 this drops 1021 frames and the place becomes 1.3. The frame before it is
        // now the first, and the fraction is unchanged.
        int drop = std::clamp(static_cast<int>(mPlace) - 1, 0, mFilled);
        std::copy(mInput.begin() + 2 * drop, mInput.begin() + 2 * mFilled, mInput.begin());
        mPlace -= drop;
        mFilled -= drop;
        // A source may return fewer frames than asked for, so only 0 counts as its end.
        while (!mAtEnd && mFilled < kRoom) {
            int count = mSource(mInput.data() + 2 * mFilled, kRoom - mFilled);
            mFilled += count;
            mAtEnd = count == 0;
        }
    }

    static constexpr int kRoom = 1024;  // frames

    Source mSource;
    double mStep;  // source frames for each of ours
    double mPlace = 0;
    int mFilled = 0;
    bool mAtEnd = false;
    std::vector<float> mInput = std::vector<float>(2 * kRoom);
};

// Vorbis keeps no end of a cut file, but its last page tells its own length.
bool EndsWithWholePage(std::string_view ogg) {
    // Without any "OggS", the minimum makes this an empty view, which fails the next check.
    auto page = ogg.substr(std::min(ogg.rfind("OggS"), ogg.size()));
    if (page.size() < 27) return false;
    // An Ogg page has a 27-byte header, then a table of segment lengths, then the segments. With
    // lengths 255 and 10 the page takes 27 + 2 + 265 = 294 bytes. The casts matter, because a char
    // may be negative.
    std::size_t segments = static_cast<unsigned char>(page[26]);
    std::size_t size = 27 + segments;
    if (page.size() < size) return false;
    for (char length : page.substr(27, segments)) size += static_cast<unsigned char>(length);
    return page.size() >= size;
}

// An OGG file in memory, decoded piece by piece.
class OggFile {
public:
    explicit OggFile(Bytes bytes) : mBytes(std::move(bytes)) {
        // The decoder reads through this object, and nothing needs closing because mBytes owns the
        // data.
        ov_callbacks callbacks{OnRead, OnSeek, nullptr, OnTell};
        if (!EndsWithWholePage(*mBytes) || ov_open_callbacks(this, &mFile, nullptr, 0, callbacks) != 0) {
            throw std::runtime_error("broken OGG file");
        }
        // With a single stream, the rate and channels hold for the whole file, so they can be
        // asked for once.
        bool isOneSound = ov_streams(&mFile) == 1 && Frames() > 0 && Frames() < INT32_MAX && Channels() <= 2;
        if (!isOneSound || Rate() < kSlowestRate) {
            // The destructor doesn't run when a constructor throws, so the decoder is released
            // here.
            ov_clear(&mFile);
            throw std::runtime_error("an OGG file with no sound, with several or with more than two channels");
        }
    }
    ~OggFile() { ov_clear(&mFile); }
    // The decoder holds the address of this object, which a copy would not have.
    OggFile(const OggFile&) = delete;

    int Channels() { return ov_info(&mFile, -1)->channels; }
    int Rate() { return static_cast<int>(ov_info(&mFile, -1)->rate); }
    std::int64_t Frames() { return ov_pcm_total(&mFile, -1); }
    void Seek(std::int64_t frame) { ov_pcm_seek(&mFile, frame); }

    // Music may go on after a damaged spot; else that throws.
    int Read(float* frames, int count, bool goOn) {
        // Will point to memory of the decoder, which stays valid only until the next read, so the
        // frames are copied out below.
        float** channels = nullptr;
        int stream = 0;
        long read = ov_read_float(&mFile, &channels, count, &stream);
        while (read < 0 && goOn) read = ov_read_float(&mFile, &channels, count, &stream);
        if (read < 0) throw std::runtime_error("damaged OGG file");
        for (long i = 0; i < read; i++) {
            frames[2 * i] = channels[0][i];
            // With one channel the last is also the first, so both sides get the same sound.
            frames[2 * i + 1] = channels[Channels() - 1][i];
        }
        return static_cast<int>(read);
    }

private:
    static std::size_t OnRead(void* target, std::size_t size, std::size_t count, void* self) {
        auto& file = *static_cast<OggFile*>(self);
        // Limited to what is left, so at the end of the data 0 is returned, as fread would.
        std::size_t bytes = std::min(size * count, file.mBytes->size() - file.mPlace);
        std::memcpy(target, file.mBytes->data() + file.mPlace, bytes);
        file.mPlace += bytes;
        return size ? bytes / size : 0;
    }
    static int OnSeek(void* self, ogg_int64_t offset, int from) {
        auto& file = *static_cast<OggFile*>(self);
        auto size = static_cast<ogg_int64_t>(file.mBytes->size());
        auto start = from == SEEK_SET ? 0 : from == SEEK_CUR ? static_cast<ogg_int64_t>(file.mPlace) : size;
        // A refused seek leaves the place as it was. The very end is allowed, since the decoder
        // goes there to find the length.
        if (start + offset < 0 || start + offset > size) return -1;
        file.mPlace = static_cast<std::size_t>(start + offset);
        return 0;
    }
    static long OnTell(void* self) { return static_cast<long>(static_cast<OggFile*>(self)->mPlace); }

    Bytes mBytes;
    std::size_t mPlace = 0;
    OggVorbis_File mFile{};
};

// A decoded sound: 16-bit samples at the mixer's rate, one or two channels.
struct Samples {
    int channels = 1;
    std::vector<std::int16_t> values;

    // The values of the channels alternate, so 200 values in two channels are 100 frames.
    std::int64_t Frames() const { return static_cast<std::int64_t>(values.size()) / channels; }
};

class SampleReader : public ClipReader {
public:
    explicit SampleReader(std::shared_ptr<const Samples> samples) : mSamples(std::move(samples)) {}

    int Read(float* frames, int count) override {
        // Near the end fewer frames are returned, and then 0.
        count = static_cast<int>(std::min<std::int64_t>(count, mSamples->Frames() - mNext));
        int channels = mSamples->channels;
        const std::int16_t* from = mSamples->values.data() + mNext * channels;
        for (int i = 0; i < count; i++, from += channels) {
            frames[2 * i] = static_cast<float>(from[0]) / 32768;
            // The last channel of the frame is the right one, or the only one.
            frames[2 * i + 1] = static_cast<float>(from[channels - 1]) / 32768;
        }
        mNext += count;
        return count;
    }

    // Kept within the sound, or the number of frames left in Read would be negative.
    void Seek(std::int64_t frame) override { mNext = std::min(frame, mSamples->Frames()); }

private:
    std::shared_ptr<const Samples> mSamples;
    std::int64_t mNext = 0;
};

class ShortClip : public AudioClip {
public:
    explicit ShortClip(Samples samples) : mSamples(std::make_shared<const Samples>(std::move(samples))) {}
    std::int64_t Frames() const override { return mSamples->Frames(); }
    // Readers share the samples and keep them alive even when the clip is gone; each has its own
    // place.
    std::unique_ptr<ClipReader> Open() const override { return std::make_unique<SampleReader>(mSamples); }

private:
    std::shared_ptr<const Samples> mSamples;
};

class MusicReader : public ClipReader {
public:
    explicit MusicReader(Bytes bytes)
        : mFile(std::move(bytes)),
          mResampler([this](float* frames, int count) { return mFile.Read(frames, count, true); }, mFile.Rate()) {}

    int Read(float* frames, int count) override {
        if (mGoTo >= 0) {
            // The wanted frame counts at the mixer's rate and is converted to the file's: at half
            // the rate, 1000 becomes 500. The resampler must be reset along with it, or frames
            // from the old place would still be heard. Of several seeks before a read, only the
            // last is carried out.
            mFile.Seek(std::min(mGoTo * mFile.Rate() / kRate, mFile.Frames()));
            mResampler.Reset();
            mGoTo = -1;
        }
        return mResampler.Read(frames, count);
    }

    // Costs nothing until somebody listens.
    void Seek(std::int64_t frame) override { mGoTo = frame; }

private:
    // Must stand before mResampler, whose initializer asks it for the rate.
    OggFile mFile;
    Resampler mResampler;
    std::int64_t mGoTo = -1;  // the frame to read next, if it isn't the following one
};

class MusicClip : public AudioClip {
public:
    MusicClip(Bytes bytes, std::int64_t frames) : mBytes(std::move(bytes)), mFrames(frames) {}
    std::int64_t Frames() const override { return mFrames; }
    // Readers share the compressed bytes but not the decoder, so several can play at different
    // places.
    std::unique_ptr<ClipReader> Open() const override { return std::make_unique<MusicReader>(mBytes); }

private:
    Bytes mBytes;
    std::int64_t mFrames;
};

std::shared_ptr<const AudioClip> DecodeWhole(Source source, int channels, int rate) {
    Resampler resampler(std::move(source), rate);
    Samples samples{channels, {}};
    float frames[2 * 1024];
    while (int count = resampler.Read(frames, 1024)) {
        // The source still delivers pairs, but for one channel both sides are equal, so storing
        // every other value halves the memory.
        int step = channels == 1 ? 2 : 1;  // one channel needs only the left samples
        for (int i = 0; i < 2 * count; i += step) {
            // A full 1.0 would become 32768, one more than 16 bits can hold, so it is limited to
            // 32767.
            samples.values.push_back(static_cast<std::int16_t>(std::clamp(frames[i] * 32768, -32768.f, 32767.f)));
        }
    }
    if (samples.values.empty()) throw std::runtime_error("no sound in it");
    samples.values.shrink_to_fit();
    return std::make_shared<ShortClip>(std::move(samples));
}

std::shared_ptr<const AudioClip> DecodeOgg(std::string bytes) {
    // Shared, so that the decoder here, the clip and its readers all use the same bytes without
    // copying them.
    auto shared = std::make_shared<const std::string>(std::move(bytes));
    OggFile file(shared);
    // The length in frames of the mixer, as AudioClip::Frames reports it: 1000 frames at half the
    // rate become 2000.
    std::int64_t frames = file.Frames() * kRate / file.Rate();
    if (frames >= kLongSeconds * kRate) return std::make_shared<MusicClip>(shared, frames);
    // The source refers to the local file, which works because DecodeWhole uses it up before
    // returning. Damage throws here, while a music reader skips it.
    return DecodeWhole([&](float* frames, int count) { return file.Read(frames, count, false); }, file.Channels(),
                       file.Rate());
}

std::shared_ptr<const AudioClip> DecodeWav(const std::string& bytes) {
    // Makes SDL refuse a file whose sound data is cut off, much as EndsWithWholePage does for OGG.
    SDL_SetHint(SDL_HINT_WAVE_TRUNCATION, "strict");
    SDL_AudioSpec spec;
    Uint8* loaded = nullptr;
    Uint32 size = 0;
    if (!SDL_LoadWAV_RW(SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())), 1, &spec, &loaded, &size)) {
        throw std::runtime_error(SDL_GetError());
    }
    // Frees the loaded sound on every way out, including the exceptions below.
    std::unique_ptr<Uint8, decltype(&SDL_FreeWAV)> owner(loaded, SDL_FreeWAV);
    if (size == 0 || spec.freq < kSlowestRate) throw std::runtime_error("no sound in it");

    // Whatever the form of the samples, they become pairs of floats at the same rate.
    SDL_AudioCVT form;
    // The rate stays the same on purpose, since the Resampler in DecodeWhole takes care of it.
    if (SDL_BuildAudioCVT(&form, spec.format, spec.channels, spec.freq, AUDIO_F32SYS, 2, spec.freq) < 0) {
        throw std::runtime_error(SDL_GetError());
    }
    // SDL converts in place, so the buffer needs room for the largest step, len_mult times the
    // input. The extra float makes up for the rounding of the division.
    std::vector<float> samples(static_cast<std::size_t>(size) * form.len_mult / sizeof(float) + 1);
    std::memcpy(samples.data(), loaded, size);
    form.buf = reinterpret_cast<Uint8*>(samples.data());
    form.len = static_cast<int>(size);
    // If no conversion is needed, SDL_ConvertAudio isn't called, and this is then the final
    // length.
    form.len_cvt = form.len;
    if (form.needed && SDL_ConvertAudio(&form) != 0) throw std::runtime_error(SDL_GetError());

    // A frame is two floats, 8 bytes: 1000 bytes of 16-bit mono become 4000 bytes, which are 500
    // frames.
    int left = form.len_cvt / static_cast<int>(2 * sizeof(float));
    const float* next = samples.data();
    auto source = [&](float* frames, int count) {
        // Once nothing is left this gives 0, which the Resampler takes as the end.
        count = std::min(count, left);
        std::copy_n(next, 2 * count, frames);
        next += 2 * count;
        left -= count;
        return count;
    };
    // One channel is stored as one, and more than two have been brought down to two by the
    // conversion.
    return DecodeWhole(source, std::min<int>(spec.channels, 2), spec.freq);
}

}  // namespace

std::shared_ptr<const AudioClip> AudioClip::Decode(std::string bytes, const std::string& name) {
    try {
        // The first bytes decide, not the name, which serves only for the message.
        if (bytes.starts_with("OggS")) return DecodeOgg(std::move(bytes));
        if (bytes.starts_with("RIFF")) return DecodeWav(bytes);
        // Caught just below, so this message gets the name of the sound as well.
        throw std::runtime_error("neither OGG nor WAV");
    } catch (const std::exception& error) {
        throw std::runtime_error(fmt::format("can't read the sound {}: {}", name, error.what()));
    }
}

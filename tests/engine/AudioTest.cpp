/*
 * Decodes generated tones, mixes them and checks the samples, then plays through an AudioDevice
 * with and without speakers. The first tests call Mixer directly, so time passes only as Listen or
 * Mix takes samples. The device tests choose SDL's driver through environment variables, which
 * must be set before a device is opened and are removed afterwards so that other tests don't
 * inherit them.
 */
#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/audio/AudioDevice.h"
#include "engine/device/Log.h"
#include "tests/support/Sounds.h"
#include "tests/support/TempFolder.h"

namespace {

constexpr int kRate = ClipReader::kRate;

std::shared_ptr<const AudioClip> Clip(double seconds, float loudness = 0.5f) {
    return AudioClip::Decode(MakeWav(Tone(seconds, kRate, loudness), kRate), "tone");
}

// The loudest sample of the next seconds.
float Listen(Mixer& mixer, double seconds) {
    float peak = 0;
    // A piece is 480 frames of two channels and counts as a hundredth of a second, which fits a
    // rate of 48000. Rounding keeps a product such as 0.29 * 100, slightly below 29, from losing a
    // piece.
    std::vector<float> piece(2 * 480);
    for (int i = 0; i < std::lround(seconds * 100); i++) {
        mixer.Mix(piece.data(), 480);
        for (float sample : piece) peak = std::max(peak, std::abs(sample));
    }
    return peak;
}

}  // namespace

TEST(AudioTest, DecodesWhatFilesHold) {
    std::vector<float> twice;
    // Two channels lie interleaved in a file, so each sample is written twice in a row.
    for (float sample : Tone(0.5, kRate)) twice.insert(twice.end(), 2, sample);
    const struct {
        const char* name;
        std::string bytes;
        double seconds;
    } cases[] = {
        {"wav", MakeWav(Tone(0.5, kRate), kRate), 0.5},  {"slow wav", MakeWav(Tone(0.5, 22050), 22050), 0.5},
        {"two channels", MakeWav(twice, kRate, 2), 0.5}, {"ogg", MakeOgg(Tone(0.5, 44100), 44100), 0.5},
        {"music", MakeOgg(Tone(12, 44100), 44100), 12},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        auto clip = AudioClip::Decode(expected.bytes, expected.name);
        EXPECT_NEAR(clip->Seconds(), expected.seconds, 0.001);
        Mixer mixer;
        auto voice = mixer.Play(clip, {});
        std::vector<float> heard(2 * kRate / 10);
        mixer.Mix(heard.data(), kRate / 10);
        auto tone = Tone(0.1, kRate);
        double worst = 0;
        for (std::size_t i = 0; i < tone.size(); i++) {
            // The tone is made at the mixer's rate, so files of other rates only match if they
            // were resampled. The limit below leaves room for what Ogg loses.
            worst = std::max<double>(worst, std::abs(heard[2 * i] - tone[i]));
            ASSERT_EQ(heard[2 * i], heard[2 * i + 1]);
        }
        EXPECT_LT(worst, 0.03);
        // A tenth has been mixed already. For half a second this leads to 0.48, still playing, and
        // the next 0.04 to 0.52, past the end.
        Listen(mixer, expected.seconds - 0.12);
        EXPECT_TRUE(voice.IsPlaying());
        Listen(mixer, 0.04);
        EXPECT_TRUE(voice.IsFinished());
    }
}

TEST(AudioTest, BrokenFilesSayWhatIsWrong) {
    auto wav = MakeWav(Tone(0.5, kRate), kRate);
    auto ogg = MakeOgg(Tone(0.5, kRate), kRate);
    auto damaged = ogg;
    // Damages the middle only, so the beginning and the length of the file remain right.
    for (std::size_t i = ogg.size() / 2; i < ogg.size() / 2 + 100; i++) damaged[i] ^= 0x55;
    const std::string cases[] = {
        "",
        "not a sound",
        wav.substr(0, 20),
        wav.substr(0, wav.size() / 2),
        MakeWav({}, kRate),
        MakeWav(Tone(0.5, kRate), 1),
        "OggS",
        ogg.substr(0, 1000),
        ogg.substr(0, ogg.size() - 1),
        damaged,
    };
    for (const auto& bytes : cases) {
        try {
            AudioClip::Decode(bytes, "bell.ogg");
            ADD_FAILURE() << bytes.size() << " bytes taken for a sound";
        } catch (const std::runtime_error& error) {
            EXPECT_NE(std::string(error.what()).find("bell.ogg"), std::string::npos);
        }
    }
}

TEST(AudioTest, VolumesAndGroupLevelsMultiply) {
    Mixer mixer;
    EXPECT_FALSE(mixer.Play(nullptr, {}).IsPlaying());
    auto voice = mixer.Play(Clip(5), {.group = "BGMVolume", .volume = 0.5f});
    // The clip peaks at 0.5 and the voice halves it. Levels are decibels: -20 is a factor of 0.1,
    // which gives 0.025 below, and the level of the other group has no say in it.
    EXPECT_NEAR(Listen(mixer, 0.1), 0.25, 0.001);
    mixer.SetLevel("BGMVolume", -20);
    mixer.SetLevel("SFXVolume", -80);
    // The first piece after a change is left out, so only the settled loudness is measured.
    Listen(mixer, 0.01);
    EXPECT_NEAR(Listen(mixer, 0.1), 0.025, 0.001);
    mixer.SetLevel("BGMVolume", -80);
    Listen(mixer, 0.01);
    // At -80 a group is fully silent, where plain decibels would leave 0.25 * 0.0001.
    EXPECT_EQ(Listen(mixer, 0.1), 0);
    EXPECT_EQ(mixer.Level("BGMVolume"), -80);
    mixer.SetLevel("BGMVolume", 0);
    voice.SetVolume(std::nanf(""));
    Listen(mixer, 0.01);
    EXPECT_EQ(Listen(mixer, 0.1), 0);

    // A volume above 1 counts as 1, and the voice recovers from the NaN that silenced it.
    voice.SetVolume(7);
    Listen(mixer, 0.01);
    EXPECT_NEAR(Listen(mixer, 0.1), 0.5, 0.001);
    voice.Stop();
    EXPECT_FALSE(voice.IsPlaying());
    // Finished means played to the end, so a stopped voice is neither playing nor finished.
    EXPECT_FALSE(voice.IsFinished());
    Listen(mixer, 0.01);
    EXPECT_EQ(Listen(mixer, 0.1), 0);
}

TEST(AudioTest, ManySoundsAtOnceStayClean) {
    Mixer mixer;
    std::vector<Voice> voices;
    for (int i = 0; i < 60; i++) voices.push_back(mixer.Play(Clip(0.5), {}));
    Listen(mixer, 0.1);

    // Turned down, not cut off: the wave is still a sine, whose mean power is half that of its peak.
    std::vector<float> piece(2 * kRate / 10);
    // Sixty tones of 0.5 would add up to 30. Cut off at 1 they would be almost square, with a
    // power near 1 instead of 0.5.
    mixer.Mix(piece.data(), kRate / 10);
    double power = 0, peak = 0;
    for (float sample : piece) power += sample * sample, peak = std::max<double>(peak, std::abs(sample));
    EXPECT_NEAR(peak, 1, 0.01);
    EXPECT_NEAR(power / static_cast<double>(piece.size()), 0.5, 0.02);

    Listen(mixer, 0.5);
    for (const auto& voice : voices) EXPECT_TRUE(voice.IsFinished());
    // The returned voice is dropped at once, yet the sound plays on: a Voice only steers it. The
    // second that follows gives the mixer time to turn up again.
    mixer.Play(Clip(10), {});
    Listen(mixer, 1);
    EXPECT_NEAR(Listen(mixer, 0.1), 0.5, 0.01) << "one sound is as loud as ever";
}

TEST(AudioTest, WithoutSpeakersSoundsTakeTheirTime) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    AudioDevice real;
    setenv("SDL_AUDIODRIVER", "no such thing", 1);
    LogCapture log;
    AudioDevice none;
    unsetenv("SDL_AUDIODRIVER");
    AudioDevice chosen(AudioDevice::Output::None);

    auto music = AudioClip::Decode(MakeOgg(Tone(12, 44100), 44100), "music");
    for (AudioDevice* device : {&real, &none, &chosen}) {
        EXPECT_FALSE(device->HasSpeakers());
        auto once = device->Play(music);
        auto loop = device->Play(music, {.loop = true});
        // These 719 frames end just short of 12 seconds; the two sixtieths after them lead just
        // past the end.
        for (int frame = 0; frame < 12 * 60 - 1; frame++) device->Advance(1 / 60.);
        EXPECT_TRUE(once.IsPlaying());
        device->Advance(2 / 60.);
        EXPECT_TRUE(once.IsFinished());
        device->Advance(1000);
        EXPECT_TRUE(loop.IsPlaying());
        loop.Stop();
        EXPECT_FALSE(loop.IsPlaying());
    }
}

TEST(AudioTest, PlaysOnWhenTheSpeakersChange) {
    // This driver writes what the speakers would get to a file.
    TempFolder folder;
    auto file = folder / "heard";
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIOFILE", file.c_str(), 1);
    {
        AudioDevice device;
        ASSERT_TRUE(device.HasSpeakers());
        int changes = 0;
        device.onOutputChanged = [&] { changes++; };
        auto loop = device.Play(Clip(0.1), {.loop = true});
        device.Advance(0);
        EXPECT_EQ(changes, 0);

        auto lose = [&] {
            SDL_Event event{};
            event.type = SDL_AUDIODEVICEREMOVED;
            event.adevice.which = 2;  // SDL counts its devices from 2
            SDL_PushEvent(&event);
            // The removal is only noticed when Advance handles SDL's events.
            device.Advance(0);
        };
        lose();
        EXPECT_EQ(changes, 1);
        EXPECT_TRUE(device.HasSpeakers());

        // No Advance is called while waiting: the open device fetches its samples by itself.
        auto once = device.Play(Clip(0.1));
        while (once.IsPlaying()) SDL_Delay(10);
        EXPECT_TRUE(once.IsFinished());
        EXPECT_TRUE(loop.IsPlaying());

        // Nothing announces a sound server that is back.
        setenv("SDL_DISKAUDIOFILE", (folder / "later/heard").c_str(), 1);
        LogCapture log;
        // The driver's new file lies in a folder that doesn't exist yet, so no output can be
        // opened and the speakers are gone.
        lose();
        EXPECT_FALSE(device.HasSpeakers());
        std::filesystem::create_directory(folder / "later");
        // Advance is what tries the output again, so it must be called while waiting, for about
        // ten seconds at most. The third change is this return, after the two losses.
        for (int i = 0; i < 1000 && !device.HasSpeakers(); i++) SDL_Delay(10), device.Advance(0.01);
        EXPECT_TRUE(device.HasSpeakers());
        EXPECT_EQ(changes, 3);
        EXPECT_TRUE(loop.IsPlaying());
    }
    unsetenv("SDL_AUDIODRIVER");
    unsetenv("SDL_DISKAUDIOFILE");
    // Read after the block, when the device is closed. A byte other than 0 proves that sound and
    // not just silence reached the file.
    auto heard = TempFolder::Read(file);
    EXPECT_NE(heard.find_first_not_of('\0'), std::string::npos);
}

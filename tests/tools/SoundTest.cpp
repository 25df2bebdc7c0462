/*
 * Plays one-line sound definitions and checks the samples, the encoded file and the complaints.
 * Pitch is measured from the samples themselves, so the tests hold for any way of making the
 * waves.
 */
#include "tools/sounds/Sound.h"

#include <gmock/gmock.h>

#include "engine/audio/AudioClip.h"

static Sound Play(const std::string& line) {
    SourceText text("sounds.txt", line);
    return PlaySound(text.Definitions().at(0));
}

// Waves a second between two moments, counted by where they rise through the middle.
static double Pitch(const std::vector<float>& samples, double from, double to) {
    int count = 0;
    // Reads one sample ahead, so the window has to end before the last sample.
    for (size_t i = size_t(from * Sound::Rate); i < size_t(to * Sound::Rate); i++)
        if (samples[i] < 0 && samples[i + 1] >= 0) count++;
    return count / (to - from);
}

TEST(Sound, PlaysTheWrittenNotesAtTheirTime) {
    // At tempo 60 a beat is a second: 1 + 1 + 1 + 0.5 + 0.5 makes 4, and played twice 8. The
    // second pass is measured, so its A4 starts at 4.
    Sound sound = Play("scale tempo 60 loop = sine A4 . C5,C5 F#3*0.5 Bb5*0.5 repeat 2");
    EXPECT_EQ(sound.left.size(), size_t(8 * Sound::Rate)) << "a loop is as long as its notes";
    EXPECT_NEAR(Pitch(sound.left, 4.1, 4.9), 440, 2);
    EXPECT_EQ(Pitch(sound.left, 5.2, 5.9), 0);
    EXPECT_NEAR(Pitch(sound.left, 6.1, 6.9), 523.25, 2);
    // A window of 0.3 seconds can miscount by one wave, which is 3.3 hertz, hence the wider
    // tolerance.
    EXPECT_NEAR(Pitch(sound.right, 7.1, 7.4), 185, 4);
    EXPECT_NEAR(Pitch(sound.right, 7.6, 7.9), 932.3, 4);
}

TEST(Sound, ALoopWithAnEchoStartsAgainWithoutAClick) {
    Sound sound = Play("hum tempo 60 loop = sine room 1 A2*2");
    // In a loop the first sample follows the last, so the two must be as close as neighbours.
    for (auto& samples : {sound.left, sound.right}) {
        // A wave of 110 hertz that is 0.8 loud moves by 0.012 at most from one sample to the next.
        EXPECT_NEAR(samples.front(), samples.back(), 0.012);
    }
}

TEST(Sound, IsAFileThatTheEngineReads) {
    Sound sound = Play("jingle = string fade 0.5 low 3000 E5 + noise fade 0.1 C4 + bell room 0.5 G5");
    std::string ogg = EncodeOgg(sound);
    // Encoding must not depend on chance, such as a random stream number.
    EXPECT_EQ(ogg, EncodeOgg(sound));
    auto clip = AudioClip::Decode(ogg, "jingle");
    ASSERT_TRUE(clip);
    EXPECT_NEAR(clip->Seconds(), double(sound.left.size()) / Sound::Rate, 0.001);
}

TEST(Sound, NamesWhatIsWrong) {
    const std::pair<const char*, const char*> cases[] = {
        {"a = sine H4", "\"H4\" is neither a note"},
        {"a = piano C4", "\"piano\" is no wave"},
        {"a = sine", "sine has no notes"},
        {"a = sine C4*0", "has no length"},
        {"a fast = sine C4", "\"fast\" is no option"},
        {"a tempo 10 = sine C4*100", "can't last longer"},
    };
    for (auto& [line, message] : cases) {
        try {
            Play(line);
            // Reached only if the line was accepted.
            ADD_FAILURE() << line;
        } catch (const ContentError& error) {
            EXPECT_THAT(error.what(),
                        testing::AllOf(testing::StartsWith("sounds.txt:1: "), testing::HasSubstr(message)));
        }
    }
}

/*
 * Plays music, effects and voices through SoundManager and reads the results off the returned
 * Voice objects and the audio device's levels. Ids lead through tc_sound to files, some in the
 * program and some in a patched bundle. There is one music track at a time, fading into the next;
 * effects overlap, and each kind of voice has its own place. Time passes only through Wait, which
 * steps the engine at 60 frames a second.
 */
#include "engine/audio/AudioDevice.h"
#include "engine/device/Settings.h"
#include "game/core/assets/SoundManager.h"
#include "game/tables/SoundTables.h"
#include "game/tables/TableMgr.h"
#include "tests/support/PatchFixture.h"
#include "tests/support/Sounds.h"

// Sounds of 2 seconds, out of the program's own archive and out of a bundle.
class SoundTest : public PatchFixture {
protected:
    SoundTest() {
        std::string tone = MakeWav(Tone(2, 8000), 8000);
        Write("builtin/Sound/click.wav", tone);
        for (std::string name : {"day", "night", "voice"})
            Write("01_Contents/Global/Sound/RES/Bundle/" + name + ".wav", tone);
        Publish();
        Start();
        EXPECT_EQ(Patch(), PatchResult::Done);
        // The last column tells whether the file is in the program. Ids 51 and 52 share a file,
        // and 900 names one that doesn't exist.
        TableMgr::Put<tc_sound>({{1, "day", false},
                                 {51, "night", false},
                                 {52, "night", false},
                                 {900, "none", false},
                                 {1001, "voice", false},
                                 {500001, "Sound/click", true}});
    }
    ~SoundTest() override { TableMgr::Clear(); }
    void Wait(double seconds) {
        for (int frame = 0; frame < seconds * 60; ++frame) mEngine->Step(1 / 60.);
    }
    SoundManager& Sounds() { return SoundManager::I(); }
};

TEST_F(SoundTest, MusicFadesOverToTheNextTrack) {
    Sounds().PlayBGM(SOUND::BGM_Basic_Stage1);
    Voice day = Sounds().BGM();
    EXPECT_TRUE(day.IsPlaying());
    Wait(0.25);
    // Half the volume after 0.25 s means a fade of half a second.
    EXPECT_NEAR(day.Volume(), 0.5, 0.05);
    Wait(5);
    EXPECT_EQ(day.Volume(), 1);
    // More than 5 s have passed and the tone lasts 2, so it has begun anew.
    EXPECT_TRUE(day.IsPlaying()) << "music goes on from its start";

    Sounds().PlayBGM(51);
    Wait(0.25);
    // The old track sinks as fast as the new one rises, and it stops once the fade is over.
    EXPECT_NEAR(day.Volume(), 0.5, 0.05);
    Wait(1);
    EXPECT_FALSE(day.IsPlaying());
    Voice night = Sounds().BGM();
    EXPECT_EQ(night.Volume(), 1);

    // The same track by another id.
    Sounds().PlayBGM(52);
    Wait(0.1);
    // Tracks are compared by file and not by id, so no fade starts here.
    EXPECT_EQ(night.Volume(), 1);
    Sounds().StopBGM();
    // The stopped track still counts as the current one, so asking for it again does nothing.
    Sounds().PlayBGM(51);
    Wait(1);
    EXPECT_FALSE(Sounds().BGM().IsPlaying()) << "silent until another one is asked for";

    // Changed again before the first change was over.
    Sounds().PlayBGM(1);
    Wait(0.1);
    Sounds().PlayBGM(51);
    // Three requests overlap, with day still fading in when night comes and day returning in the
    // same frame. The last one has to win and reach full volume.
    Sounds().PlayBGM(1);
    Wait(2);
    EXPECT_EQ(Sounds().BGM().Volume(), 1);
    Sounds().PlayBGM(SOUND::BGM_Login);
    Wait(1);
    EXPECT_FALSE(Sounds().BGM().IsPlaying()) << "there is no such file";
}

TEST_F(SoundTest, EffectsOverlapAndVoicesCutEachOther) {
    Voice click = Sounds().PlaySFXOneShot(SOUND::button_click);
    Voice again = Sounds().PlaySFXOneShot(500001);
    Voice voice = Sounds().PlayVOICEOneShot(1001), skill = Sounds().PlayVOICESKILLOneShot(1001);
    Voice butler = Sounds().PlayVOICEJIPSASKILLOneShot(1001), monster = Sounds().PlayMONSTERVOICEOneShot(1001);
    for (auto& sound : {click, again, voice, skill, butler, monster}) EXPECT_TRUE(sound.IsPlaying());
    Voice next = Sounds().PlayVOICEOneShot(1001);
    // The new voice cuts off only the one of its own kind; the skill voice plays on.
    EXPECT_FALSE(voice.IsPlaying());
    EXPECT_TRUE(next.IsPlaying() && skill.IsPlaying());

    Sounds().SetPossibleSkillVoice(false);
    for (auto& sound : {skill, butler, monster}) EXPECT_FALSE(sound.IsPlaying());
    EXPECT_TRUE(click.IsPlaying() && next.IsPlaying());
    // The switch holds back effects as well, while the same sound still plays as a UI sound and
    // ordinary voices aren't affected.
    EXPECT_FALSE(Sounds().PlaySFXOneShot(500001).IsPlaying());
    EXPECT_TRUE(Sounds().PlayUIOneShot(500001).IsPlaying());
    EXPECT_FALSE(Sounds().PlayMONSTERVOICEOneShot(1001).IsPlaying());
    EXPECT_TRUE(Sounds().PlayVOICEOneShot(1001).IsPlaying());
    Sounds().SetPossibleSkillVoice(true);
    EXPECT_TRUE(Sounds().PlayMONSTERVOICEOneShot(1001).IsPlaying());
    EXPECT_FALSE(Sounds().PlaySFXOneShot(77).IsPlaying()) << "the table doesn't know it";
}

TEST_F(SoundTest, LevelsSwitchTheirGroupsOff) {
    auto& audio = *mEngine->audio;
    // The first call makes the manager, which sets the levels. Nothing is stored yet, so these are
    // the defaults.
    Sounds();
    EXPECT_EQ(audio.Level("BGMVolume"), -20);
    EXPECT_EQ(audio.Level("SFXVolume"), -10);
    Sounds().SetVOICEVolume(-39.9f);
    // The voice level also governs the skill voices.
    EXPECT_EQ(audio.Level("VOICESKILLVolume"), -39.9f);
    EXPECT_TRUE(Sounds().PlayVOICEOneShot(1001).IsPlaying());
    Sounds().SetVOICEVolume(-40);
    // From -40 down a group counts as off: its level drops to -80 and its switch in the settings
    // becomes 0, whereas -39.9 is still heard.
    EXPECT_EQ(audio.Level("VOICEVolume"), -80);
    EXPECT_EQ(mEngine->settings->GetInt("voice"), 0);
    EXPECT_FALSE(Sounds().PlayVOICEOneShot(1001).IsPlaying());

    Sounds().SetBGMVolume(-50);
    Sounds().PlayBGM(51);
    EXPECT_FALSE(Sounds().BGM().IsPlaying());
    Sounds().SetBGMVolume(0);
    EXPECT_TRUE(Sounds().BGM().IsPlaying()) << "the track that was asked for while music was off";

    // The player's levels are there at the next start.
    mEngine->settings->SetFloat("SFXVolume", -5);
    Start();
    // After a new start the manager has to be asked for again before the stored level reaches the
    // device.
    Sounds();
    EXPECT_EQ(mEngine->audio->Level("SFXVolume"), -5);
}

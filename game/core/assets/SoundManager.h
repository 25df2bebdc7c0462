// Music, effects and voices, by the keys of tc_sound. One piece of music plays at a time. Effects overlap; of each kind
// of voice only the latest is heard.
//
// The player sets three levels in decibels; at -40 and below a group is off, and nothing new of it starts. They are kept
// in the device's settings.
#pragma once

#include "engine/audio/Mixer.h"
#include "game/core/app/MonoSingleton.h"
#include "game/core/assets/SoundIds.h"

struct tc_sound;

// A member of SOUND, or a number that tables gave.
struct SoundId {
    SoundId(SOUND sound) : value(int(sound)) {}
    SoundId(int value) : value(value) {}
    int value;
};

class SoundManager : public MonoSingleton<SoundManager> {
    COMPONENT(SoundManager)
    ACTIONS(SoundManager, PlaySFXOnInspector, PlayClickButton, OnTabToggleChanged)

public:
    // ---- Music ----

    // Fades over to this music, unless it was the last one that was asked for.
    void PlayBGM(SoundId sound);
    // Stops the music until another piece is requested.
    void StopBGM();
    const Voice& BGM() const { return mBGM; }

    // ---- Effects and voices, played once. What they return may be dropped ----

    Voice PlaySFXOneShot(SoundId sound) { return PlayOneShot(SFX, sound); }
    // Plays a UI sound. It is heard even while the battle's sounds are muted.
    Voice PlayUIOneShot(SoundId sound) { return PlayOneShot(UI, sound); }
    Voice PlayVOICEOneShot(SoundId sound) { return PlayOneShot(VOICE, sound); }
    Voice PlayVOICESKILLOneShot(SoundId sound) { return PlayOneShot(VOICESKILL, sound); }
    // The butler's skills.
    Voice PlayVOICEJIPSASKILLOneShot(SoundId sound) { return PlayOneShot(VOICEJIPSASKILL, sound); }
    Voice PlayMONSTERVOICEOneShot(SoundId sound) { return PlayOneShot(MONSTERVOICE, sound); }
    void StopAllVoice();
    // Reads all sounds, a few in each frame, so that none has to be decoded in the frame that first plays it. Music is
    // left out: it is decoded while it plays, and its files are large.
    static Task<> ReadAhead();

    // Off while a story plays or a hero speaks: the effects and voices of the battle are silent then.
    bool IsPossibleSkillVoice() const { return mIsPossibleSkillVoice; }
    void SetPossibleSkillVoice(bool isPossible);

    // ---- For screens ----

    void PlaySFXOnInspector(int sfxType) { PlaySFXOneShot(sfxType); }
    // Plays the sound of a button click.
    void PlayClickButton();
    void OnTabToggleChanged(bool isOn);
    // Plays a sound of the theme, by its built-in path.
    void PlayUISound(const std::string& path);

    // ---- Levels in decibels ----

    void SetBGMVolume(float volume);
    void SetSFXVolume(float volume);
    void SetVOICEVolume(float volume);
    // Sets the three volumes to the values in the player's settings.
    void RestoreVolumes();

private:
    enum Channel { SFX, UI, VOICE, VOICESKILL, VOICEJIPSASKILL, MONSTERVOICE, ChannelCount };

    void Init() override;
    bool IsHeard(Channel channel) const;
    Voice PlayOneShot(Channel channel, SoundId sound);
    static std::shared_ptr<const AudioClip> LoadClip(const tc_sound& row);
    static Task<> ChangeBGM(SoundManager* self, Shared<const tc_sound> row);
    static Task<> Fade(Voice voice, float to);

    bool mIsPossibleSkillVoice = true;
    // The latest sound of each channel.
    Voice mVoices[ChannelCount];

    Voice mBGM;
    std::string mExpectedBGM;
    // The music that was asked for while music was off; it starts when that is turned up.
    std::optional<SoundId> mWaitingBGM;
    Scope mBGMChange;
};

// Plays music whenever its object appears.
class BGMPlayer : public Component {
    COMPONENT(BGMPlayer, playBGM)

public:
    SOUND playBGM = SOUND::None;

private:
    void OnShow() override;
};

// Plays an effect when a button or an animation calls for it. No template has one yet.
class SFXPlayer : public Component {
    COMPONENT(SFXPlayer, playSFX)
    ACTIONS(SFXPlayer, PlayOneShot)

public:
    SOUND playSFX = SOUND::None;
    void PlayOneShot();
};

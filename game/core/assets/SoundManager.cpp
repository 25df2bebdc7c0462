/*
 * Turns sound numbers into playing audio: the number finds a row of tc_sound, the row a clip from
 * ResourceMgr, and the clip plays in a mixer group of the audio device. The volume setters write
 * the on/off switches that IsOn reads before anything starts. Music asked for while it is off
 * waits in mWaitingBGM until SetBGMVolume asks again. A change of music is a task in mBGMChange,
 * which is ended before the next one begins. Other sounds go through PlayOneShot, where their
 * channel decides whether they are heard and whether they cut off an earlier one.
 */
#include "game/core/assets/SoundManager.h"

#include <filesystem>

#include "engine/Engine.h"
#include "engine/audio/AudioDevice.h"
#include "engine/device/Settings.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/assets/ResourceMgr.h"
#include "game/tables/SoundTables.h"
#include "game/tables/TableMgr.h"

namespace {

// Goes before the path of a row that isn't built in; a built-in row holds its whole path.
constexpr const char* SOUND_PATH = "01_Contents/Global/Sound/RES/Bundle/";
// Taken once for fading out and once for fading in, so a full change lasts about a second.
constexpr float fadeSeconds = 0.5f;

// SFX and UI share their setting and group, and differ only in isOfBattle.
struct ChannelInfo {
    const char* setting;  // the setting by which the player switches it on or off
    const char* group;
    // Also silenced by SetPossibleSkillVoice(false), whatever the player has set.
    bool isOfBattle;
};
// In the order of SoundManager::Channel.
constexpr ChannelInfo channels[] = {
    {"sfx", "SFXVolume", true},          {"sfx", "SFXVolume", false},         {"voice", "VOICEVolume", false},
    {"voice", "VOICESKILLVolume", true}, {"voice", "VOICESKILLVolume", true}, {"voice", "VOICESKILLVolume", true},
};

// A switch that was never stored counts as on.
bool IsOn(const char* setting) {
    return Engine::I().settings->GetInt(setting, 1) == 1;
}

// The limit itself is off: -40 stores 0 and sets the groups to -80, while -39 stores 1 and sets
// them to -39.
void SetVolume(const char* setting, std::initializer_list<const char*> groups, float volume) {
    bool isOn = volume > -40;
    Engine::I().settings->SetInt(setting, isOn);
    for (auto group : groups) Engine::I().audio->SetLevel(group, isOn ? volume : -80);
}

}  // namespace

void SoundManager::Init() {
    RestoreVolumes();
}

// Goes through the setters, so the switches are derived anew from the stored levels.
void SoundManager::RestoreVolumes() {
    auto stored = [](const char* key, float fallback) { return float(Engine::I().settings->GetFloat(key, fallback)); };
    SetBGMVolume(stored("BGMVolume", -20));
    SetSFXVolume(stored("SFXVolume", -10));
    SetVOICEVolume(stored("VOICEVolume", -10));
}

void SoundManager::SetBGMVolume(float volume) {
    SetVolume("bgm", {"BGMVolume"}, volume);
    // The switch is already written here, so PlayBGM sees the new state; if music is still off,
    // the request just goes on waiting.
    if (mWaitingBGM) PlayBGM(*mWaitingBGM);
}
void SoundManager::SetSFXVolume(float volume) {
    SetVolume("sfx", {"SFXVolume"}, volume);
}
void SoundManager::SetVOICEVolume(float volume) {
    SetVolume("voice", {"VOICEVolume", "VOICESKILLVolume"}, volume);
}

std::shared_ptr<const AudioClip> SoundManager::LoadClip(const tc_sound& row) {
    return ResourceMgr::I().Load<AudioClip>(row.IS_BUILTIN ? row.FILE_PATH : SOUND_PATH + row.FILE_PATH,
                                            row.IS_BUILTIN);
}

// ---- Music ----

void SoundManager::PlayBGM(SoundId sound) {
    // A newer request replaces the waiting one, and one made while music is on clears it.
    mWaitingBGM = IsOn("bgm") ? std::nullopt : std::optional(sound);
    auto row = mWaitingBGM ? nullptr : TableMgr::Get<tc_sound>(sound.value);
    if (!row) return;
    // Music is told apart by file name without folder and ending, so two rows that name the same
    // file don't restart it.
    std::string track = std::filesystem::path(row->FILE_PATH).stem();
    if (track == mExpectedBGM) return;
    mExpectedBGM = track;
    // Otherwise two changes would run at once, both setting mBGM and its volume.
    mBGMChange.End();
    mBGMChange.Run(ChangeBGM(this, row));
}

Task<> SoundManager::ChangeBGM(SoundManager* self, Shared<const tc_sound> row) {
    if (self->mBGM.IsPlaying()) co_await Fade(self->mBGM, 0);
    self->mBGM.Stop();
    auto clip = LoadClip(*row);
    if (!clip) co_return;
    self->mBGM = Engine::I().audio->Play(clip, {.group = "BGMVolume", .volume = 0, .loop = true});
    co_await Fade(self->mBGM, 1);
}

// Uses real time, so that music also fades while the game is paused.
Task<> SoundManager::Fade(Voice voice, float to) {
    // Starting from the present volume avoids a jump when a change interrupts a fade: music that
    // had only reached 0.4 fades out from 0.4.
    float from = voice.Volume();
    for (float part = 0; part < 1;) {
        co_await NextFrame();
        // The cap makes the last step land exactly on the target. A frame of 0.1 seconds adds 0.2.
        part = std::min(part + Clock::I().RealDelta() / fadeSeconds, 1.f);
        voice.SetVolume(from + (to - from) * part);
    }
}

void SoundManager::StopBGM() {
    mWaitingBGM.reset();
    // Must come before the stop, or a change still under way could start its music afterwards.
    mBGMChange.End();
    mBGM.Stop();
}

// ---- Effects and voices ----

bool SoundManager::IsHeard(Channel channel) const {
    return IsOn(channels[channel].setting) && (!channels[channel].isOfBattle || mIsPossibleSkillVoice);
}

// Returns an empty Voice when the channel is silent, the row is unknown or the clip can't be
// loaded.
Voice SoundManager::PlayOneShot(Channel channel, SoundId sound) {
    if (!IsHeard(channel)) return {};
    auto row = TableMgr::Get<tc_sound>(sound.value);
    auto clip = row ? LoadClip(*row) : nullptr;
    if (!clip) return {};
    // Relies on the order of Channel: SFX and UI come before VOICE and may overlap.
    if (channel >= VOICE) mVoices[channel].Stop();
    return mVoices[channel] = Engine::I().audio->Play(clip, {.group = channels[channel].group});
}

Task<> SoundManager::ReadAhead() {
    // Counts the length of the clips, not the time spent loading. Clips of 0.5, 0.8 and 0.9
    // seconds make 2.2, so the wait comes after the third; one long clip is still read in a single
    // go.
    constexpr double secondsInOneFrame = 2;
    // This is a copy, since the table may be reloaded during the waits.
    auto rows = TableMgr::GetAllList<tc_sound>();
    for (double seconds = 0; auto& row : rows) {
        if (row->SOUND_TID <= int(SOUND::BGM_Login)) continue;  // music has the lowest ids
        if (auto clip = LoadClip(*row)) seconds += clip->Seconds();
        if (seconds < secondsInOneFrame) continue;
        seconds = 0;
        co_await NextFrame();
    }
}

void SoundManager::StopAllVoice() {
    for (int channel = VOICE; channel < ChannelCount; ++channel) mVoices[channel].Stop();
}

void SoundManager::SetPossibleSkillVoice(bool isPossible) {
    mIsPossibleSkillVoice = isPossible;
    if (isPossible) return;
    // Effects that have already begun ring out, and the VOICE channel goes on, since it isn't of
    // the battle.
    for (Channel channel : {VOICESKILL, VOICEJIPSASKILL, MONSTERVOICE}) mVoices[channel].Stop();
}

// ---- For screens ----

void SoundManager::PlayClickButton() {
    GlobalEvent::OnTouchEvent();
    PlayUIOneShot(SOUND::button_click);
}

void SoundManager::OnTabToggleChanged(bool isOn) {
    // The tab that is switched off stays silent, so changing tabs clicks once.
    if (isOn) PlayUIOneShot(SOUND::button_click);
}

void SoundManager::PlayUISound(const std::string& path) {
    // The path is used directly as a built-in one, without a row of tc_sound.
    auto clip = IsHeard(UI) ? ResourceMgr::I().Load<AudioClip>(path, true) : nullptr;
    if (clip) Engine::I().audio->Play(clip, {.group = channels[UI].group});
}

void BGMPlayer::OnShow() {
    // None leaves the present music playing.
    if (playBGM != SOUND::None) SoundManager::I().PlayBGM(playBGM);
}

void SFXPlayer::PlayOneShot() {
    if (playSFX != SOUND::None) SoundManager::I().PlaySFXOneShot(playSFX);
}

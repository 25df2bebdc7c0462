#include "engine/audio/AudioDevice.h"

#include <SDL.h>

#include <string_view>

#include "engine/device/Log.h"

AudioDevice::AudioDevice(Output output) : mOutput(output) {
    if (output == Output::None) return;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) {
        Log::Info("no sound: {}", SDL_GetError());
        mOutput = Output::None;
        return;
    }
    // Its device takes the sound in real time and plays nothing; the game's clock serves better.
    if (std::string_view(SDL_GetCurrentAudioDriver()) == "dummy") {
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        mOutput = Output::None;
        return;
    }
    SDL_AddEventWatch(OnEvent, this);
    if (!Open()) Log::Warning("no sound: {}", SDL_GetError());
}

AudioDevice::~AudioDevice() {
    if (mOutput == Output::None) return;
    SDL_DelEventWatch(OnEvent, this);
    Close();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void AudioDevice::Advance(double seconds) {
    if (mDevicesChanged.exchange(false)) {
        // SDL also announces the devices that were there from the start.
        int devices = SDL_GetNumAudioDevices(0);
        if (mLostDevice == mDevice || devices != mKnownDevices) {
            Close();
            if (!Open()) Log::Warning("no sound: {}", SDL_GetError());
            if (onOutputChanged) onOutputChanged();
        }
    }
    if (!mDevice && !mServer.empty()) LookForServer();
    if (!mDevice) mMixer.Skip(seconds);
}

// SDL doesn't announce that a sound server is back, and has to be connected to it anew.
void AudioDevice::LookForServer() {
    auto now = std::chrono::steady_clock::now();
    if (now - mLastLook < std::chrono::seconds(2)) return;
    mLastLook = now;
    if (SDL_AudioInit(mServer.c_str()) == 0 && Open() && onOutputChanged) onOutputChanged();
}

bool AudioDevice::Open() {
    mKnownDevices = SDL_GetNumAudioDevices(0);
    SDL_AudioSpec wanted{};
    wanted.freq = ClipReader::kRate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = 1024;  // 21 ms: short enough for a tap, long enough not to stutter
    wanted.userdata = &mMixer;
    wanted.callback = [](void* mixer, Uint8* bytes, int size) {
        static_cast<Mixer*>(mixer)->Mix(reinterpret_cast<float*>(bytes), size / static_cast<int>(2 * sizeof(float)));
    };
    mDevice = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (!mDevice) return false;
    SDL_PauseAudioDevice(mDevice, 0);
    // ALSA is no server: it plays on the sound card itself, and SDL announces a card that is back.
    std::string_view driver = SDL_GetCurrentAudioDriver();
    if (driver != "alsa") mServer = driver;
    return true;
}

void AudioDevice::Close() {
    if (mDevice) SDL_CloseAudioDevice(mDevice);
    // SDL may give the next device the same id.
    mDevice = mLostDevice = 0;
}

int AudioDevice::OnEvent(void* pointer, SDL_Event* event) {
    auto& self = *static_cast<AudioDevice*>(pointer);
    bool added = event->type == SDL_AUDIODEVICEADDED;
    bool removed = event->type == SDL_AUDIODEVICEREMOVED;
    if ((!added && !removed) || event->adevice.iscapture) return 0;
    if (removed) self.mLostDevice = event->adevice.which;
    self.mDevicesChanged = true;
    return 0;
}

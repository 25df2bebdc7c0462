/*
 * Answers questions about a desktop machine from SDL, environment variables and Linux system
 * files, with a fallback where a source has nothing. Device::Open builds the implementation, which
 * settles the data folder, locks it, and then reads the id kept there or makes a new one. Calls
 * that depend on a display ask HasScreen first, so a headless run, or one whose SDL video hasn't
 * started, makes do without it. LanguageOfLocale also serves callers outside this class.
 */
#include <SDL.h>
#include <fmt/format.h>

#include <array>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <stdexcept>

#include "engine/device/Bytes.h"
#include "engine/device/Device.h"
#include "engine/device/Files.h"
#include "engine/device/Log.h"
#include "engine/device/Settings.h"
#include "engine/reflect/Letters.h"

namespace fs = std::filesystem;

namespace {

// The first source that has something wins: the option, then GAME_DATA, then the user's usual
// folder from SDL. A GAME_DATA that is set but empty counts as unset.
fs::path FindDataFolder(const Device::Options& options) {
    if (!options.data.empty()) return options.data;
    if (const char* folder = std::getenv("GAME_DATA"); folder && *folder) return folder;
    std::unique_ptr<char, decltype(&SDL_free)> usual(SDL_GetPrefPath("", options.name.c_str()), SDL_free);
    if (!usual) throw std::runtime_error(fmt::format("no place for the game's files: {}", SDL_GetError()));
    return usual.get();
}

// A file that is missing or can't be read gives an empty line, which Model relies on outside
// Linux.
std::string FirstLine(const char* file) {
    std::string line;
    std::getline(std::ifstream(file), line);
    return line;
}

// Characters that mean something to a shell or a browser's command line arrive coded, whatever handles the address.
std::string Harmless(const std::string& url) {
    std::string harmless;
    for (char c : url) {
        bool plain = std::isalnum(static_cast<unsigned char>(c)) || (c && std::strchr("-._~:/?#[]@!&()*+,;=%", c));
        // A space becomes %20 and a single quote %27. The percent sign counts as plain, so codes
        // that are already in the address aren't coded a second time.
        harmless += plain ? std::string(1, c) : UrlEncode({&c, 1});
    }
    return harmless;
}

// Linux opens addresses with the program xdg-open. Where it is missing, SDL reports success all the same.
bool HasOpener() {
    return std::string_view(SDL_GetPlatform()) != "Linux" || std::system("command -v xdg-open >/dev/null") == 0;
}

class DesktopDevice : public Device {
public:
    explicit DesktopDevice(const Options& options)
        : mHeadless(options.headless), mDataFolder(fs::absolute(FindDataFolder(options))), mLock(mDataFolder) {
        // Apart from the game's settings, which may be deleted as a whole.
        Settings stored(mDataFolder / "device.json");
        mId = stored.GetString("id");
        if (!mId.empty()) return;
        // 16 random bytes make an id of 32 hex digits. This happens only while none is stored, so
        // later starts in the same data folder keep the id.
        mId = ToHex(RandomBytes(16));
        stored.SetString("id", mId);
    }

    const fs::path& DataFolder() const override { return mDataFolder; }
    std::string Id() const override { return mId; }

    std::string Model() const override {
        auto maker = FirstLine("/sys/devices/virtual/dmi/id/sys_vendor");
        auto product = FirstLine("/sys/devices/virtual/dmi/id/product_name");
        if (product.empty()) return "Desktop";
        return maker.empty() ? product : maker + " " + product;
    }

    std::string System() const override {
        constexpr std::string_view kKey = "PRETTY_NAME=";
        std::ifstream release("/etc/os-release");
        for (std::string line; std::getline(release, line);) {
            // The line PRETTY_NAME="Some Linux 12" gives Some Linux 12. Without the file or the
            // line, SDL's platform name has to do.
            if (!line.starts_with(kKey)) continue;
            line.erase(0, kKey.size());
            std::erase(line, '"');
            return line;
        }
        return SDL_GetPlatform();
    }

    std::string Language() const override {
        // The order matters: LC_ALL overrides LC_MESSAGES, and LANG is the general default. An
        // empty variable is passed over.
        for (auto name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
            if (const char* locale = std::getenv(name); locale && *locale) return LanguageOfLocale(locale);
        }
        std::unique_ptr<SDL_Locale, decltype(&SDL_free)> locales(SDL_GetPreferredLocales(), SDL_free);
        if (!locales || !locales->language) return "English";
        // Put together in the form of the variables above, such as pt_BR. The country has to stay
        // in, for it decides between the two kinds of Chinese.
        return LanguageOfLocale(fmt::format("{}_{}", locales->language, locales->country ? locales->country : ""));
    }

    Battery GetBattery() const override {
        // Stays below 0 if SDL can't tell the charge, as on a machine without a battery. That is
        // reported as full, with the last value false; an unknown power state counts as not
        // running on battery.
        int percent = -1;
        auto state = SDL_GetPowerInfo(nullptr, &percent);
        return {percent < 0 ? 1.f : static_cast<float>(percent) / 100, state != SDL_POWERSTATE_ON_BATTERY,
                percent >= 0};
    }

    std::string Clipboard() const override {
        if (!HasScreen()) return mClipboard;
        std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
        return text ? text.get() : "";
    }

    void SetClipboard(const std::string& text) override {
        // Kept in any case, for Clipboard returns this copy when there is no screen.
        mClipboard = text;
        if (HasScreen() && SDL_SetClipboardText(text.c_str()) != 0) Log::Warning("not copied: {}", SDL_GetError());
    }

    bool OpenUrl(const std::string& url) override {
        // What follows may be private.
        auto place = url.substr(0, url.find_first_of("?#"));
        // Without a colon, find returns npos, and adding 1 wraps it to 0: the scheme is empty and
        // the address is refused. Lower case lets "HTTPS:" pass.
        auto scheme = LowerCase(url.substr(0, url.find(':') + 1));
        if (scheme != "http:" && scheme != "https:" && scheme != "mailto:") {
            Log::Warning("not opened, neither a page nor a mail address: {}", place);
            return false;
        }
        Log::Info("opening {}", place);
        // SDL hands the address to the system's opener as one argument, without a shell.
        if (mHeadless || (HasOpener() && SDL_OpenURL(Harmless(url).c_str()) == 0)) return true;
        Log::Warning("nothing opens {}", place);
        return false;
    }

    Rect SafeArea(Vec2 screen) const override { return {0, 0, screen.x, screen.y}; }

    Orientation GetOrientation() const override {
        // Asking SDL about a display needs its video part, so without a screen the answer is the
        // default, landscape left.
        switch (HasScreen() ? SDL_GetDisplayOrientation(0) : SDL_ORIENTATION_UNKNOWN) {
            case SDL_ORIENTATION_LANDSCAPE_FLIPPED:
                return Orientation::LandscapeRight;
            case SDL_ORIENTATION_PORTRAIT:
                return Orientation::Portrait;
            case SDL_ORIENTATION_PORTRAIT_FLIPPED:
                return Orientation::PortraitUpsideDown;
            default:
                return Orientation::LandscapeLeft;
        }
    }

    void KeepAwake(bool awake) override {
        if (!HasScreen()) return;
        awake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
    }

private:
    // Asked anew at each call, since SDL's video may start or end during the device's life.
    bool HasScreen() const { return !mHeadless && SDL_WasInit(SDL_INIT_VIDEO); }

    bool mHeadless;
    fs::path mDataFolder;
    // Must stay below mDataFolder: members are built in the order of their declaration, and the
    // lock is made from that path.
    FolderLock mLock;
    std::string mId;
    std::string mClipboard;
};

}  // namespace

std::unique_ptr<Device> Device::Open(const Options& options) {
    return std::make_unique<DesktopDevice>(options);
}

std::string LanguageOfLocale(std::string_view locale) {
    constexpr std::pair<std::string_view, const char*> kNames[] = {
        {"ar", "Arabic"}, {"c", "English"},     {"de", "German"},     {"en", "English"},    {"es", "Spanish"},
        {"fr", "French"}, {"id", "Indonesian"}, {"it", "Italian"},    {"ja", "Japanese"},   {"ko", "Korean"},
        {"nl", "Dutch"},  {"pl", "Polish"},     {"posix", "English"}, {"pt", "Portuguese"}, {"ru", "Russian"},
        {"th", "Thai"},   {"tr", "Turkish"},    {"uk", "Ukrainian"},  {"vi", "Vietnamese"},
    };
    auto lower = LowerCase(locale);
    // Cuts off country, script, encoding and variant: "de_DE.UTF-8" leaves "de", and the plain "C"
    // locale leaves "c", which the table lists as English.
    auto language = lower.substr(0, lower.find_first_of("_-.@"));
    if (language == "zh") {
        for (auto traditional : {"hant", "tw", "hk", "mo"}) {
            // The search starts behind "zh" and covers script and region alike: "zh-Hant" and
            // "zh_TW.UTF-8" are traditional, "zh_CN" and a bare "zh" simplified.
            if (lower.find(traditional, 2) != std::string::npos) return "ChineseTraditional";
        }
        return "ChineseSimplified";
    }
    for (const auto& [code, name] : kNames) {
        if (language == code) return name;
    }
    return "Unknown";
}

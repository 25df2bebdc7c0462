// The interface to the device that the game runs on. Open() returns the desktop implementation; a phone would need its
// own.
#pragma once

#include <filesystem>
#include <memory>
#include <string>

#include "engine/math/Math.h"

class Device {
public:
    struct Options {
        std::string name;  // the game's name, used for its data folder

        // Where the game keeps its files. Empty: the folder named by the environment variable GAME_DATA, or else the
        // user's default data folder.
        std::filesystem::path data;

        // For runs without a window: links are only logged, and the system's clipboard isn't touched.
        bool headless = false;
    };
    static std::unique_ptr<Device> Open(const Options& options);
    virtual ~Device() = default;

    // The folder for data that must survive restarts and updates. It always exists.
    virtual const std::filesystem::path& DataFolder() const = 0;

    // Random at the first start and the same ever after.
    virtual std::string Id() const = 0;
    // Such as "LENOVO ThinkPad" and "Debian GNU/Linux 12 (bookworm)".
    virtual std::string Model() const = 0;
    virtual std::string System() const = 0;
    // The player's language by its English name, such as "Korean" or "ChineseSimplified"; "Unknown" for rare ones.
    virtual std::string Language() const = 0;

    struct Battery {
        float level = 1;  // 0 to 1; 1 on a device without a battery
        bool charging = true;
        bool exists = false;
    };
    virtual Battery GetBattery() const = 0;

    virtual std::string Clipboard() const = 0;
    virtual void SetClipboard(const std::string& text) = 0;

    // Opens a page or a new mail outside the game. False, with a line in the log, for anything but http, https and
    // mailto addresses, or if nothing can show it.
    virtual bool OpenUrl(const std::string& url) = 0;

    // The part of the screen that no notch and no rounded corner covers.
    virtual Rect SafeArea(Vec2 screen) const = 0;

    enum class Orientation { LandscapeLeft, LandscapeRight, Portrait, PortraitUpsideDown };
    virtual Orientation GetOrientation() const = 0;

    // Whether the screen stays on while nobody touches it.
    virtual void KeepAwake(bool awake) = 0;
};

// The language of a locale such as "ko_KR.UTF-8" or "zh-Hant", by its English name.
std::string LanguageOfLocale(std::string_view locale);

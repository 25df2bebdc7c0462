/*
 * Opens devices on temporary folders and checks what they tell and what they hand to the system.
 * Where a result depends on the environment, a guard object sets a variable and puts the old value
 * back at the end of its scope. Opening pages is tested with a script that takes the place of the
 * system's opener and records its arguments.
 */
#include "engine/device/Device.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/device/Log.h"
#include "tests/support/TempFolder.h"

namespace fs = std::filesystem;

// Sets a variable of the environment for a while.
class Environment {
public:
    // The old value is copied before setenv, which may invalidate the pointer that getenv
    // returned. The name is kept as a pointer only, so it must outlive the object, as a literal
    // does.
    Environment(const char* name, const std::string& value) : mName(name) {
        if (const char* old = std::getenv(name)) mOld = old;
        setenv(name, value.c_str(), 1);
    }
    // A variable that did not exist before is removed again instead of being left empty.
    ~Environment() { mOld ? setenv(mName, mOld->c_str(), 1) : unsetenv(mName); }

private:
    const char* mName;
    std::optional<std::string> mOld;
};

TEST(DeviceTest, KeepsItsIdAndItsFolder) {
    TempFolder folder;
    Environment home("XDG_DATA_HOME", folder / "home");
    auto usual = Device::Open({.name = "game"});
    EXPECT_TRUE(fs::equivalent(usual->DataFolder(), folder / "home/game"));
    std::string id = usual->Id();
    EXPECT_EQ(id.size(), 32u);
    EXPECT_THROW(Device::Open({.name = "game"}), std::runtime_error) << "two games would overwrite each other's files";
    // The folder is taken as long as the first device lives, so it must go before the same name
    // can be opened again.
    usual.reset();
    EXPECT_EQ(Device::Open({.name = "game"})->Id(), id);

    // This variable wins over XDG_DATA_HOME, which is still set, and the data option below wins
    // over both.
    Environment data("GAME_DATA", folder / "named");
    auto named = Device::Open({.name = "game"});
    EXPECT_EQ(named->DataFolder(), folder / "named");
    EXPECT_NE(named->Id(), id);
    EXPECT_EQ(Device::Open({.name = "game", .data = folder / "given"})->DataFolder(), folder / "given");
}

TEST(DeviceTest, NamesTheLanguage) {
    const std::pair<const char*, const char*> cases[] = {
        {"ko_KR.UTF-8", "Korean"},
        {"en", "English"},
        {"C.UTF-8", "English"},
        {"zh_CN", "ChineseSimplified"},
        {"zh-Hans", "ChineseSimplified"},
        {"zh", "ChineseSimplified"},
        {"zh_TW.UTF-8", "ChineseTraditional"},
        {"zh-Hant-HK", "ChineseTraditional"},
        {"tlh", "Unknown"},
    };
    for (auto [locale, name] : cases) EXPECT_EQ(LanguageOfLocale(locale), name) << locale;

    TempFolder folder;
    Environment locale("LC_ALL", "ko_KR.UTF-8");
    EXPECT_EQ(Device::Open({.data = folder.Path()})->Language(), "Korean");
}

TEST(DeviceTest, OpensOnlyPagesAndMailsAndNothingElse) {
    // A stand-in for the system's opener writes down what it is given.
    TempFolder folder;
    auto opener = folder / "xdg-open";
    auto opened = folder / "opened";
    // The script writes to a second file and then renames it. The loop that waits for the file to
    // exist therefore can't read it half written.
    TempFolder::Write(opener, "#!/bin/sh\nprintf '%s\\n' \"$@\" > " + opened.string() + ".new; mv " + opened.string() +
                                  ".new " + opened.string() + "\n");
    fs::permissions(opener, fs::perms::owner_all);
    // The folder comes first in the search path, so the script is found before an installed
    // opener.
    Environment path("PATH", folder.Path().string() + ":" + std::getenv("PATH"));

    LogCapture log;
    auto device = Device::Open({.data = folder.Path()});
    for (auto url : {"--help", "file:///etc/passwd", "javascript:alert(1)", "/bin/sh", "", "-x https://a"}) {
        EXPECT_FALSE(device->OpenUrl(url)) << url;
    }
    // A headless device reports success but starts nothing, as the next check shows. It needs a
    // folder of its own because the first device is still open.
    EXPECT_TRUE(Device::Open({.data = folder / "other", .headless = true})->OpenUrl("https://example.com/"));
    EXPECT_FALSE(fs::exists(opened));

    // The script prints each argument on its own line, so an address that was split at a space or
    // newline would show as several. Characters such as $ and ` arrive escaped, while an existing
    // %20 stays as it is.
    const std::pair<const char*, const char*> cases[] = {
        {"https://example.com/a?token=1&b=%20#c", "https://example.com/a?token=1&b=%20#c\n"},
        {"HTTPS://example.com/$(reboot) `x` 'y'\n-z", "HTTPS://example.com/%24(reboot)%20%60x%60%20%27y%27%0A-z\n"},
        {"mailto:help@example.com?subject=문의", "mailto:help@example.com?subject=%EB%AC%B8%EC%9D%98\n"},
    };
    for (auto [url, given] : cases) {
        EXPECT_TRUE(device->OpenUrl(url));
        while (!fs::exists(opened)) usleep(5000);
        EXPECT_EQ(TempFolder::Read(opened), given);
        fs::remove(opened);
    }
    EXPECT_FALSE(log.Has(LogLevel::Info, "token"));

    // With this search path no opener can be found, and OpenUrl has to say so.
    Environment without("PATH", folder / "empty");
    EXPECT_FALSE(device->OpenUrl("https://example.com/"));
}

TEST(DeviceTest, AnswersSensiblyWithoutAScreen) {
    TempFolder folder;
    auto device = Device::Open({.data = folder.Path(), .headless = true});
    device->SetClipboard("code 1234");
    EXPECT_EQ(device->Clipboard(), "code 1234");
    EXPECT_EQ(device->SafeArea({1280, 720}), (Rect{0, 0, 1280, 720}));
    EXPECT_EQ(device->GetOrientation(), Device::Orientation::LandscapeLeft);
    EXPECT_FALSE(device->Model().empty());
    EXPECT_FALSE(device->System().empty());
    auto battery = device->GetBattery();
    EXPECT_TRUE(battery.level >= 0 && battery.level <= 1);
    device->KeepAwake(true);
}

/*
 * Stores settings through one object and reads them back through a fresh one over the same path,
 * which stands for the next run of the program. The tests then get in the way of that round trip:
 * they damage the file, kill a process in the middle of saving, make writes fail and delete the
 * file between two saves. In each of these the path shared by the objects is what carries the
 * state, so the order in which they are opened, saved and destroyed decides what a check sees.
 */
#include "engine/device/Settings.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <limits>

#include "engine/device/Log.h"
#include "tests/support/TempFolder.h"

namespace fs = std::filesystem;

class SettingsTest : public testing::Test {
protected:
    TempFolder folder;
    // No test creates the folder "deep", so the first save has to.
    fs::path file = folder / "deep/settings.json";
};

TEST_F(SettingsTest, EveryValueComesBackInTheNextRun) {
    // The length is given because the first byte is zero, which would otherwise end the string at
    // once. The byte 0xff isn't valid UTF-8: a value may hold it, a key may not.
    std::string bytes("\0\xff\"\\\n\x7f", 6);
    {
        // Nobody calls Save in this block, so everything has to be in the file by the time the
        // object is destroyed.
        Settings settings(file);
        settings.SetInt("last login", std::numeric_limits<std::int64_t>::min());
        // 0.1f has no exact decimal form of a few digits, so the exact comparison below holds only
        // if enough digits are written.
        settings.SetFloat("volume", 0.1f);
        settings.SetFloat("whole", 3);
        settings.SetFloat("huge", 1e300);
        settings.SetString("이름 \"x\"", "용사\t🗡️");
        settings.SetString("bytes", bytes);
        settings.SetInt("gone", 1);
        settings.Delete("gone");
    }
    Settings settings(file);
    EXPECT_EQ(settings.GetInt("last login"), std::numeric_limits<std::int64_t>::min());
    EXPECT_EQ(settings.GetFloat("volume"), 0.1f);
    EXPECT_EQ(settings.GetFloat("whole"), 3);
    EXPECT_EQ(settings.GetFloat("huge"), 1e300);
    EXPECT_EQ(settings.GetString("이름 \"x\""), "용사\t🗡️");
    EXPECT_EQ(settings.GetString("bytes"), bytes);
    EXPECT_FALSE(settings.Has("gone"));
    EXPECT_EQ(settings.GetInt("volume", 7), 7) << "a value of another type";

    settings.DeleteAll();
    EXPECT_TRUE(settings.Save());
    // The first object is still alive here, so this shows that the deletion reached the file and
    // not just its memory.
    EXPECT_FALSE(Settings(file).Has("volume"));
}

TEST_F(SettingsTest, RefusesWhatTheFileCouldNotHold) {
    Settings settings(file);
    EXPECT_THROW(settings.SetFloat("a", std::numeric_limits<double>::quiet_NaN()), std::invalid_argument);
    EXPECT_THROW(settings.SetInt("\xff", 1), std::invalid_argument);
}

TEST_F(SettingsTest, ADamagedFileIsKeptAndTheLastGoodOneUsed) {
    {
        Settings settings(file);
        settings.SetInt("level", 1);
        settings.Save();
        // Written when the block ends. The file then holds 2 and the copy of the save before it
        // holds 1, which is why the checks below expect 1.
        settings.SetInt("level", 2);
    }
    auto whole = TempFolder::Read(file);
    // An empty file, one cut in half, one of the right length but all zeros, and valid JSON that
    // isn't an object.
    const std::string damages[] = {"", whole.substr(0, whole.size() / 2), std::string(whole.size(), '\0'), "[1]"};
    int number = 0;
    for (const auto& damage : damages) {
        TempFolder::Write(file, damage);
        LogCapture log;
        Settings settings(file);
        EXPECT_EQ(settings.GetInt("level"), 1);
        EXPECT_TRUE(log.Has(LogLevel::Error, file.string()));
        // The number goes from 1 to 4, so a later damaged file never replaces one kept earlier.
        EXPECT_EQ(TempFolder::Read(file.string() + ".damaged-" + std::to_string(++number)), damage);
    }

    // What was saved only once comes back too.
    auto once = file.string() + "once";
    // The temporary object is gone at the end of the line, so this file has been saved exactly
    // once.
    Settings(once).SetString("id", "abc");
    TempFolder::Write(once, "{\"id");
    {
        LogCapture log;
        EXPECT_EQ(Settings(once).GetString("id"), "abc");
    }

    TempFolder::Write(file, "{");
    // With the copy broken as well there is nothing to fall back on: the settings start empty but
    // can still be saved.
    TempFolder::Write(file.string() + ".last", "{");
    LogCapture log;
    Settings settings(file);
    EXPECT_FALSE(settings.Has("level"));
    settings.SetInt("level", 3);
    EXPECT_TRUE(settings.Save());
    EXPECT_EQ(Settings(file).GetInt("level"), 3);
}

TEST_F(SettingsTest, SurvivesBeingKilledWhileItSaves) {
    // Two values that always change together: a half-written file would show.
    auto saveForever = [&] {
        Settings settings(file);
        // The loop has no end, so the child never returns into the test framework; only the kill
        // stops it.
        for (int i = 1;; i++) {
            settings.SetString("first", std::string(100'000, static_cast<char>('a' + i % 26)));
            settings.SetString("last", std::string(100'000, static_cast<char>('a' + i % 26)));
            settings.Save();
        }
    };
    for (int round = 0; round < 8; round++) {
        std::error_code none;
        // In the first round there is no file yet. With an error code the call doesn't throw but
        // returns a fixed lowest time, so the loop below waits for the file to appear.
        auto before = fs::last_write_time(file, none);
        pid_t child = fork();
        if (child == 0) saveForever();
        while (fs::last_write_time(file, none) == before) usleep(500);
        // The kill comes 0 to 9.1 milliseconds after the child's first save, at another point of
        // its work in each round.
        usleep(round * 1'300);
        kill(child, SIGKILL);
        // Waits until the child is really gone, so that nobody writes while the file is read.
        waitpid(child, nullptr, 0);

        LogCapture log;
        Settings settings(file);
        EXPECT_EQ(settings.GetString("first"), settings.GetString("last"));
        EXPECT_TRUE(log.Lines().empty()) << log.Lines()[0].text;
    }
    // Two missing values would be equal too; this shows that the rounds compared real ones.
    EXPECT_TRUE(Settings(file).Has("first"));
}

TEST_F(SettingsTest, AFullDiskLosesNothing) {
    Settings settings(file);
    settings.SetInt("level", 1);
    ASSERT_TRUE(settings.Save());

    // A limit on the size of files fails writes as a full disk does.
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    // Writing past the limit raises SIGXFSZ, which ends the process by default. Ignored, it leaves
    // just a failed write.
    auto handler = signal(SIGXFSZ, SIG_IGN);
    // Only the soft limit drops to 1000 bytes. The hard one stays, as a process without privileges
    // couldn't raise it again.
    rlimit tiny{1000, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &tiny);
    LogCapture log;
    settings.SetString("long", std::string(5000, 'x'));
    bool saved = settings.Save();
    settings.Save();
    // Limit and handler are put back before the checks, since a failed ASSERT leaves the function
    // at once.
    setrlimit(RLIMIT_FSIZE, &before);
    signal(SIGXFSZ, handler);

    EXPECT_FALSE(saved);
    ASSERT_EQ(log.Lines().size(), 1u) << "one line, not one a try";
    EXPECT_NE(log.Lines()[0].text.find(file.string()), std::string::npos);
    EXPECT_EQ(Settings(file).GetInt("level"), 1);
    // Nothing was set since the failed saves, so they must have left the change marked as unsaved.
    EXPECT_TRUE(settings.Save());
    EXPECT_TRUE(Settings(file).Has("long"));
}

TEST_F(SettingsTest, WritesOnlyWhenSomethingChanged) {
    Settings settings(file);
    settings.SetInt("a", 1);
    settings.Flush();
    ASSERT_TRUE(fs::exists(file));
    // With the file removed, its existence tells whether a later call wrote anything.
    fs::remove(file);
    settings.SetInt("a", 1);
    // Setting an equal value is no change: Save succeeds without writing. The last check covers
    // this too, as a file written here would still exist there.
    EXPECT_TRUE(settings.Save());
    settings.SetInt("a", 2);
    settings.Flush();
    EXPECT_FALSE(fs::exists(file)) << "too soon after the last write";
}

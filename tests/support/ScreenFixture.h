// A fixture for screens without the start sequence: the built content, the interface, the server's clock and a
// signed-in player whom the test sets up. There is no server.
#pragma once

#include <gmock/gmock.h>

#include "engine/Engine.h"
#include "engine/device/Log.h"
#include "engine/ui/Text.h"
#include "game/util/Enums.h"
#include "tests/support/TempFolder.h"

class BigInteger;
class Bundle;

class ScreenFixture : public testing::Test {
public:
    // The texts below an object that don't fit their boxes or leave the display, with their paths.
    static std::vector<std::string> Misfits(const Object& screen);

protected:
    // The server's time at the start: 2024-05-01 12:00:00.
    static constexpr int64_t now = 1714564800;

    ~ScreenFixture() override { End(); }
    // Starts anew on a display of this size.
    void Start(int width = 1280, int height = 720, eLocale locale = eLocale::Korean);
    void End();

    // Puts a template on the middle layer: this text, or the file at this path of the project.
    Object& Show(const std::string& xml);
    Object& ShowFile(const std::string& path) { return Show(TempFolder::Read(path)); }
    // Sets what the player owns of a currency.
    static void Own(eSubTypeResource currency, const BigInteger& amount);

    void Steps(int frames);
    void Wait(double seconds) { Steps(int(seconds * 60)); }
    // Plays frames until a Hand action has finished. Returns false if it couldn't be done.
    bool Play(Task<bool> step);
    bool Tap(const std::string& name);

    // Where an element stands, in pixels from the lower left corner.
    static Rect OnScreen(const Object& element);
    // The warnings and errors in the log.
    std::vector<std::string> Complaints() const;
    // Writes what the display shows to build/pictures/NAME.png, for people to look at, and returns it.
    Pixels Photograph(const std::string& name);

    TempFolder mRoot;
    LogCapture mLog;
    std::unique_ptr<Engine> mEngine;

private:
    Scope mPlayer;
    std::vector<std::shared_ptr<Bundle>> mNeeded;
};

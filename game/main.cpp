// The program that players start. It starts the engine and loads the first scene.
#include <fmt/format.h>

#include <memory>
#include <optional>

#include "engine/Engine.h"
#include "engine/Flicker.h"
#include "engine/Steps.h"
#include "engine/asset/Assets.h"
#include "engine/device/CommandOptions.h"
#include "engine/device/Log.h"
#include "engine/math/Random.h"
#include "engine/net/Http.h"
#include "engine/reflect/Text.h"
#include "game/core/app/AppVersion.h"
#include "game/net/NetworkMgr.h"
#include "game/net/ReplyLine.h"
#include "game/util/DateTime.h"

namespace {

constexpr const char* help = R"(Usage: run [options]

  --headless         no window: play as fast as it goes
  --seconds N        how much game time to play without a window (30)
  --draw N           without a window: draw every Nth frame, to measure what drawing takes
  --shot FILE        write the last picture into a PNG file
  --play FILE        play a player's steps from a file; see engine/Steps.h
  --flicker          with --play: pause after each step, and report what shows for a few frames only
  --slow MS-MS       without a window: let each reply of the server come so much later, in game time
  --seed N           roll the same dice in every run
  --date DATE        without a window: the date at the start (2025-03-04T09:00), also for the local server
  --size WxH         the size of the window or the picture (1280x720)
  --data FOLDER      where the game keeps its files
  --content FOLDER   where the built content lies
  --server ADDRESS   play on this server (http://host:port); the command run starts a local one
  --qa               without --server: sign in with any account, and see the testers' controls
  --scene NAME       the first scene
  --debug            with the command run: a build without optimisation, for a debugger
)";

// What Read fills and Play obeys. The values here hold for options that are left out; an empty
// `shot`, `play` or optional means that the option wasn't given.
struct CommandLine {
    Engine::Options engine{.title = "Heroes and Butler", .content = "build/content"};
    double seconds = 30;
    int drawInterval = 0;
    bool findsFlicker = false;
    std::optional<uint32_t> seed;
    std::optional<DateTime> date;
    std::string shot, play, scene = "Splash";
};

// Reads a size like 1280x720.
bool ReadSize(const std::string& size, int& width, int& height) {
    // Sides from 1 to 16384 pixels are accepted, so 0x720 is refused.
    auto isSide = [](int pixels) { return pixels > 0 && pixels <= 16384; };
    size_t x = size.find('x');
    return x != size.npos && ReadText(size.substr(0, x), width) && ReadText(size.substr(x + 1), height) &&
           isSide(width) && isSide(height);
}

// Reads a range of milliseconds like 80-400.
bool ReadDelay(const std::string& range, ReplyLine::Delay& delay) {
    size_t dash = range.find('-');
    // 80-400 gives least 80 and most 400. Equal ends are accepted as a fixed delay, but 400-80 is
    // refused.
    return dash != range.npos && ReadText(range.substr(0, dash), delay.least) &&
           ReadText(range.substr(dash + 1), delay.most) && delay.least >= 0 && delay.least <= delay.most;
}

bool ReadServer(std::string address) {
    // The paths of calls are added with a slash of their own.
    while (address.ends_with('/')) address.pop_back();
    // Goes straight to AppVersion instead of into the CommandLine, so it is in place before Play
    // creates the engine.
    AppVersion::server = address;
    return IsHttpAddress(address);
}

// Returns nothing if only the help was requested. Throws on an unknown option.
std::optional<CommandLine> Read(int count, char** arguments) {
    CommandLine line;
    bool isHelpAsked = false, isHeadless = false;
    // Starts after the program's name. The entries write straight into their targets, and those
    // that parse a value return whether the text was fit. For --seed and --date, emplace fills the
    // optional just when the option is given, which is how Play tells.
    ReadOptions({arguments + 1, arguments + count},
                {
                    CommandOption::Switch("--help", isHelpAsked),
                    CommandOption::Switch("--headless", isHeadless),
                    {"--seconds", [&](auto& seconds) { return ReadText(seconds, line.seconds); }},
                    {"--draw", [&](auto& interval) { return ReadText(interval, line.drawInterval); }},
                    CommandOption::Switch("--flicker", line.findsFlicker),
                    CommandOption::Into("--shot", line.shot),
                    CommandOption::Into("--play", line.play),
                    {"--slow", [&](auto& range) { return ReadDelay(range, ReplyLine::delay); }},
                    {"--seed", [&](auto& seed) { return ReadText(seed, line.seed.emplace()); }},
                    {"--date", [&](auto& date) { return FromText(date, line.date.emplace()); }},
                    {"--size", [&](auto& size) { return ReadSize(size, line.engine.width, line.engine.height); }},
                    CommandOption::Into("--data", line.engine.data),
                    CommandOption::Into("--content", line.engine.content),
                    {"--server", ReadServer},
                    CommandOption::Into("--scene", line.scene),
                });
    // Comes before the check of --date, so that --help still shows the help beside a --date
    // without --headless.
    if (isHelpAsked) return std::nullopt;
    if (line.date && !isHeadless) throw std::runtime_error("--date needs --headless: a window runs in real time");
    line.engine.window = !isHeadless;
    return line;
}

// Returns the exit code: 1 when the player's steps ended with an error, otherwise 0. A scene that
// doesn't exist is thrown to main instead.
int Play(const CommandLine& line) {
    // Seeded before the engine is built, so that numbers drawn during its start can be repeated
    // too.
    if (line.seed) Random::Seed(*line.seed);
    Engine engine(line.engine);
    if (line.date) {
        // Set before the scene is loaded, so that the scene begins at this date.
        engine.world.clock.SetDate(line.date->Moment());
        NetworkMgr::isScripted = true;
    }
    if (line.drawInterval > 0 && !line.engine.window) {
        // Draws the frames whose number the interval divides: with --draw 3, frames 3, 6, 9 and so
        // on. The callback refers to `engine` and `line`, which both live until Play returns.
        engine.world.OnPhase(Phase::Draw, [&] {
            if (engine.world.clock.Frame() % line.drawInterval == 0) engine.Picture();
        });
    }
    // Checked before loading, so that a mistyped name ends the run with a message.
    if (!engine.assets->ReadScene(line.scene)) throw std::runtime_error("there is no scene " + line.scene);
    engine.world.LoadScene(line.scene, LoadMode::Single);
    std::unique_ptr<Steps> steps;
    // Declared after `steps` and so destroyed before it: what it runs from Play must not outlive
    // the Steps object.
    Scope player;
    if (!line.play.empty()) {
        steps = std::make_unique<Steps>(line.play);
        // One step in which no time passes, so that the first of the player's steps doesn't meet a
        // world that hasn't run yet.
        engine.Step(0);
        player.Run(steps->Play());
    }
    Flicker flicker;
    // Look is told the current step, so --flicker does nothing without --play.
    if (steps && line.findsFlicker) {
        steps->pause = 0.4;
        engine.world.OnPhase(Phase::Draw, [&] { flicker.Look(steps->Current()); });
    }
    if (line.engine.window) {
        // With a window, neither --seconds nor the time limit of the steps applies.
        engine.Run();
    } else {
        // The steps end the run themselves. The time limit ends one that waits for something that never happens.
        engine.RunStepped(steps ? steps->TimeLimit() : line.seconds);
    }
    // Saved before the error of the steps is looked at, so that a failed run leaves its picture as
    // well.
    if (!line.shot.empty()) SavePicture(line.shot);
    if (!steps || steps->Error().empty()) return 0;
    Log::Error("{}", steps->Error());
    return 1;
}

}  // namespace

// Turns a std::exception from Read or Play into a logged message and exit code 1, so a wrong
// option ends the program the same way as a missing scene.
int main(int count, char** arguments) {
    try {
        auto line = Read(count, arguments);
        // Empty after --help, which isn't a failure: the help is printed and the code is 0.
        if (line) return Play(*line);
        fmt::print("{}", help);
        return 0;
    } catch (const std::exception& error) {
        Log::Error("{}", error.what());
        return 1;
    }
}

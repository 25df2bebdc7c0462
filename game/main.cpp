// The program that players start: it opens the engine and loads the first scene.
#include <fmt/format.h>

#include <memory>
#include <optional>

#include "engine/Engine.h"
#include "engine/Steps.h"
#include "engine/device/Log.h"
#include "engine/reflect/Text.h"
#include "game/core/app/AppVersion.h"

namespace {

constexpr const char* help = R"(Usage: run [options]

  --headless         no window: play as fast as it goes
  --seconds N        how much game time to play without a window (30)
  --shot FILE        write the last picture into a PNG file
  --play FILE        play a player's steps from a file; see engine/Steps.h
  --size WxH         the size of the window or the picture (1280x720)
  --data FOLDER      where the game keeps its files
  --content FOLDER   where the built content lies
  --server ADDRESS   play on this server (http://host:port); the command run starts a local one
  --scene NAME       the first scene
)";

struct CommandLine {
    Engine::Options engine{.title = "Heroes and Butler", .content = "build/content"};
    double seconds = 30;
    std::string shot, play, scene = "Splash";
};

// Nothing when only the help was asked for. Throws on an option that doesn't exist.
std::optional<CommandLine> Read(int count, char** arguments) {
    CommandLine line;
    for (int i = 1; i < count; ++i) {
        std::string option = arguments[i];
        if (option == "--help") return std::nullopt;
        if (option == "--headless") {
            line.engine.window = false;
            continue;
        }
        if (++i == count) throw std::runtime_error(option + " needs a value");
        std::string value = arguments[i];
        if (option == "--seconds" && ReadText(value, line.seconds)) continue;
        if (option == "--shot") {
            line.shot = value;
        } else if (option == "--play") {
            line.play = value;
        } else if (option == "--data") {
            line.engine.data = value;
        } else if (option == "--content") {
            line.engine.content = value;
        } else if (option == "--server") {
            AppVersion::server = value;
        } else if (option == "--scene") {
            line.scene = value;
        } else if (option != "--size" ||
                   std::sscanf(value.c_str(), "%dx%d", &line.engine.width, &line.engine.height) != 2) {
            throw std::runtime_error(fmt::format("{} {} can't be understood; see --help", option, value));
        }
    }
    return line;
}

int Play(const CommandLine& line) {
    Engine engine(line.engine);
    engine.world.LoadScene(line.scene, LoadMode::Single);
    std::unique_ptr<Steps> steps;
    Scope player;
    if (!line.play.empty()) {
        steps = std::make_unique<Steps>(line.play);
        engine.Step(0);
        player.Run(steps->Play());
    }
    if (line.engine.window) {
        engine.Run();
    } else {
        // Steps end the run themselves; the limit is for those that wait for each other.
        engine.RunStepped(steps ? 3600 : line.seconds);
    }
    if (!line.shot.empty()) SavePicture(line.shot);
    if (!steps || steps->Error().empty()) return 0;
    Log::Error("{}", steps->Error());
    return 1;
}

}  // namespace

int main(int count, char** arguments) {
    try {
        auto line = Read(count, arguments);
        if (line) return Play(*line);
        fmt::print("{}", help);
        return 0;
    } catch (const std::exception& error) {
        Log::Error("{}", error.what());
        return 1;
    }
}

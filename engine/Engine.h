// The running engine: the world and the platform services around it (drawing, input, sound, network, settings). The
// program creates one and runs it; tests create one without a window and step it frame by frame.
#pragma once

#include <filesystem>
#include <memory>
#include <string>

#include "engine/draw/Pixels.h"
#include "engine/object/World.h"

class Assets;
class AudioDevice;
class Device;
class HttpClient;
class Input;
class Renderer;
class Settings;
struct Services;

class Engine {
public:
    struct Options {
        std::string title;
        std::filesystem::path content;  // where the built-in content lies
        std::filesystem::path data;     // where the game keeps its files; empty for the user's default data folder
        bool window = true;
        int width = 1280, height = 720;
    };

    explicit Engine(Options options);
    ~Engine();
    static Engine& I();

    // Runs frames in real time until the game quits.
    void Run();
    // Runs frames of one sixtieth of a second, as fast as they go, until this much game time has passed or the game
    // quits. Game time stands still while an answer from the network is under way, so a slow answer changes nothing.
    void RunStepped(double seconds);
    // Runs one frame.
    void Step(double seconds);
    // What the screen shows now. Without a window, frames are drawn only when this is called.
    Pixels Picture();

    // Ends Run after this frame.
    void Quit() { mQuit = true; }
    bool HasQuit() const { return mQuit; }
    // Frames a second while a window is open.
    int targetFrameRate = 60;
    // Only every n-th frame is drawn.
    int drawInterval = 1;

    const Options options;
    const std::unique_ptr<Device> device;
    const std::unique_ptr<Services> services;
    const std::unique_ptr<Settings> settings;
    const std::unique_ptr<Renderer> renderer;
    const std::unique_ptr<AudioDevice> audio;
    const std::unique_ptr<Assets> assets;
    const std::unique_ptr<HttpClient> http;
    const std::unique_ptr<Input> input;
    // Declared last, so it is destroyed first: its objects use all the other members.
    World world;

private:
    void Draw();
    void TakeEvents();
    bool mQuit = false;
    bool mIsStepped = false;  // inside RunStepped
};

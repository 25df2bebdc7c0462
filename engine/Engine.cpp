/*
 * Builds the program's single running engine and drives its frames. The constructor opens the
 * services one after another, then hooks the engine's own work into phases of the world's frame:
 * events, replies, physics, animation, layout, drawing and upkeep. Run and RunStepped both end in
 * Step, which hands the frame to the world, and the world calls those hooks. Quit only sets a flag
 * that the two loops test between frames.
 */
#include "engine/Engine.h"

#include <SDL.h>

#include <stdexcept>
#include <thread>

#include "engine/animate/Animator.h"
#include "engine/asset/Assets.h"
#include "engine/audio/AudioDevice.h"
#include "engine/device/Device.h"
#include "engine/device/Heap.h"
#include "engine/device/Services.h"
#include "engine/device/Settings.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "engine/net/Http.h"
#include "engine/physics/Physics.h"
#include "engine/time/FramePace.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Input.h"

namespace {
// Set at the end of construction and cleared by the destructor, so there is room for one engine at
// a time.
Engine* running = nullptr;
}

// The members are built in the order of their declaration in the class: the settings need the
// device's folder and the assets need the renderer. The initialisers read options, not given,
// which is empty-handed after the move.
Engine::Engine(Options given)
    : options(std::move(given)),
      device(Device::Open({.name = options.title, .data = options.data, .headless = !options.window})),
      services(Services::Desktop()),
      settings(std::make_unique<Settings>(device->DataFolder() / "settings.json")),
      renderer(options.window ? Renderer::OpenWindow(options.title, options.width, options.height)
                              : Renderer::OpenHidden(options.width, options.height)),
      audio(std::make_unique<AudioDevice>(options.window ? AudioDevice::Output::Speakers : AudioDevice::Output::None)),
      assets(std::make_unique<Assets>(renderer.get())),
      http(std::make_unique<HttpClient>()),
      input(std::make_unique<Input>()) {
    running = this;
    Heap::Tune();
    input->device = device.get();
    if (!options.content.empty()) assets->OpenBuiltin(options.content / "builtin.bundle");
    world.sceneSource = [this](const std::string& name) { return assets->ReadScene(name); };
    world.OnPhase(Phase::Input, [this] { TakeEvents(); });
    world.OnPhase(Phase::Network, [this] {
        if (!mIsStepped) http->Poll();
    });
    world.OnPhase(Phase::Physics, Physics::Step);
    world.OnPhase(Phase::Animation, Animator::StepAll);
    world.OnPhase(Phase::Layout, [this] {
        Canvas::ArrangeAll(renderer->Size());
        input->LeaveCoveredField();
        input->WatchTaps();
    });
    // Without a window nothing is drawn here; Picture calls Draw itself. With drawInterval 3,
    // frames 0, 3 and 6 are drawn. The interval divides the frame number, so it must not be zero.
    world.OnPhase(Phase::Draw, [this] {
        if (!options.window || world.clock.Frame() % drawInterval != 0) return;
        renderer->IsOutOfSight() ? SpriteAtlas::ForgetIdlePages() : Draw();
    });
    world.OnPhase(Phase::Destruction, [this] {
        audio->Advance(world.clock.Delta());
        settings->Flush();
    });
}

Engine::~Engine() {
    // The last hooks of the objects still use the engine.
    world.Clear();
    running = nullptr;
}

Engine& Engine::I() {
    if (!running) throw std::logic_error("no engine runs");
    return *running;
}

void Engine::TakeEvents() {
    if (!options.window) return;
    for (SDL_Event event; SDL_PollEvent(&event);) {
        if (event.type == SDL_QUIT) Quit();
        input->Take(event, renderer->Size());
    }
}

void Engine::Draw() {
    renderer->Begin({0, 0, 0, 1});
    if (Camera* camera = Camera::Main()) camera->Draw(*renderer);
    Canvas::PaintAll(*renderer);
    renderer->End();
    // Room for as many idle pixels as four screens have, for 20 seconds.
    SpriteAtlas::ForgetIdlePages(1200, 4 * size_t(renderer->Size().x * renderer->Size().y) * sizeof(uint32_t));
}

// Arranges first, because objects may have changed since the last layout phase.
Pixels Engine::Picture() {
    Canvas::ArrangeAll(renderer->Size());
    Draw();
    return renderer->Capture();
}

void Engine::Step(double seconds) {
    world.Frame(seconds);
}

void Engine::Run() {
    using namespace std::chrono;
    FramePace pace;
    auto last = steady_clock::now();
    while (!mQuit) {
        // The time is taken before the frame and its sleep, so both count towards the next step. A
        // pause of 2 seconds still gives a step of only 0.25.
        auto now = steady_clock::now();
        // After a pause (a dragged window, a sleeping device) the game goes on where it was, but on the day that it is.
        duration<double> passed = std::min(duration<double>(now - last), duration<double>(0.25));
        world.clock.SetDate(system_clock::now() - duration_cast<system_clock::duration>(passed));
        Step(passed.count());
        last = now;
        std::this_thread::sleep_until(pace.Next(now, targetFrameRate, renderer->VsyncRate()));
    }
}

// A run must not depend on how long a reply takes. So replies are taken only between frames, in the order of their
// requests, and no frame passes while one is awaited.
void Engine::RunStepped(double seconds) {
    // While a request is pending the loop only polls, and no step moves the clock towards the end.
    double end = world.clock.RealNow() + seconds;
    mIsStepped = true;
    http->SetPostsInOrder(true);
    while (!mQuit && world.clock.RealNow() < end) {
        http->Poll(std::chrono::milliseconds(http->Pending() > 0 ? 5 : 0));
        if (http->Pending() == 0) Step(1.0 / 60);
    }
    mIsStepped = false;
}

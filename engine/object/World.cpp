/*
 * Steps the game frame by frame and holds the loaded scenes. Each phase runs its waiting tasks,
 * then the component hooks that belong to it, then the work added through OnPhase. Starts,
 * destructions and scene changes asked for by name are queued and carried out at fixed points of
 * the frame. Each queue is moved into a local list first, so hooks can queue more meanwhile. The
 * scene at index 0 is emptied by Clear but not removed.
 */
#include "engine/object/World.h"

#include <stdexcept>

#include "engine/device/Log.h"
#include "engine/time/Failure.h"

namespace {
World* running = nullptr;
// A frame that took longer lets the world's bodies fall behind rather than the game freeze over them.
constexpr double longestPhysics = 0.25;
}  // namespace

World::World() {
    running = this;
    mScenes.push_back(std::make_unique<Scene>("Kept"));
    mActiveScene = mScenes.front().get();
}

World::~World() {
    // This comes first because the final hooks may still ask for the world through I().
    Clear();
    running = nullptr;
}

World& World::I() {
    if (!running) throw std::logic_error("no world runs");
    return *running;
}

void World::OnPhase(Phase phase, std::function<void()> work) {
    mWork[int(phase)].push_back(std::move(work));
}

void World::Frame(double seconds) {
    clock.Advance(seconds);
    StartNew();
    RunPhase(Phase::Input);
    RunPhase(Phase::Network);
    // Game time is saved up and spent in fixed steps. With a delta of 0.016 the first frame takes
    // no step; the second reaches 0.032, takes one and keeps 0.012. A delta of 1 is cut to 0.25,
    // which gives 12 steps and leaves 0.01.
    mPhysicsTime = std::min(mPhysicsTime + clock.Delta(), longestPhysics);
    // The tolerance keeps a step from slipping into the next frame by rounding.
    while (mPhysicsTime >= physicsStep - 1e-6) {
        mPhysicsTime -= physicsStep;
        RunPhase(Phase::Physics);
    }
    // Components shown during input, network or physics get their OnStart here, ahead of this
    // frame's OnUpdate.
    StartNew();
    for (Phase phase : {Phase::Update, Phase::Animation, Phase::LateUpdate, Phase::AfterLateUpdate, Phase::Layout,
                        Phase::Draw, Phase::Destruction}) {
        RunPhase(phase);
    }
    DestroyDoomed();
    FinishLoads();
}

void World::RunPhase(Phase phase) {
    clock.waiting.Run(phase);
    if (phase == Phase::Physics) RunHooks(mFixedUpdating, &Component::OnFixedUpdate, "OnFixedUpdate");
    if (phase == Phase::Update) RunHooks(mUpdating, &Component::OnUpdate, "OnUpdate");
    if (phase == Phase::LateUpdate) RunHooks(mLateUpdating, &Component::OnLateUpdate, "OnLateUpdate");
    for (auto& work : mWork[int(phase)]) {
        try {
            work();
        } catch (...) {
            LogFailure("a step of the frame");
        }
    }
}

void World::RunHooks(std::vector<Ref<Component>>& components, void (Component::*hook)(), const char* name) {
    std::erase_if(components, [](auto& component) { return !component; });
    // Those that are shown meanwhile join the list and have their first turn in the next frame.
    size_t count = components.size();
    // Goes by index, because a hook may lengthen the list and move its storage.
    for (size_t i = 0; i < count; ++i) {
        Component* component = components[i].Get();
        if (component) component->Guard(name, [&] { (component->*hook)(); });
    }
}

void World::StartNew() {
    while (!mNotStarted.empty()) {
        auto components = std::exchange(mNotStarted, {});
        for (auto& component : components) {
            // A component destroyed or hidden before its turn is passed over, and one listed twice
            // starts once.
            if (!component || component->mStarted || !component->mShown) continue;
            component->mStarted = true;
            component->Guard("OnStart", [&] { component->OnStart(); });
        }
    }
}

void World::DestroyDoomed() {
    // A hook may doom more.
    while (!mDoomed.empty()) {
        auto doomed = std::exchange(mDoomed, {});
        for (auto& object : doomed) {
            // The Ref is null when the object was already deleted, for example along with a doomed
            // ancestor.
            if (!object) continue;
            // The final hooks run while the object still stands in its tree. Detach then hands
            // over ownership, and dropping its result deletes the object.
            object->Bury();
            object->Detach();
        }
    }
}

// ---- Scenes ----

void World::LoadScene(std::string name, LoadMode mode) {
    mLoads.push_back({std::move(name), mode});
}
void World::UnloadScene(const std::string& name) {
    mUnloads.push_back(name);
}

bool World::SetActiveScene(const std::string& name) {
    for (auto& scene : mScenes) {
        if (scene->name != name) continue;
        mActiveScene = scene.get();
        return true;
    }
    return false;
}

std::vector<Scene*> World::Scenes() const {
    std::vector<Scene*> scenes;
    for (auto& scene : mScenes) scenes.push_back(scene.get());
    return scenes;
}

void World::FinishLoads() {
    for (auto& name : std::exchange(mUnloads, {})) {
        // Searches from the back, so of several scenes with one name the latest goes, one for each
        // request. Index 0 is left out.
        for (size_t i = mScenes.size() - 1; i > 0; --i) {
            if (mScenes[i]->name != name) continue;
            Unload(*mScenes[i]);
            break;
        }
    }
    // Handlers of sceneLoaded may lead on to another scene.
    while (!mLoads.empty()) {
        for (auto& load : std::exchange(mLoads, {})) Load(load);
    }
}

void World::Load(const PendingLoad& load) {
    std::unique_ptr<Object> source;
    try {
        if (sceneSource) source = sceneSource(load.name);
        if (!source) Log::Error("there is no scene '{}'", load.name);
    } catch (...) {
        LogFailure("the scene " + load.name);
    }
    // Nothing has been unloaded yet, so a failed load leaves the present scenes as they were.
    if (!source) return;
    if (load.mode == LoadMode::Single) {
        while (mScenes.size() > 1) Unload(*mScenes.back());
    }
    mScenes.push_back(std::make_unique<Scene>(load.name));
    Scene& scene = *mScenes.back();
    if (load.mode == LoadMode::Single) mActiveScene = &scene;

    // All objects stand before the first hook runs, so that they find each other.
    std::vector<Ref<Object>> roots;
    for (auto& root : std::exchange(source->mChildren, {})) {
        roots.push_back(root.get());
        // The old parent is the template, which is deleted when this function returns.
        root->mParent = nullptr;
        root->SetScene(&scene);
        scene.mRoots.push_back(std::move(root));
    }
    std::vector<Ref<Component>> components;
    for (auto& root : roots) {
        if (root->mActiveSelf) root->Rouse(true, components);
    }
    // All are created before the first is shown. A hook may destroy components further on, hence
    // the checks.
    for (auto& component : components) {
        if (component) component->Create();
    }
    for (auto& component : components) {
        if (component) component->Show();
    }
    sceneLoaded(scene, load.mode);
}

void World::Clear() {
    while (mScenes.size() > 1) Unload(*mScenes.back());
    Object::BuryAll(mScenes.front()->mRoots);
    auto gone = std::exchange(mScenes.front()->mRoots, {});
}

void World::Unload(Scene& scene) {
    Object::BuryAll(scene.mRoots);
    auto self = std::find_if(mScenes.begin(), mScenes.end(), [&](auto& other) { return other.get() == &scene; });
    if (mActiveScene == &scene) mActiveScene = mScenes.front().get();
    // The scene is moved out before its entry is erased, so its objects are deleted on return,
    // when the list is in order again.
    auto gone = std::move(*self);
    mScenes.erase(self);
}

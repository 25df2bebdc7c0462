// The loaded scenes with their objects, and the frame loop that updates them. The parts of the engine that need a step
// of the frame (physics, animation, layout, drawing) add themselves to it; tests step the same frame with a time of
// their own.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/object/Object.h"
#include "engine/observe/Event.h"
#include "engine/time/Clock.h"

class Scene {
public:
    explicit Scene(std::string name) : name(std::move(name)) {}
    const std::string name;
    const std::vector<std::unique_ptr<Object>>& Roots() const { return mRoots; }

private:
    friend class Object;
    friend class World;
    std::vector<std::unique_ptr<Object>> mRoots;
};

// Single replaces every loaded scene, Additive loads beside them.
enum class LoadMode { Single, Additive };

class World {
public:
    World();
    ~World();
    static World& I();

    Clock clock;

    // Runs one frame that takes this many seconds.
    void Frame(double seconds);
    // Adds work to a step of every frame, after its tasks and hooks.
    void OnPhase(Phase phase, std::function<void()> work);

    // Seconds of game time between two physics steps.
    static constexpr double physicsStep = 0.02;

    // ---- Scenes ----

    // Loads at the end of this frame. A scene is never seen when another one is asked for while it loads. One that can't be
    // found is an error in the log and changes nothing.
    void LoadScene(std::string name, LoadMode mode);
    // Unloads a scene at the end of this frame.
    void UnloadScene(const std::string& name);
    // Raised after the hooks OnCreate and OnShow of the new scene's objects, before their OnStart.
    Event<void(Scene&, LoadMode)> sceneLoaded;
    // The scene into which new objects go.
    Scene& ActiveScene() const { return *mActiveScene; }
    // False when no scene of this name is loaded.
    bool SetActiveScene(const std::string& name);
    std::vector<Scene*> Scenes() const;
    // Unloads all scenes, including the objects that survive scene loads.
    void Clear();
    // Gives the template whose children are the roots of a scene, or null when there is none of this name.
    std::function<std::unique_ptr<Object>(const std::string& name)> sceneSource;

    // The first component of this type in the loaded scenes, or null.
    template <class T>
    T* Find(bool alsoInactive = false) const {
        for (auto& scene : mScenes) {
            for (auto& root : scene->mRoots) {
                if (!alsoInactive && !root->IsActive()) continue;
                if (auto* found = root->GetBelow<T>(alsoInactive)) return found;
            }
        }
        return nullptr;
    }

private:
    friend class Component;
    friend class Object;

    struct PendingLoad {
        std::string name;
        LoadMode mode;
    };

    void RunPhase(Phase phase);
    void RunHooks(std::vector<Ref<Component>>& components, void (Component::*hook)(), const char* name);
    void StartNew();
    void DestroyDoomed();
    void FinishLoads();
    void Load(const PendingLoad& load);
    void Unload(Scene& scene);

    // The first scene holds the objects that survive scene loads.
    std::vector<std::unique_ptr<Scene>> mScenes;
    Scene* mActiveScene = nullptr;
    std::vector<PendingLoad> mLoads;
    std::vector<std::string> mUnloads;

    std::vector<std::function<void()>> mWork[int(Phase::Count)];
    double mPhysicsTime = 0;

    // The active components, listed by the per-frame hooks that they override.
    std::vector<Ref<Component>> mUpdating, mLateUpdating, mFixedUpdating;
    std::vector<Ref<Component>> mNotStarted;
    std::vector<Ref<Object>> mDoomed;
};

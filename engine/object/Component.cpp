/*
 * Registers component classes by name and takes each component through creating, showing, hiding
 * and burying. Each of these steps tests the component's flags first and does nothing when it
 * isn't due. Showing enters the component in the world's per-frame lists and hiding takes it out
 * again. Hooks and actions run inside Guard, so one that throws doesn't stop the step that called
 * it.
 */
#include "engine/object/Component.h"

#include <map>

#include "engine/device/Log.h"
#include "engine/object/Object.h"
#include "engine/object/World.h"

namespace {

using Classes = std::map<std::string_view, const ComponentClass& (*)()>;

// Filled before main starts, by the classes themselves.
Classes& AllClasses() {
    // A local static exists from its first use, so classes in other files can register during
    // static initialisation, whatever its order.
    static Classes classes;
    return classes;
}

}  // namespace

bool RegisterComponent(std::string_view name, const ComponentClass& (*describe)()) {
    AllClasses()[name] = describe;
    return true;
}

void RefuseArgument(const Component& component, std::string_view argument) {
    Log::Error("{}: an action can't take '{}'", component.Path(), argument);
}

const ComponentClass& Component::Describe() {
    static const ComponentClass info{MakeClass("Component", nullptr, 0, {}, {})};
    return info;
}

const ComponentClass* Component::FindClass(std::string_view name) {
    auto found = AllClasses().find(name);
    return found == AllClasses().end() ? nullptr : &found->second();
}

void Component::SetActive(bool active) {
    mHost->SetActive(active);
}
bool Component::IsActive() const {
    return mHost->IsActive();
}

void Component::SetEnabled(bool enabled) {
    if (mEnabled == enabled) return;
    mEnabled = enabled;
    if (!mHost->IsActive()) return;
    enabled ? Show() : Hide();
}

bool Component::Call(std::string_view action, std::string_view argument) {
    const Action* found = Class().FindAction(action);
    if (!found) return false;
    // An action that throws still counts as called: Guard logs the exception and the result is
    // true.
    Guard(found->name.data(), [&] { found->call(this, argument); });
    return true;
}

std::string Component::Path() const {
    return (mHost ? mHost->Path() : std::string()) + ":" + std::string(Class().name);
}

void Component::Create() {
    if (mCreated || !mHost->IsActive()) return;
    // Set before the hook runs, so a hook that leads back here can't run OnCreate twice.
    mCreated = true;
    Guard("OnCreate", [&] { OnCreate(); });
}

void Component::Show() {
    if (mShown || !mEnabled || !mCreated || !mHost->IsActive()) return;
    mShown = true;
    World& world = World::I();
    const ComponentClass& type = Class();
    if (type.updates) world.mUpdating.push_back(this);
    if (type.updatesLate) world.mLateUpdating.push_back(this);
    if (type.updatesFixed) world.mFixedUpdating.push_back(this);
    // Until it has started, each showing queues it again; Hide removes the entry, so it isn't
    // queued twice.
    if (!mStarted) world.mNotStarted.push_back(this);
    Guard("OnShow", [&] { OnShow(); });
}

void Component::Hide() {
    if (!mShown) return;
    mShown = false;
    World& world = World::I();
    const ComponentClass& type = Class();
    auto leave = [&](std::vector<Ref<Component>>& list) {
        for (auto& entry : list) {
            // The entry is emptied, not erased, so the others keep their positions even if the
            // list is being walked.
            if (entry == this) entry = nullptr;
        }
    };
    if (!mStarted) leave(world.mNotStarted);
    if (type.updates) leave(world.mUpdating);
    if (type.updatesLate) leave(world.mLateUpdating);
    if (type.updatesFixed) leave(world.mFixedUpdating);
    Guard("OnHide", [&] { OnHide(); });
    // OnHide may have shown the component again; ending the scope then would end what the new
    // showing started.
    if (!mShown) shown.End();
}

void Component::Bury() {
    Hide();
    if (mCreated) Guard("OnDestroyed", [&] { OnDestroyed(); });
    mCreated = false;
    life.End();
}

// What gives a scene object its behaviour: an object has several. A class derives from Component, names the fields that
// templates and clones fill, and the methods that templates and animations call by name:
//
//     class MailPopup : public UIBase {
//         COMPONENT(MailPopup, listAdapter, text_empty)
//         ACTIONS(MailPopup, OnClickAll)
//         Ref<Text> text_empty;
//         ...
//
// Hooks run inside the call that creates, shows, hides or clones. An exception ends only its own hook.
#pragma once

#include <string>
#include <string_view>

#include "engine/reflect/Text.h"
#include "engine/reflect/Type.h"
#include "engine/time/Failure.h"
#include "engine/time/Scope.h"

class Collider;
class Component;
class Object;

// Run-time description of a component class: its fields and actions, a factory, and which per-frame hooks it has.
struct ComponentClass : ClassInfo {
    Component* (*create)() = nullptr;  // null for a class that only serves as a base
    std::string_view source;           // the file in which it is declared
    // A component that its object must have too, and gets with this one: `using Needs = RectTransform;` in the class.
    const ComponentClass& (*needs)() = nullptr;
    bool updates = false;
    bool updatesLate = false;
    bool updatesFixed = false;
};

class Component : public Mortal {
public:
    static const ComponentClass& Describe();
    virtual const ComponentClass& Class() const { return Describe(); }
    static std::span<const Action> Actions() { return {}; }
    // The class of this name, or null. Classes register themselves.
    static const ComponentClass* FindClass(std::string_view name);

    // The object that it belongs to.
    Object& Host() const { return *mHost; }

    // Shows or hides the whole object.
    void SetActive(bool active);
    // Whether the object and everything above it is active.
    bool IsActive() const;
    // Enables or disables only this component.
    void SetEnabled(bool enabled);
    bool IsEnabled() const { return mEnabled; }

    // Calls the action of this name; false when the class has none.
    bool Call(std::string_view action, std::string_view argument = {});

    // "Scene/Window/Button:Class", for the log.
    std::string Path() const;

    // Owners of tasks and handlers. `life` ends when the component is destroyed, `shown` when it is hidden.
    Scope life{[this] { return Path(); }};
    Scope shown{[this] { return Path(); }};

protected:
    // Once, when the object first becomes active.
    virtual void OnCreate() {}
    // Each time the object becomes active and inactive.
    virtual void OnShow() {}
    virtual void OnHide() {}
    // Before its first frame.
    virtual void OnStart() {}
    virtual void OnUpdate() {}
    virtual void OnLateUpdate() {}
    // Each physics step, World::physicsStep long.
    virtual void OnFixedUpdate() {}
    virtual void OnDestroyed() {}
    // Called when another collider starts or stops overlapping one of this object's colliders.
    virtual void OnTriggerEnter(Collider&) {}
    virtual void OnTriggerExit(Collider&) {}

private:
    friend class Object;
    friend class World;
    friend class Physics;
    // Runs a hook. An exception is logged and ends only that hook.
    template <class Hook>
    void Guard(const char* name, Hook hook) {
        try {
            hook();
        } catch (...) {
            LogFailure(Path() + "." + name);
        }
    }
    void Create();
    void Show();
    void Hide();
    void Bury();

    Object* mHost = nullptr;
    bool mEnabled = true;
    bool mCreated = false;
    bool mStarted = false;
    bool mShown = false;

    template <class T>
        requires(!std::is_same_v<T, Component>)
    friend ClassTag<Component> DescribedBase(const Component*, ClassTag<T>);
};

// ---- Descriptions ----

// Inside a component's class: COMPONENT(Class, field, field, ...).
#define COMPONENT(Name, ...)                                                                                   \
public:                                                                                                        \
    DESCRIBE_BASE(Name)                                                                                        \
    static const ComponentClass& Describe() {                                                                  \
        static const ComponentClass info =                                                                     \
            MakeComponentClass<Name>(#Name, __FILE__, DESCRIBE_FIELDS(Name, __VA_ARGS__), Name::Actions(),     \
                                     {std::is_same_v<decltype(&Name::OnUpdate), void (Component::*)()>,        \
                                      std::is_same_v<decltype(&Name::OnLateUpdate), void (Component::*)()>,    \
                                      std::is_same_v<decltype(&Name::OnFixedUpdate), void (Component::*)()>}); \
        return info;                                                                                           \
    }                                                                                                          \
    const ComponentClass& Class() const override {                                                             \
        return Describe();                                                                                     \
    }                                                                                                          \
                                                                                                               \
private:                                                                                                       \
    static inline const bool mRegistered = RegisterComponent(#Name, &Name::Describe);

// Inside a component's class: the methods that are called by name. They take nothing or one plain value.
#define ACTIONS(Name, ...)                                                                  \
public:                                                                                     \
    static std::span<const Action> Actions() {                                              \
        static constexpr Action actions[] = {FOR_EACH(DESCRIBE_ACTION, Name, __VA_ARGS__)}; \
        return actions;                                                                     \
    }                                                                                       \
                                                                                            \
private:
#define DESCRIBE_ACTION(Name, method) {#method, &CallByName<&Name::method>},

// Detects which per-frame hooks a class doesn't override.
struct EmptyHooks {
    bool update, lateUpdate, fixedUpdate;
};

template <class T>
ComponentClass MakeComponentClass(std::string_view name, std::string_view source, std::span<const Field> fields,
                                  std::span<const Action> actions, EmptyHooks empty) {
    ptrdiff_t offset = 0;
    const ClassInfo* base = DescribeBase<T>(offset);
    ComponentClass info{MakeClass(name, base, offset, fields, actions)};
    if constexpr (!std::is_abstract_v<T>) info.create = []() -> Component* { return new T; };
    if constexpr (requires { typename T::Needs; }) info.needs = &T::Needs::Describe;
    info.source = source;
    info.updates = !empty.update;
    info.updatesLate = !empty.lateUpdate;
    info.updatesFixed = !empty.fixedUpdate;
    return info;
}

bool RegisterComponent(std::string_view name, const ComponentClass& (*describe)());
// Logs that an action was called with an argument that it can't take.
void RefuseArgument(const Component& component, std::string_view argument);

template <class T>
struct MethodOf;
template <class C, class R>
struct MethodOf<R (C::*)()> {
    using Class = C;
    using Argument = void;
};
template <class C, class R, class A>
struct MethodOf<R (C::*)(A)> {
    using Class = C;
    using Argument = std::remove_cvref_t<A>;
};

template <auto method>
void CallByName(void* object, std::string_view argument) {
    using Method = MethodOf<decltype(method)>;
    auto* component = static_cast<typename Method::Class*>(static_cast<Component*>(object));
    if constexpr (std::is_void_v<typename Method::Argument>) {
        (component->*method)();
    } else {
        typename Method::Argument value{};
        if (!argument.empty() && !ReadText(argument, value)) return RefuseArgument(*component, argument);
        (component->*method)(std::move(value));
    }
}

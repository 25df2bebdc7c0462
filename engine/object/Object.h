// A thing in a scene: a place, a name, children and components. Its scene or its parent owns it; everybody else holds a
// Ref. An object that stands in no scene is a template: it can be read, kept and cloned, and its hooks don't run.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/math/Math.h"
#include "engine/object/Component.h"

class Scene;

class Object final : public Mortal {
public:
    // A new object below the parent, or at the top of the active scene.
    static Object& New(std::string name, Object* parent = nullptr);
    // A new template.
    static std::unique_ptr<Object> NewTemplate(std::string name);
    ~Object() override;

    std::string name;
    std::string tag;

    // ---- Components ----

    template <class T>
    T& Add() {
        return static_cast<T&>(Add(T::Describe()));
    }
    Component& Add(const ComponentClass& type);
    // The first component of this type, or null.
    template <class T>
    T* Get() const {
        for (auto& component : mComponents) {
            if (auto* found = dynamic_cast<T*>(component.get())) return found;
        }
        return nullptr;
    }
    // Like Get, but GetAbove also searches the ancestors and GetBelow the descendants (only the active ones, unless
    // told otherwise).
    template <class T>
    T* GetAbove() const {
        for (const Object* object = this; object; object = object->mParent) {
            if (auto* found = object->Get<T>()) return found;
        }
        return nullptr;
    }
    template <class T>
    T* GetBelow(bool alsoInactive = false) const {
        if (auto* found = Get<T>()) return found;
        for (auto& child : mChildren) {
            if (!alsoInactive && !child->mActive) continue;
            if (auto* found = child->GetBelow<T>(alsoInactive)) return found;
        }
        return nullptr;
    }
    template <class T>
    std::vector<T*> GetAllBelow(bool alsoInactive = false) const {
        std::vector<T*> found;
        Collect(found, alsoInactive);
        return found;
    }
    bool Has(const ClassInfo& type) const;
    const std::vector<std::unique_ptr<Component>>& Components() const { return mComponents; }

    // Calls the action of this name on every component that has it; false when none has.
    bool Call(std::string_view action, std::string_view argument = {});
    // The same on the nearest object, from here upwards, that has a component with the action.
    bool CallAbove(std::string_view action, std::string_view argument = {});

    // ---- The tree ----

    Object* Parent() const { return mParent; }
    Scene* GetScene() const { return mScene; }
    const std::vector<std::unique_ptr<Object>>& Children() const { return mChildren; }
    // The child at a path of names ("Header/Title"), or null.
    Object* Find(std::string_view path) const;
    bool IsWithin(const Object& ancestor) const;
    // Moves it below another parent, or to the top of its scene. In the world it keeps its position, turn and size unless
    // told otherwise.
    void SetParent(Object* parent, bool keepPlace = true);
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    // Drawn above its siblings.
    void SetAsLastSibling() { SetSiblingIndex(-1); }

    // Increases whenever this object or a descendant is added, removed, reordered, activated, deactivated or given a
    // component. Caches of the subtree use it to know when to rebuild.
    uint32_t TreeVersion() const { return mTreeVersion; }

    // "Scene/Parent/Name".
    std::string Path() const;

    // A copy of the object with all below it, under the parent or at the top of the active scene. References inside the
    // original lead into the copy.
    Object& Clone(Object* parent = nullptr) const;
    // A copy that stands in no scene.
    std::unique_ptr<Object> CloneTemplate() const;

    // Destroys the object and its descendants at the end of the frame.
    void Destroy();

    // ---- Active or not ----

    void SetActive(bool active);
    // IsActiveSelf is the object's own flag. IsActive also requires all its ancestors to be active.
    bool IsActiveSelf() const { return mActiveSelf; }
    bool IsActive() const { return mActive; }
    // Makes the object's whole tree, from its root down, survive the loading of other scenes.
    void KeepThroughLoads();

    // ---- Place ----

    // Relative to the parent. Angles are degrees; half a turn about y mirrors the object with everything below it.
    Vec3 Position() const { return mPosition; }
    void SetPosition(Vec3 position);
    Vec3 Angles() const { return mAngles; }
    void SetAngles(Vec3 angles);
    Vec3 Scale() const { return mScale; }
    void SetScale(Vec3 scale);

    // The position in world coordinates.
    Vec2 WorldPosition() const;
    void SetWorldPosition(Vec2 position);
    const Affine& WorldPlace() const;

private:
    friend class Component;
    friend class Scene;
    friend class World;

    Object() = default;
    template <class T>
    void Collect(std::vector<T*>& found, bool alsoInactive) const {
        if (!alsoInactive && !mActive) return;
        for (auto& component : mComponents) {
            if (auto* match = dynamic_cast<T*>(component.get())) found.push_back(match);
        }
        for (auto& child : mChildren) child->Collect(found, alsoInactive);
    }
    std::vector<std::unique_ptr<Object>>& Siblings() const;
    std::unique_ptr<Object> Detach();
    void Attach(std::unique_ptr<Object> self, Object* parent, Scene* scene);
    void SetScene(Scene* scene);
    // Recomputes which objects of this subtree are active, and runs the hooks for those that changed.
    void Settle();
    void Rouse(bool active, std::vector<Ref<Component>>& changed);
    // Runs the final hooks of this object and its descendants. It can't be shown again.
    void Bury();
    static void BuryAll(const std::vector<std::unique_ptr<Object>>& objects);
    void PlaceChanged();
    void TreeChanged() {
        for (Object* object = this; object; object = object->mParent) ++object->mTreeVersion;
    }
    static Affine LocalPlace(Vec3 position, Vec3 angles, Vec3 scale);
    // Sets position, angles and scale from a transform.
    void SetLocalPlace(const Affine& place);

    Scene* mScene = nullptr;
    Object* mParent = nullptr;
    std::vector<std::unique_ptr<Object>> mChildren;
    std::vector<std::unique_ptr<Component>> mComponents;
    bool mActiveSelf = true;
    bool mBuried = false;
    bool mActive = false;
    uint32_t mTreeVersion = 0;

    Vec3 mPosition, mAngles, mScale{1, 1, 1};
    mutable Affine mWorldPlace;
    mutable bool mPlaceKnown = false;
};

// Lets a Ref be a described field. Templates and clones point it at an object, or at the object's component of type T.
template <class T>
struct TypeOf<Ref<T>> {
    static constexpr Type Describe() {
        Type type{.kind = Type::Kind::Reference};
        type.clear = [](void* reference) { *static_cast<Ref<T>*>(reference) = nullptr; };
        type.refer = [](void* reference, void* object) {
            T* target;
            if constexpr (std::is_same_v<T, Object>) {
                target = static_cast<Object*>(object);
            } else {
                target = static_cast<Object*>(object)->Get<T>();
            }
            *static_cast<Ref<T>*>(reference) = target;
            return target != nullptr;
        };
        type.referred = [](const void* reference) -> void* {
            T* target = static_cast<const Ref<T>*>(reference)->Get();
            if (!target) return nullptr;
            if constexpr (std::is_same_v<T, Object>) {
                return target;
            } else {
                return &target->Host();
            }
        };
        return type;
    }
};

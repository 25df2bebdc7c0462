/*
 * Builds and changes the tree of scene objects and tells their components when they become active,
 * inactive or buried. An object is owned by its parent's list of children, by its scene's list of
 * roots or, as the root of a template, by whoever holds its pointer. Attach is the way into a
 * scene for new, cloned and moved objects: it links first and then lets Settle run the hooks.
 * Templates have no scene, so they are never active and their components run no hooks. World
 * places are computed on demand and forgotten whenever a place or a parent changes.
 */
#include "engine/object/Object.h"

#include <numbers>
#include <stdexcept>
#include <unordered_map>

#include "engine/object/World.h"

Object& Object::New(std::string name, Object* parent) {
    auto object = NewTemplate(std::move(name));
    // Taken before the move, because the pointer is empty afterwards.
    Object& added = *object;
    added.Attach(std::move(object), parent, parent ? parent->mScene : &World::I().ActiveScene());
    return added;
}

std::unique_ptr<Object> Object::NewTemplate(std::string name) {
    std::unique_ptr<Object> object(new Object);
    object->name = std::move(name);
    return object;
}

Object::~Object() {
    // What is taken apart is out of reach already, also for what its own tasks do when they are destroyed.
    EndLife();
    for (auto& component : mComponents) {
        component->EndLife();
        component->shown.End();
        component->life.End();
    }
}

// ---- Components ----

Component& Object::Add(const ComponentClass& type) {
    if (!type.create) throw std::logic_error(std::string(type.name) + " only serves as a base");
    // The needed component goes in first, along with what it needs in turn, so it is there when
    // OnCreate of this one runs.
    if (type.needs && !Has(type.needs())) Add(type.needs());
    mComponents.emplace_back(type.create());
    Component& added = *mComponents.back();
    // Create and Show ask the host whether it is active, so it must be set before them. In a
    // template both then do nothing.
    added.mHost = this;
    TreeChanged();
    added.Create();
    added.Show();
    return added;
}

bool Object::Has(const ClassInfo& type) const {
    return std::any_of(mComponents.begin(), mComponents.end(),
                       [&](auto& component) { return component->Class().Is(type); });
}

bool Object::Call(std::string_view action, std::string_view argument) {
    // An action may add or destroy components, so the calls go through a separate list whose
    // references turn null when their component dies.
    std::vector<Ref<Component>> targets;
    for (auto& component : mComponents) targets.push_back(component.get());
    bool called = false;
    // Every component gets the call, even after an earlier one has taken it.
    for (auto& target : targets) called |= target && target->Call(action, argument);
    return called;
}

bool Object::CallAbove(std::string_view action, std::string_view argument) {
    // The search begins with the object itself and ends at the first one that has the action.
    for (Object* object = this; object; object = object->mParent) {
        if (object->Call(action, argument)) return true;
    }
    return false;
}

// ---- The tree ----

std::vector<std::unique_ptr<Object>>& Object::Siblings() const {
    // The root of a template has neither parent nor scene and must not get here; callers test for
    // that first.
    return mParent ? mParent->mChildren : mScene->mRoots;
}

Object* Object::Find(std::string_view path) const {
    // Without a slash the whole path is one name. For "Window/Button" end is 6, and "Button" is
    // sought below each child named "Window".
    size_t end = std::min(path.find('/'), path.size());
    for (auto& child : mChildren) {
        if (child->name != path.substr(0, end)) continue;
        if (end == path.size()) return child.get();
        // Siblings may share a name: if the rest isn't below this one, the next is tried.
        if (auto* found = child->Find(path.substr(end + 1))) return found;
    }
    return nullptr;
}

bool Object::IsWithin(const Object& ancestor) const {
    for (const Object* object = this; object; object = object->mParent) {
        // An object counts as within itself, which also keeps SetParent from making it its own
        // parent.
        if (object == &ancestor) return true;
    }
    return false;
}

int Object::SiblingIndex() const {
    if (!mParent && !mScene) return 0;
    auto& siblings = Siblings();
    auto self = std::find_if(siblings.begin(), siblings.end(), [&](auto& sibling) { return sibling.get() == this; });
    return int(self - siblings.begin());
}

void Object::SetSiblingIndex(int index) {
    if (!mParent && !mScene) return;
    auto& siblings = Siblings();
    int from = SiblingIndex(), last = int(siblings.size()) - 1;
    TreeChanged();
    // An index out of range, negative ones included, means the last place.
    int to = index < 0 || index > last ? last : index;
    auto at = [&](int i) { return siblings.begin() + i; };
    // Rotating shifts those in between by one and keeps their order: in A B C D, moving 0 to 2
    // gives B C A D, and moving 3 to 1 gives A D B C.
    if (from < to) std::rotate(at(from), at(from + 1), at(to + 1));
    if (from > to) std::rotate(at(to), at(from), at(from + 1));
}

std::string Object::Path() const {
    if (mParent) return mParent->Path() + "/" + name;
    return mScene ? mScene->name + "/" + name : name;
}

std::unique_ptr<Object> Object::Detach() {
    auto& siblings = Siblings();
    auto self = siblings.begin() + SiblingIndex();
    auto owned = std::move(*self);
    siblings.erase(self);
    TreeChanged();
    // Cleared only after the lookup above, which finds the list through the parent. No hooks run
    // here; the caller must attach the object again or let it go.
    mParent = nullptr;
    return owned;
}

void Object::Attach(std::unique_ptr<Object> self, Object* parent, Scene* scene) {
    mParent = parent;
    // Parent and scene must be set before Siblings(), which picks the list to join by them.
    SetScene(scene);
    Siblings().push_back(std::move(self));
    TreeChanged();
    PlaceChanged();
    // Hooks run only now, when the object is in its list and its old world place is forgotten.
    Settle();
    // A hook of a dying parent may still add children; they get their last hooks at once.
    if (mParent && mParent->mBuried) Bury();
}

void Object::SetScene(Scene* scene) {
    mScene = scene;
    for (auto& child : mChildren) child->SetScene(scene);
}

void Object::SetParent(Object* parent, bool keepPlace) {
    // What had its last hooks goes, wherever they would take it.
    if (parent == mParent || mBuried) return;
    // A ring would cut the objects off from every root and make walks up the tree endless.
    if (parent && parent->IsWithin(*this)) throw std::logic_error(Path() + " can't move below itself");
    // Part of a template may move below another object, but without a scene there is no list of
    // roots to own it alone.
    if (!mScene && (!mParent || !parent)) throw std::logic_error(Path() + " is a template and can't move alone");
    // Must come before Detach, as WorldPlace still needs the old parent. With plain shifts, world
    // x 30 below a new parent at x 10 becomes local x 20.
    if (keepPlace) SetLocalPlace(parent ? parent->WorldPlace().Inverse() * WorldPlace() : WorldPlace());
    Scene* scene = parent ? parent->mScene : mScene;
    // Activity is settled once, after the move, so going from one active parent to another hides
    // and shows nothing.
    Attach(Detach(), parent, scene);
}

void Object::KeepThroughLoads() {
    if (mParent) return mParent->KeepThroughLoads();
    Scene* kept = World::I().mScenes.front().get();
    if (mScene != kept && !mBuried) Attach(Detach(), nullptr, kept);
}

void Object::Destroy() {
    // The object is only listed here and stays whole, so a hook can destroy its own object and
    // still run to its end. A template isn't listed, since its owner frees it.
    if (mScene) World::I().mDoomed.push_back(this);
}

// ---- Clones ----

namespace {

// Calls with every reference that a value holds, however deep.
void EachReference(const Type& type, void* value, const std::function<void(const Type&, void*)>& visit) {
    auto deeper = [&](void* element) { EachReference(*type.element, element, visit); };
    switch (type.kind) {
        case Type::Kind::Reference:
            visit(type, value);
            return;
        case Type::Kind::Class:
            for (auto& field : type.classInfo().fields) EachReference(*field.type, field.In(value), visit);
            return;
        case Type::Kind::List:
            // Elements of a kind before Class are skipped as a whole, so the order of the kinds in
            // the enum matters here.
            if (type.element->kind >= Type::Kind::Class) type.each(value, deeper);
            return;
        case Type::Kind::Map:
            if (type.element->kind >= Type::Kind::Class)
                type.eachPair(
                    value, [](void*) {}, deeper);
            return;
        case Type::Kind::Holder:
            // Only a holder directly around a reference is followed, and only while it holds
            // something.
            if (type.element->kind == Type::Kind::Reference && type.held(value)) type.hold(value, deeper);
            return;
        default:
            return;
    }
}

}  // namespace

std::unique_ptr<Object> Object::CloneTemplate() const {
    std::unordered_map<const void*, Object*> copies;
    auto copy = [&](auto& self, const Object& from) -> std::unique_ptr<Object> {
        auto to = NewTemplate(from.name);
        copies[&from] = to.get();
        to->tag = from.tag;
        to->mActiveSelf = from.mActiveSelf;
        to->mPosition = from.mPosition, to->mAngles = from.mAngles, to->mScale = from.mScale;
        for (auto& component : from.mComponents) {
            const ComponentClass& type = component->Class();
            // The copy has no scene yet, so no hook sees half-filled fields. Needed components
            // stand earlier in the original too, so Add finds them here and makes no second one.
            Component& twin = to->Add(type);
            twin.mEnabled = component->mEnabled;
            for (auto& field : type.fields) field.copy(field.In(&twin), field.In(component.get()));
        }
        for (auto& child : from.mChildren) {
            auto twin = self(self, *child);
            twin->mParent = to.get();
            to->mChildren.push_back(std::move(twin));
        }
        return to;
    };
    auto root = copy(copy, *this);
    // Only now does every object have its copy.
    auto redirect = [&](const Type& type, void* reference) {
        auto inside = copies.find(type.referred(reference));
        // References within the copied tree move to the copies. One that points outside isn't in
        // the map and keeps its target, so clones share it.
        if (inside != copies.end()) type.refer(reference, inside->second);
    };
    for (auto& [from, to] : copies) {
        for (auto& component : to->mComponents) {
            for (auto& field : component->Class().fields) {
                EachReference(*field.type, field.In(component.get()), redirect);
            }
        }
    }
    return root;
}

Object& Object::Clone(Object* parent) const {
    // All fields are filled and redirected before the copy enters a scene, so OnCreate can use
    // them.
    auto copy = CloneTemplate();
    Object& added = *copy;
    added.Attach(std::move(copy), parent, parent ? parent->mScene : &World::I().ActiveScene());
    return added;
}

// ---- Active or not ----

void Object::SetActive(bool active) {
    if (mActiveSelf == active) return;
    mActiveSelf = active;
    TreeChanged();
    Settle();
}

void Object::Settle() {
    // Being set active isn't enough: below an inactive parent the object stays inactive until the
    // parent changes, and Rouse then includes it.
    bool active = mScene && mActiveSelf && !mBuried && (!mParent || mParent->mActive);
    if (active == mActive) return;
    std::vector<Ref<Component>> changed;
    // The whole subtree gets its new state before the first hook runs. All components are then
    // created before any is shown, so OnShow can rely on what OnCreate of the others prepared.
    Rouse(active, changed);
    // A hook may destroy, hide or show others: each component looks again whether its turn still stands.
    if (active) {
        for (auto& component : changed) {
            if (component) component->Create();
        }
        for (auto& component : changed) {
            if (component) component->Show();
        }
    } else {
        for (auto& component : changed) {
            if (component && !component->Host().mActive) component->Hide();
        }
    }
}

void Object::Rouse(bool active, std::vector<Ref<Component>>& changed) {
    mActive = active;
    for (auto& component : mComponents) changed.push_back(component.get());
    for (auto& child : mChildren) {
        // A child that is switched off itself stays as it is, with everything below it.
        if (child->mActiveSelf && !child->mBuried && child->mActive != active) child->Rouse(active, changed);
    }
}

void Object::Bury() {
    // Set first, so Settle finds the object inactive and hides the whole subtree before the first
    // OnDestroyed. It also stops SetParent from moving the object away.
    mBuried = true;
    Settle();
    // Counted by index because a hook may add components, which can move the list in memory and
    // would invalidate iterators.
    for (size_t i = 0; i < mComponents.size(); ++i) mComponents[i]->Bury();
    BuryAll(mChildren);
}

void Object::BuryAll(const std::vector<std::unique_ptr<Object>>& objects) {
    // The hooks may bring new objects, take others away to safety and change their order.
    for (bool again = true; again;) {
        again = false;
        for (size_t i = 0; i < objects.size(); ++i) {
            // The flag prevents a second burial when a hook reorders the list. The loop ends after
            // a pass that finds nothing left to bury.
            if (objects[i]->mBuried) continue;
            objects[i]->Bury();
            again = true;
        }
    }
}

// ---- Place ----

void Object::SetPosition(Vec3 position) {
    if (mPosition == position) return;
    mPosition = position;
    PlaceChanged();
}

void Object::SetAngles(Vec3 angles) {
    if (mAngles == angles) return;
    mAngles = angles;
    PlaceChanged();
}

void Object::SetScale(Vec3 scale) {
    if (mScale == scale) return;
    mScale = scale;
    PlaceChanged();
}

void Object::PlaceChanged() {
    mPlaceKnown = false;
    // A child's world place is built on its parent's, so the whole subtree must forget its own.
    for (auto& child : mChildren) child->PlaceChanged();
}

Affine Object::LocalPlace(Vec3 position, Vec3 angles, Vec3 scale) {
    constexpr float radians = std::numbers::pi_v<float> / 180;
    // Without a turn these stay exactly 0 and 1, which spares the computation and its rounding.
    float sin = 0, cos = 1;
    if (angles.z != 0) sin = std::sin(angles.z * radians), cos = std::cos(angles.z * radians);
    // Seen from the front, a turn about an upright or a level axis only narrows the picture, and mirrors it half-way.
    float width = scale.x * (angles.y != 0 ? std::cos(angles.y * radians) : 1);
    float height = scale.y * (angles.x != 0 ? std::cos(angles.x * radians) : 1);
    // The first two numbers are where the object's x axis points, the next two its y axis. Turned
    // by 90 degrees at scale 2, 1 they are about 0, 2 and -1, 0.
    return {cos * width, sin * width, -sin * height, cos * height, position.x, position.y};
}

void Object::SetLocalPlace(const Affine& place) {
    // A flat place has no depth, so z stays.
    mPosition = {place.x, place.y, mPosition.z};
    Affine now = LocalPlace({}, mAngles, mScale);
    float width = Vec2{place.a, place.b}.Length(), height = Vec2{place.c, place.d}.Length();
    // The position above is taken in any case. If an axis has shrunk to zero length its direction
    // is lost, so angles and scale then stay as they were.
    float change = std::max(
        {std::abs(place.a - now.a), std::abs(place.b - now.b), std::abs(place.c - now.c), std::abs(place.d - now.d)});
    // Angles can be written in many ways: the object keeps its own where they still say the same.
    if (change <= 1e-5f * std::max(width, height) || width == 0 || height == 0) return;
    // A negative determinant means mirrored. Lengths can't be negative, so a half turn about y
    // expresses it.
    bool mirrored = place.a * place.d < place.b * place.c;
    mScale = {width, height, mScale.z};
    // The angle comes from the y axis, which that half turn leaves alone: c = -1 and d = 0 give 90
    // degrees.
    mAngles = {0, mirrored ? 180.f : 0.f, std::atan2(-place.c, place.d) * 180 / std::numbers::pi_v<float>};
}

const Affine& Object::WorldPlace() const {
    if (!mPlaceKnown) {
        Affine local = LocalPlace(mPosition, mAngles, mScale);
        // The local place is applied first and the parent's after it; swapping the factors would
        // turn and scale about the wrong point.
        mWorldPlace = mParent ? mParent->WorldPlace() * local : local;
        mPlaceKnown = true;
    }
    return mWorldPlace;
}

Vec2 Object::WorldPosition() const {
    return {WorldPlace().x, WorldPlace().y};
}

void Object::SetWorldPosition(Vec2 position) {
    // The inverse takes the point into the parent's space: below an unturned, unscaled parent at
    // 10, 5 the world point 12, 5 becomes 2, 0.
    Vec2 local = mParent ? mParent->WorldPlace().Inverse() * position : position;
    SetPosition({local.x, local.y, mPosition.z});
}

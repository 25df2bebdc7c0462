/*
 * Puts what stands in the world into paint order and paints it. A Collector walks an object tree
 * and makes an Entry of each enabled drawable it reaches; the free Paint then sorts the entries
 * and calls the drawables one after the other. PaintWorld starts from the roots of the scenes,
 * SortingGroup::Paint from its own host, each with a fresh Collector. Layer names form one list
 * for the whole program, and a layer's number is its index there, so reordering that list changes
 * what a stored number means.
 */
#include "engine/draw/WorldDrawable.h"

#include "engine/object/World.h"
#include "engine/ui/RectTransform.h"

// ---- Layers ----

namespace {
std::vector<std::string>& LayerNames() {
    static std::vector<std::string> names;
    return names;
}
}  // namespace

void SortingLayer::Name(std::vector<std::string> names) {
    LayerNames() = std::move(names);
}

std::string ToText(const SortingLayer& layer) {
    auto& names = LayerNames();
    return layer.number >= 0 && size_t(layer.number) < names.size() ? names[size_t(layer.number)] : std::string();
}
// An unknown name leaves the layer as it was. If a name stands twice in the list, the first one
// counts.
bool FromText(std::string_view name, SortingLayer& layer) {
    auto& names = LayerNames();
    auto found = std::find(names.begin(), names.end(), name);
    if (found == names.end()) return false;
    layer.number = int(found - names.begin());
    return true;
}

// ---- Order ----

namespace {

// For a part of a unit, unitOrder is 0 and order is its own; a loose drawable puts its order into
// unitOrder instead. So a loose one with order -1 comes before the units of its layer, and one
// with order 1 after them.
struct Entry {
    int layer;
    int unitOrder;
    float feet;
    int unit;  // keeps the parts of a unit together when another stands at the same height
    int order;
    WorldDrawable* drawable;

    bool operator<(const Entry& other) const {
        if (layer != other.layer) return layer < other.layer;
        if (unitOrder != other.unitOrder) return unitOrder < other.unitOrder;
        // Reversed on purpose: feet at 5 are painted before feet at 2, so the lower one covers the
        // higher.
        if (feet != other.feet) return feet > other.feet;
        if (unit != other.unit) return unit < other.unit;
        return order < other.order;
    }
};

class Collector {
public:
    std::vector<Entry> entries;

    void Add(const Object& object) {
        if (object.IsActive()) AddShown(object, nullptr);
    }

    // Elements of screens are painted by their canvas.
    static bool IsElement(const Object& object) { return Has(object, RectTransform::Describe()); }

private:
    struct Unit {
        float feet;
        int number;
    };

    void AddShown(const Object& object, const Unit* unit) {
        Unit own;
        // Only the outermost group opens a unit; a group inside it joins that unit. The pointer to
        // the local stays valid because the children are visited before this call returns.
        if (!unit && IsGroup(object)) {
            own = {object.WorldPosition().y, mUnits++};
            unit = &own;
        }
        for (auto& component : object.Components()) {
            // A SortingGroup is no WorldDrawable, so it doesn't become an entry; otherwise its
            // Paint would collect itself again without end.
            if (!component->IsEnabled() || !component->Class().Is(WorldDrawable::Describe())) continue;
            auto* drawable = static_cast<WorldDrawable*>(component.get());
            int layer = drawable->layer.number, order = drawable->order;
            if (unit) {
                entries.push_back({layer, 0, unit->feet, unit->number, order, drawable});
            } else {
                entries.push_back({layer, order, object.WorldPosition().y, mUnits++, 0, drawable});
            }
        }
        for (auto& child : object.Children()) {
            if (child->IsActive() && !IsElement(*child)) AddShown(*child, unit);
        }
    }

    static bool IsGroup(const Object& object) { return Has(object, SortingGroup::Describe()); }
    static bool Has(const Object& object, const ComponentClass& type) {
        for (auto& component : object.Components()) {
            // Compares the exact class, and a disabled component counts as absent.
            if (&component->Class() == &type) return component->IsEnabled();
        }
        return false;
    }

    int mUnits = 0;
};

void Paint(Collector& collector, Painter& painter) {
    // Equal ones keep the order in which they stand in the tree.
    std::stable_sort(collector.entries.begin(), collector.entries.end());
    for (auto& entry : collector.entries) {
        try {
            entry.drawable->Paint(painter);
        } catch (...) {
            LogFailure(entry.drawable->Path() + ".Paint");
        }
    }
}

}  // namespace

void SortingGroup::Paint(Painter& painter) {
    Collector collector;
    // The host itself isn't tested for being an element, so a group under a canvas still collects
    // its own drawables.
    collector.Add(Host());
    ::Paint(collector, painter);
}

void PaintWorld(Painter& painter) {
    Collector collector;
    for (Scene* scene : World::I().Scenes()) {
        for (auto& root : scene->Roots()) {
            if (!Collector::IsElement(*root)) collector.Add(*root);
        }
    }
    Paint(collector, painter);
}

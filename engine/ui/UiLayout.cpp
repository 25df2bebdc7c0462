/*
 * Flattens the objects below a root into an array, parents before their children, and uses it to
 * arrange, to paint and to find what lies under a point. An element's `end` is the index after its
 * last descendant, so a whole branch can be skipped in one step. Arranging measures from the
 * leaves up and places from the root down, first the widths, then the heights. Painting runs
 * forwards and the search for a hit backwards, so that what was painted last is hit first. All
 * three begin with Collect, which rebuilds the array only for another root or tree version.
 */
#include "engine/ui/UiLayout.h"

#include "engine/Common.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Transition.h"

namespace {

// What a component means to the layout. Asked once for each class, as canvases collect their elements often.
struct Roles {
    bool rect = false, group = false, graphic = false, fade = false, mask = false;
    // How far these lie inside it, or -1.
    ptrdiff_t drawable = -1, dressed = -1, arranged = -1, target = -1;
};

// The casts run for the first component of a class; the others reuse its answers, since a base
// lies equally far inside all objects of one class. The reference stays valid when more classes
// are added, because an unordered_map doesn't move its entries.
const Roles& RolesOf(Component& component) {
    static std::unordered_map<const ComponentClass*, Roles> known;
    auto [entry, isNew] = known.try_emplace(&component.Class());
    Roles& roles = entry->second;
    if (!isNew) return roles;
    roles.rect = dynamic_cast<RectTransform*>(&component);
    roles.group = dynamic_cast<LayoutGroup*>(&component);
    roles.graphic = dynamic_cast<Graphic*>(&component);
    roles.fade = dynamic_cast<CanvasGroup*>(&component);
    roles.mask = dynamic_cast<Mask*>(&component);
    auto distance = [&](auto* base) {
        return base ? reinterpret_cast<char*>(base) - reinterpret_cast<char*>(&component) : ptrdiff_t(-1);
    };
    roles.drawable = distance(dynamic_cast<Drawable*>(&component));
    roles.dressed = distance(dynamic_cast<Dressed*>(&component));
    roles.arranged = distance(dynamic_cast<Arranged*>(&component));
    roles.target = distance(dynamic_cast<PointerTarget*>(&component));
    return roles;
}

// What lies inside the component at this distance, or null.
template <class Base>
Base* Inside(Component* component, ptrdiff_t distance) {
    return distance < 0 ? nullptr : reinterpret_cast<Base*>(reinterpret_cast<char*>(component) + distance);
}

// Whether the element lies under a point of the canvas. One that is shrunk to nothing lies nowhere.
bool Covers(const Object& object, const RectTransform& rect, Vec2 point) {
    const Affine& place = object.WorldPlace();
    // The point is brought into the object's own space, where its area is upright. The scale is
    // checked first, because a place shrunk to nothing has no inverse.
    return Painter::ScaleOf(place) > 1e-5f && rect.Area().Contains(place.Inverse() * point);
}

float At(const Vec2& v, int axis) {
    return axis == 0 ? v.x : v.y;
}

}  // namespace

void UiLayout::Collect(Object& root) {
    if (mRoot == &root && mVersion == root.TreeVersion()) return;
    mElements.clear();
    mParts.clear();
    mListeners.clear();
    // The root is entered as its own parent. Loops that look at parents have to treat index 0
    // apart.
    Add(root, 0);
    mRoot = &root;
    mVersion = root.TreeVersion();
}

void UiLayout::Add(Object& object, uint32_t parent) {
    auto index = uint32_t(mElements.size());
    Element element{&object};
    element.parent = parent;
    element.firstPart = uint32_t(mParts.size());
    bool paintsAllBelow = false;
    for (auto& component : object.Components()) {
        Component* part = component.get();
        const Roles& roles = RolesOf(*part);
        if (roles.rect) element.rect = static_cast<RectTransform*>(part);
        if (roles.group) element.group = static_cast<LayoutGroup*>(part);
        if (roles.fade) element.fade = static_cast<CanvasGroup*>(part);
        if (roles.mask) element.mask = static_cast<Mask*>(part);
        if (auto* dressed = Inside<Dressed>(part, roles.dressed)) element.dressed = dressed;
        auto* target = Inside<PointerTarget>(part, roles.target);
        if (target && target->IsHitArea()) element.hitArea = true;
        if (auto* arranged = Inside<Arranged>(part, roles.arranged)) mListeners.push_back({part, arranged});
        auto* drawable = Inside<Drawable>(part, roles.drawable);
        // What paints all from the root on is who asks.
        if (!drawable || (index == 0 && drawable->PaintsAllBelow())) continue;
        auto* graphic = roles.graphic ? static_cast<Graphic*>(part) : nullptr;
        if (graphic) element.content = graphic;
        mParts.push_back({part, drawable, graphic});
        paintsAllBelow |= drawable->PaintsAllBelow();
    }
    // The parts of this element are the last in mParts at this point, before any child adds its
    // own. So they form one run, and sorting up to the end touches no other element.
    element.parts = uint32_t(mParts.size()) - element.firstPart;
    // An element's picture is the ground of what else it paints, as of the caret in a field.
    if (element.parts > 1)
        std::stable_partition(mParts.begin() + element.firstPart, mParts.end(), [](auto& p) { return p.graphic; });
    mElements.push_back(element);
    for (auto& child : object.Children()) {
        // Such a drawable paints its children itself. They are left out here, and so are neither
        // arranged nor hit through this layout.
        if (paintsAllBelow) break;
        child->IsActiveSelf() ? Add(*child, index) : AddAfterimage(*child, index);
    }
    // Reached by index, because adding the children may have moved the array. An element at 3 with
    // four descendants gets the end 8.
    mElements[index].end = uint32_t(mElements.size());
}

// It has no rectangle here, so it takes neither room nor presses.
void UiLayout::AddAfterimage(Object& hidden, uint32_t parent) {
    Transition* transition = Transition::Leaving(hidden);
    if (!transition) return;
    // One element stands for the whole hidden branch, so it ends right after itself. Its single
    // part paints the branch through the transition's own layout, still under the tint and the
    // clips of the parents here.
    mElements.push_back({.object = &hidden,
                         .parent = parent,
                         .end = uint32_t(mElements.size()) + 1,
                         .firstPart = uint32_t(mParts.size()),
                         .parts = 1});
    mParts.push_back({transition, &transition->Afterimage(), nullptr});
}

// ---- Layout ----

void UiLayout::Arrange(Object& root, Vec2 size) {
    // Rows that were made bring their own lists and sizes; more than a few rounds would be a quarrel between them.
    constexpr int mostRounds = 5;
    for (int round = 0; round < mostRounds; ++round) {
        // Collected again in each round, because OnArranged may have added or removed objects.
        Collect(root);
        ArrangeOnce(size);
        bool changed = false;
        // A copy, because a listener may make this layout collect again, which refills mListeners.
        auto listeners = mListeners;
        for (auto& listener : listeners) {
            if (!listener.component->IsEnabled() || !listener.component->IsActive()) continue;
            try {
                changed |= listener.arranged->OnArranged();
            } catch (...) {
                // A listener that fails counts as having changed nothing, and the others still get
                // their turn.
                LogFailure(listener.component->Path() + ".OnArranged");
            }
        }
        if (!changed) return;
    }
}

void UiLayout::ArrangeOnce(Vec2 size) {
    Element& first = mElements.front();
    for (Element& element : mElements) {
        const Element& parent = mElements[element.parent];
        // Whether the parent's group places this element, rather than its own anchor. The root is
        // excluded, as it would otherwise be grouped by itself.
        element.grouped = &element != &first && parent.group && element.rect && !element.rect->outsideLayout;
    }
    // Widths are complete before heights begin, because the height of a text depends on the width
    // it got.
    for (int axis : {0, 1}) {
        // Backwards, so that the children's wishes are known when a group adds them up. The root
        // is left out: its size is given.
        for (auto i = uint32_t(mElements.size()); i-- > 1;) mElements[i].wanted[axis] = Wanted(i, axis);
        first.size[axis] = At(size, axis);
        // Forwards, so that a parent has its size before its children are placed in it.
        for (uint32_t i = 0; i < mElements.size(); ++i) {
            Element& element = mElements[i];
            if (!element.rect) continue;
            if (i > 0 && !element.grouped) PlaceByAnchor(element, axis);
            if (element.group) PlaceChildren(i, axis);
        }
    }
    // The root gets a size but no place: its position is not the layout's to change.
    if (first.rect) first.rect->mSize = size;
    for (size_t i = 1; i < mElements.size(); ++i) Apply(mElements[i]);
}

// The size that the element asks for, or -1 if it has no wish and takes what it is given. A named
// size comes first, then the group's measure, then the content's.
float UiLayout::Wanted(uint32_t index, int axis) {
    Element& element = mElements[index];
    if (!element.rect) return -1;
    float named = axis == 0 ? element.rect->width : element.rect->height;
    if (named >= 0) return named;
    const Anchor& anchor = element.rect->anchor;
    // Stretched between two anchors, it gets its size from the parent. In a group the anchors
    // don't count, so there it is measured.
    if (!element.grouped && At(anchor.min, axis) != At(anchor.max, axis)) return -1;
    if (element.group) {
        GatherItems(index, axis);
        return element.group->Measure(axis, mItems);
    }
    if (!element.content) return -1;
    return axis == 0 ? element.content->ContentWidth() : element.content->ContentHeight(element.size[0]);
}

void UiLayout::PlaceByAnchor(Element& element, int axis) {
    const RectTransform& rect = *element.rect;
    const Element& parent = mElements[element.parent];
    float room = parent.size[axis];
    // The parent's left or lower edge, seen from its pivot, which is the origin for its children.
    // A parent 200 wide with a pivot of 0.5 has its edge at -100.
    float start = parent.rect ? -room * At(parent.rect->anchor.pivot, axis) : 0;
    float pivot = At(rect.anchor.pivot, axis), min = At(rect.anchor.min, axis), max = At(rect.anchor.max, axis);
    float before = axis == 0 ? rect.margin.left : rect.margin.bottom;
    float after = axis == 0 ? rect.margin.right : rect.margin.top;
    if (min != max) {
        // In a room of 200, anchors from 0 to 1 with margins of 10 and 30 leave 160. With both
        // pivots at 0.5 the place is -100 + 10 + 80 = -10.
        element.size[axis] = std::max(0.f, room * (max - min) - before - after);
        element.place[axis] = start + room * min + before + element.size[axis] * pivot;
        return;
    }
    float free = std::max(0.f, room - before - after), size = element.wanted[axis];
    if (size < 0) {
        size = free;
    } else if (axis == 0 && rect.width < 0 && !element.group && room > 0) {
        size = std::min(size, free);  // texts break their lines rather than leave their parent
    }
    element.size[axis] = size;
    // Each margin counts as far as the pivot lies on its side. Anchored at 1 with a pivot of 1 and
    // a margin of 10 after it, in the same room of 200, the place is -100 + 200 - 10 = 90.
    element.place[axis] = start + room * min + before * (1 - pivot) - after * pivot;
}

// Fills mItems and, in the same order, mItemElements with the indices of their elements. Both are
// shared by all groups, so they hold good only until the next call.
void UiLayout::GatherItems(uint32_t index, int axis) {
    mItems.clear();
    mItemElements.clear();
    // Steps from child to child, since the end of one is the index of the next. Deeper descendants
    // are passed over.
    for (uint32_t i = index + 1; i < mElements[index].end; i = mElements[i].end) {
        const Element& child = mElements[i];
        if (!child.grouped) continue;
        const Edges& margin = child.rect->margin;
        // Groups count from the top downwards, so here the top margin comes first, unlike in
        // PlaceByAnchor.
        float before = axis == 0 ? margin.left : margin.top, after = axis == 0 ? margin.right : margin.bottom;
        // No wish has to stay -1. With margins of 5 and 5 added, it would pass for a wish of 9.
        float wanted = child.wanted[axis] < 0 ? -1 : child.wanted[axis] + before + after;
        bool fixed = (axis == 0 ? child.rect->width : child.rect->height) >= 0;
        mItems.push_back({child.rect, wanted, fixed, before, after});
        mItemElements.push_back(i);
    }
}

void UiLayout::PlaceChildren(uint32_t index, int axis) {
    GatherItems(index, axis);
    const Element& parent = mElements[index];
    float size = parent.size[axis], start = -size * At(parent.rect->anchor.pivot, axis);
    parent.group->Place(axis, mItems, size);
    for (size_t i = 0; i < mItems.size(); ++i) {
        const LayoutGroup::Item& item = mItems[i];
        Element& child = mElements[mItemElements[i]];
        // Turns a distance from the top into one from the bottom, as heights count upwards. In a
        // group 300 high, an item at 20 with a size of 50 has its lower edge at 230.
        float low = axis == 0 ? item.at : size - item.at - item.size;
        child.size[axis] = item.size;
        child.place[axis] = start + low + item.size * At(item.rect->anchor.pivot, axis);
    }
}

void UiLayout::Apply(Element& element) {
    RectTransform* rect = element.rect;
    if (!rect) return;
    rect->mSize = {element.size[0], element.size[1]};
    Vec2 place{element.place[0], element.place[1]};
    Vec3 now = element.object->Position();
    // Somebody moved the object itself, as animations do: it stays there.
    if (Vec2(now) != rect->placed) rect->position = Vec2(now) - place;
    rect->placed = place + rect->position;
    if (Vec2(now) != rect->placed) element.object->SetPosition({rect->placed.x, rect->placed.y, now.z});
}

// ---- Drawing and presses ----

void UiLayout::Paint(Object& root, Painter& painter) {
    Collect(root);
    struct Open {
        uint32_t end;
        Color tint;
        Affine view;
        bool clips, grey, additive;
    };
    std::vector<Open> open;
    // Restores the painter after each branch that has ended, the innermost first, so that clips
    // are popped in the reverse order of their pushing.
    auto closeUpTo = [&](uint32_t index) {
        while (!open.empty() && open.back().end <= index) {
            painter.tint = open.back().tint;
            painter.view = open.back().view;
            painter.grey = open.back().grey, painter.additive = open.back().additive;
            if (open.back().clips) painter.PopClip();
            open.pop_back();
        }
    };
    for (uint32_t i = 0; i < mElements.size();) {
        closeUpTo(i);
        // From here on `i` is the next element, while `element` is the current one.
        const Element& element = mElements[i++];
        bool clips = element.mask && element.rect && element.mask->IsEnabled();
        float sink = 0;
        if (element.fade || element.dressed || clips) {
            // Saved before anything is changed, so that the old state also comes back when Dress
            // throws halfway.
            open.push_back({element.end, painter.tint, painter.view, clips, painter.grey, painter.additive});
            if (element.fade && element.fade->IsEnabled()) {
                painter.tint.a *= std::clamp(element.fade->alpha, 0.f, 1.f);
                painter.grey |= element.fade->grey, painter.additive |= element.fade->additive;
            }
            try {
                if (element.dressed) sink = Dress(element, painter).sink;
            } catch (...) {
                LogFailure(element.object->Path() + ".Dress");
            }
            if (clips) painter.PushClip(element.rect->Area(), element.object->WorldPlace());
        }
        // Tints multiply down the tree, so nothing below an invisible element can show either, and
        // the branch is skipped.
        if (painter.tint.a <= 0) {
            i = element.end;
            continue;
        }
        for (uint32_t part = element.firstPart; part < element.firstPart + element.parts; ++part) {
            if (!mParts[part].component->IsEnabled()) continue;
            try {
                mParts[part].drawable->Paint(painter);
            } catch (...) {
                LogFailure(mParts[part].component->Path() + ".Paint");
            }
        }
        // The element's own parts are already painted, so just its children move down, like the
        // label on a pressed button. The saved view undoes this at the end of the branch.
        if (sink != 0) painter.view = painter.view * Affine{1, 0, 0, 1, 0, -sink};
    }
    // Closes the branches that reach to the end of the array, so that the painter is left as it
    // came.
    closeUpTo(uint32_t(mElements.size()));
}

Look UiLayout::Dress(const Element& element, Painter& painter) {
    Look look = element.dressed->Dress();
    painter.tint = painter.tint * look.tint;
    if (!element.rect || (look.scale == 1 && look.shift == Vec2{})) return look;
    Vec2 middle = element.object->WorldPlace() * element.rect->Area().Center();
    float k = look.scale;
    // Keeps the middle in place while the element is scaled: with the middle at 100 and a scale of
    // 0.9, 0.9 * 100 + 10 is 100 again.
    Vec2 move = middle * (1 - k);
    // Taken before the view is scaled, so that the look's own scale doesn't shorten its shift.
    Vec2 shift = painter.view.Direction(look.shift);
    painter.view = painter.view * Affine{k, 0, 0, k, move.x, move.y};
    // By whole pixels, because pictures that lie between them take longer to draw, and blur.
    painter.view.x += std::round(shift.x), painter.view.y += std::round(shift.y);
    return look;
}

Object* UiLayout::Hit(Object& root, Vec2 point) {
    Collect(root);
    for (auto i = uint32_t(mElements.size()); i-- > 0;) {
        const Element& element = mElements[i];
        if (!element.rect || !CanBeHit(element)) continue;
        if (Covers(*element.object, *element.rect, point) && Reaches(element, point)) return element.object;
    }
    return nullptr;
}

bool UiLayout::CanBeHit(const Element& element) const {
    // A hit area takes presses even where it has no picture, as a ScrollView does between its
    // rows.
    if (element.hitArea) return true;
    for (uint32_t part = element.firstPart; part < element.firstPart + element.parts; ++part) {
        const Graphic* graphic = mParts[part].graphic;
        if (graphic && graphic->hittable && graphic->IsEnabled()) return true;
    }
    return false;
}

// Walks up to the root and lets any parent refuse: a fade that isn't hittable blocks its whole
// branch, and a mask blocks points outside its own area, where its content is cut off.
bool UiLayout::Reaches(const Element& element, Vec2 point) const {
    for (const Element* above = &element;; above = &mElements[above->parent]) {
        if (above->fade && above->fade->IsEnabled() && !above->fade->hittable) return false;
        bool masks = above->mask && above->rect && above->mask->IsEnabled();
        if (masks && !Covers(*above->object, *above->rect, point)) return false;
        // The only way out for a point that nothing refuses. As the root is its own parent, the
        // walk would not end without it.
        if (above == &mElements.front()) return true;
    }
}

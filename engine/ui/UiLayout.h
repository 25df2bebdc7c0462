// The elements of one canvas in drawing order, and the layout that places them. Widths come first, from the innermost
// elements out and back in, then heights in the same way, because the height of a text depends on its width. It runs in
// every frame over one flat list and touches only what changed, so that code sets fields and never asks for a layout.
#pragma once

#include <vector>

#include "engine/ui/LayoutGroup.h"

class Drawable;
class Graphic;
class Painter;

// Fades, greys, locks or lets presses through all that stands below its object.
class CanvasGroup : public Component {
    COMPONENT(CanvasGroup, alpha, interactable, hittable, grey, additive)

public:
    float alpha = 1;
    bool interactable = true;
    bool hittable = true;
    // Draws everything below in greyscale, as for items that aren't owned.
    bool grey = false;
    // Draws everything below with additive blending.
    bool additive = false;
};

// A temporary change to the look of an object and its descendants.
struct Look {
    Color tint;
    float scale = 1;  // around the middle of its element
    Vec2 shift;
    float sink = 0;  // how far the children move down; the object's own image stays
};

// Implemented by components that change the look of their whole object, as buttons do. Asked once a frame, just before
// the object is painted.
class Dressed {
public:
    virtual ~Dressed() = default;
    virtual Look Dress() = 0;
};

// Implemented by components that must see their final size, as lists do to know how many rows show. Asked after each
// layout; true means that something changed and has to be placed too before it shows.
class Arranged {
public:
    virtual ~Arranged() = default;
    virtual bool OnArranged() = 0;
};

// Only what lies inside the rectangle of its element shows, and takes presses.
class Mask : public Component {
    COMPONENT(Mask)

public:
    using Needs = RectTransform;
};

class UiLayout {
public:
    // Places all that stands below the root, which has this size.
    void Arrange(Object& root, Vec2 size);
    // Paints it as the last Arrange placed it.
    void Paint(Object& root, Painter& painter);
    // The uppermost element under a point of the canvas that can be hit, or null.
    Object* Hit(Object& root, Vec2 point);

private:
    struct Element {
        Object* object;
        RectTransform* rect = nullptr;  // null for objects that aren't UI elements, such as the parts of a unit
        LayoutGroup* group = nullptr;
        Graphic* content = nullptr;
        CanvasGroup* fade = nullptr;
        Dressed* dressed = nullptr;
        Mask* mask = nullptr;
        uint32_t parent = 0;
        uint32_t end = 0;                   // the index after its last descendant
        uint32_t firstPart = 0, parts = 0;  // its range in mParts
        bool hitArea = false;
        bool grouped = false;
        // By axis, y from the bottom.
        float wanted[2] = {-1, -1};
        float size[2] = {0, 0};
        float place[2] = {0, 0};  // from the parent's pivot to its own
    };
    struct Part {
        Component* component;
        Drawable* drawable;
        Graphic* graphic;  // null for sprites of the world
    };

    struct Listener {
        Component* component;
        Arranged* arranged;
    };

    void Collect(Object& root);
    void ArrangeOnce(Vec2 size);
    void Add(Object& object, uint32_t parent);
    void AddAfterimage(Object& hidden, uint32_t parent);
    float Wanted(uint32_t index, int axis);
    void PlaceByAnchor(Element& element, int axis);
    void GatherItems(uint32_t index, int axis);
    void PlaceChildren(uint32_t index, int axis);
    void Apply(Element& element);
    static Look Dress(const Element& element, Painter& painter);
    bool CanBeHit(const Element& element) const;
    bool Reaches(const Element& element, Vec2 point) const;

    std::vector<Element> mElements;
    std::vector<Part> mParts;
    std::vector<Listener> mListeners;
    Object* mRoot = nullptr;
    uint32_t mVersion = 0;

    std::vector<LayoutGroup::Item> mItems;
    std::vector<uint32_t> mItemElements;
};

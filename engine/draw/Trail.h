// A ribbon along the way that its object went, which narrows and fades: behind a thrown thing, along the tip of a blade.
// It works in the world and on a screen; its width is in the units of the object.
//
//     <Trail time="0.25" thickness="0.3" color="lightblue" additive="true"/>
#pragma once

#include <deque>

#include "engine/draw/WorldDrawable.h"

class Trail : public WorldDrawable {
    COMPONENT(Trail, emitting, time, thickness, endThickness, softness, color, endColor, additive, realTime)
    ACTIONS(Trail, Clear)

public:
    // While off it doesn't grow, and what is there fades.
    bool emitting = true;
    // For how many seconds a point of the way shows.
    float time = 0.3f;
    // Its width at the object, and which part of that is left at its end.
    float thickness = 0.2f, endThickness = 0;
    // Which part of its width fades out towards the sides.
    float softness = 0.6f;
    // It goes from `color` to that multiplied by `endColor`.
    Color color, endColor{1, 1, 1, 0};
    // It is light, which adds to what lies behind.
    bool additive = false;
    // It fades while the game's time stands still.
    bool realTime = false;

    // Forgets the way, as hiding does: for an object that is put somewhere else.
    void Clear() { mPoints.clear(); }

    void Paint(Painter& painter) override;

protected:
    void OnHide() override { Clear(); }
    void OnLateUpdate() override;

private:
    struct Point {
        Vec2 place;
        float age = 0;
        bool joined = true;  // to the one before; not so after a pause
    };
    // Across the ribbon at a point: an edge, the two borders of its core, the other edge.
    std::array<Corner, 4> Across(size_t index) const;

    std::deque<Point> mPoints;  // the oldest first
    bool mWasEmitting = false;
};

// A ribbon that follows its object's path, narrowing and fading, as behind a projectile or the tip of a blade. It works
// in the world and on a screen; its width is in the units of the object.
//
//     <Trail time="0.25" thickness="0.3" color="lightblue" additive="true"/>
#pragma once

#include <deque>

#include "engine/draw/WorldDrawable.h"

class Trail : public WorldDrawable {
    COMPONENT(Trail, emitting, time, thickness, endThickness, softness, color, endColor, additive, realTime)
    ACTIONS(Trail, Clear)

public:
    // While false, the trail stops growing and fades out.
    bool emitting = true;
    // How many seconds each point of the trail stays visible.
    float time = 0.3f;
    // Its width at the object, and which part of that is left at its end.
    float thickness = 0.2f, endThickness = 0;
    // Which part of its width fades out towards the sides.
    float softness = 0.6f;
    // The colour goes from `color` at the object to `color` times `endColor` at the trail's end.
    Color color, endColor{1, 1, 1, 0};
    // Additive blending: the trail brightens what lies behind.
    bool additive = false;
    // Uses real time, so the trail keeps fading while the game is paused.
    bool realTime = false;

    // Removes the trail, as hiding the object does. Call it after moving the object to a new place.
    void Clear() { mPoints.clear(); }

    void Paint(Painter& painter) override;

protected:
    void OnHide() override { Clear(); }
    void OnLateUpdate() override;

private:
    struct Point {
        Vec2 place;
        float age = 0;
        bool joined = true;  // connected to the previous point; false after a pause in emitting
    };
    // Across the ribbon at a point: an edge, the two borders of its core, the other edge.
    std::array<Corner, 4> Across(size_t index) const;

    std::deque<Point> mPoints;  // the oldest first
    bool mWasEmitting = false;
};

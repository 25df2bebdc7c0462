// A circle or a box as it lies in the world, compared by Box2D.
#pragma once

#include <box2d/b2_circle_shape.h>
#include <box2d/b2_polygon_shape.h>

#include "engine/math/Math.h"

class Outline {
public:
    static Outline Circle(const Affine& place, Vec2 center, float radius);
    static Outline Box(const Affine& place, Vec2 center, Vec2 size);

    // Whether the shape is scaled to nothing, and so overlaps nothing.
    bool IsEmpty() const { return mIsEmpty; }
    const b2AABB& Bounds() const { return mBounds; }
    bool Overlaps(const Outline& other) const;
    // The displacement that takes `other`, moved by `shift`, out of this outline.
    b2Vec2 WayOut(const Outline& other, b2Vec2 shift) const;

private:
    float Radius() const { return mIsCircle ? mCircle.m_radius : 0; }
    // Where the two touch, seen from the box if only one is a circle.
    static b2Manifold Compare(const Outline& first, const b2Transform& here, const Outline& second,
                              const b2Transform& there);

    bool mIsCircle = false, mIsEmpty = false;
    b2CircleShape mCircle;
    b2PolygonShape mBox;
    b2AABB mBounds;
};

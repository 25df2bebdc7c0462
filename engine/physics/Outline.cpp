/*
 * Turns circles and boxes into Box2D shapes in world coordinates and compares them. Circle and Box
 * apply the object's whole transform once and store bounds for a quick first test. Overlaps
 * answers yes or no, while WayOut measures how far two outlines reach into each other; both use
 * Compare, except that two boxes are tested for overlap by their sides alone.
 */
#include "engine/physics/Outline.h"

#include <box2d/b2_collision.h>

namespace {

b2Vec2 ToBox2D(Vec2 v) {
    return {v.x, v.y};
}
// There is no turn here, because the corners and centers already contain it.
b2Transform Moved(b2Vec2 shift) {
    return {shift, b2Rot(0)};
}

// Whether a line along one of the box's sides parts it from the other one.
bool IsParted(const b2PolygonShape& box, const b2PolygonShape& other) {
    for (int i = 0; i < 4; ++i) {
        // The normals point outwards, so a positive result lies beyond the side. A corner exactly
        // on the line gives 0 and doesn't part the boxes.
        auto beyond = [&](b2Vec2 corner) { return b2Dot(box.m_normals[i], corner - box.m_vertices[i]) > 0; };
        if (std::all_of(other.m_vertices, other.m_vertices + 4, beyond)) return true;
    }
    return false;
}

}  // namespace

Outline Outline::Circle(const Affine& place, Vec2 center, float radius) {
    Outline outline;
    outline.mIsCircle = true;
    // An object that is stretched to one side keeps a round outline, wide enough for that side.
    float scale = std::max(Vec2{place.a, place.b}.Length(), Vec2{place.c, place.d}.Length());
    outline.mCircle.m_p = ToBox2D(place * center);
    // Radius 0.5 on an object scaled by 2 and 3 becomes 1.5.
    outline.mCircle.m_radius = std::abs(radius) * scale;
    b2Vec2 reach{outline.Radius(), outline.Radius()};
    outline.mBounds = {outline.mCircle.m_p - reach, outline.mCircle.m_p + reach};
    outline.mIsEmpty = scale <= 0;
    return outline;
}

Outline Outline::Box(const Affine& place, Vec2 center, Vec2 size) {
    Outline outline;
    b2PolygonShape& box = outline.mBox;
    // The sign tells the order of the corners: size 2 by 1 mirrored in x gives -2, and the loop
    // below takes corners 3, 2, 1, 0. Near zero the box is flat and overlaps nothing.
    float area = (place.a * place.d - place.b * place.c) * size.x * size.y;
    outline.mIsEmpty = std::abs(area) < 1e-8f;
    // Box2D wants the corners against the clock; a mirrored object turns them round.
    constexpr Vec2 corners[] = {{-0.5f, -0.5f}, {0.5f, -0.5f}, {0.5f, 0.5f}, {-0.5f, 0.5f}};
    for (int i = 0; i < 4; ++i) {
        box.m_vertices[i] = ToBox2D(place * (center + corners[area < 0 ? 3 - i : i] * size));
    }
    box.m_count = 4;
    box.m_radius = 0;
    box.m_centroid = 0.5f * (box.m_vertices[0] + box.m_vertices[2]);
    outline.mBounds = {box.m_vertices[0], box.m_vertices[0]};
    for (int i = 0; i < 4; ++i) {
        // For corners against the clock this points outwards: the lower edge (1, 0) gives (0, -1).
        box.m_normals[i] = b2Cross(box.m_vertices[(i + 1) % 4] - box.m_vertices[i], 1);
        box.m_normals[i].Normalize();
        outline.mBounds.lowerBound = b2Min(outline.mBounds.lowerBound, box.m_vertices[i]);
        outline.mBounds.upperBound = b2Max(outline.mBounds.upperBound, box.m_vertices[i]);
    }
    return outline;
}

b2Manifold Outline::Compare(const Outline& first, const b2Transform& here, const Outline& second,
                            const b2Transform& there) {
    b2Manifold manifold;
    manifold.pointCount = 0;
    if (first.mIsCircle && second.mIsCircle) {
        b2CollideCircles(&manifold, &first.mCircle, here, &second.mCircle, there);
    } else if (second.mIsCircle) {
        b2CollidePolygonAndCircle(&manifold, &first.mBox, here, &second.mCircle, there);
    } else if (first.mIsCircle) {
        // Box2D takes the polygon first, so the pair is swapped and the manifold describes the
        // second outline as its first shape. WayOut has to allow for that.
        b2CollidePolygonAndCircle(&manifold, &second.mBox, there, &first.mCircle, here);
    } else {
        b2CollidePolygons(&manifold, &first.mBox, here, &second.mBox, there);
    }
    return manifold;
}

bool Outline::Overlaps(const Outline& other) const {
    if (mIsEmpty || other.mIsEmpty || !b2TestOverlap(mBounds, other.mBounds)) return false;
    b2Transform here = Moved({0, 0});
    // Box2D compares boxes by their distance, which takes ten times as long.
    if (!mIsCircle && !other.mIsCircle) return !IsParted(mBox, other.mBox) && !IsParted(other.mBox, mBox);
    return Compare(*this, here, other, here).pointCount > 0;
}

// Returns the move that takes the other outline, already displaced by the shift, out of this one.
// Circles of radius 1 at x = 0 and 1.5 have a separation of -0.5 and give (0.5, 0).
b2Vec2 Outline::WayOut(const Outline& other, b2Vec2 shift) const {
    b2Transform here = Moved({0, 0}), there = Moved(shift);
    b2Manifold manifold = Compare(*this, here, other, there);
    if (manifold.pointCount == 0) return {0, 0};
    bool turned = mIsCircle && !other.mIsCircle;
    b2WorldManifold touch;
    if (turned) {
        touch.Initialize(&manifold, there, other.Radius(), here, Radius());
    } else {
        touch.Initialize(&manifold, here, Radius(), there, other.Radius());
    }
    float depth = 0;
    for (int i = 0; i < manifold.pointCount; ++i) depth = std::max(depth, -touch.separations[i]);
    // The normal points from the manifold's first shape to its second, so a swapped pair needs the
    // opposite sign.
    return (turned ? -depth : depth) * touch.normal;
}

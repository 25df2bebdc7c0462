/*
 * Turns the object's recent positions into a strip of coloured triangles. Late updates age the
 * stored points, drop expired ones at the front and append the current place at the back. Painting
 * walks them from the oldest on and stretches three bands between the cross-sections of joined
 * neighbours.
 */
#include "engine/draw/Trail.h"

#include "engine/time/Clock.h"

void Trail::OnLateUpdate() {
    float passed = realTime ? Clock::I().RealDelta() : Clock::I().Delta();
    for (Point& point : mPoints) point.age += passed;
    // The last point that is too old stays: the ribbon runs out towards it.
    while (!mPoints.empty() && mPoints[mPoints.size() > 1].age >= time) mPoints.pop_front();

    // Updated before the return, so that the first point after a pause isn't joined and no ribbon
    // spans the gap.
    bool joined = std::exchange(mWasEmitting, emitting);
    if (!emitting) return;
    Vec2 place = Host().WorldPosition();
    // Shorter steps would point anywhere.
    float shortest = thickness * Painter::ScaleOf(Host().WorldPlace()) / 8;
    if (mPoints.empty() || !joined || (place - mPoints.back().place).Length() > shortest)
        mPoints.push_back({place, 0, joined});
}

std::array<Corner, 4> Trail::Across(size_t index) const {
    const Point& point = mPoints[index];
    const Point& before = index > 0 && point.joined ? mPoints[index - 1] : point;
    const Point& after = index + 1 < mPoints.size() && mPoints[index + 1].joined ? mPoints[index + 1] : point;
    Vec2 ahead = (after.place - before.place).Normalized(), middle = point.place;
    // The end slides towards its younger neighbour instead of jumping: with time 0.3 and ages 0.35
    // and 0.25 it stands halfway. Both age tests together keep the divisor above zero.
    if (point.age > time && after.age < time)
        middle += (after.place - middle) * ((point.age - time) / (point.age - after.age));

    float aged = time > 0 ? std::min(point.age / time, 1.f) : 1;
    float width = thickness * std::lerp(1.f, endThickness, aged) * Painter::ScaleOf(Host().WorldPlace());
    Vec2 edge = Vec2{-ahead.y, ahead.x} * (width / 2), core = edge * (1 - std::clamp(softness, 0.f, 1.f));
    Color full = Blended(color, color * endColor, aged), clear = full * Color{1, 1, 1, 0};
    return {{{middle + edge, clear}, {middle + core, full}, {middle - core, full}, {middle - edge, clear}}};
}

void Trail::Paint(Painter& painter) {
    std::vector<Corner> corners;
    std::array<Corner, 4> from;
    for (size_t i = 0; i < mPoints.size(); ++i) {
        std::array<Corner, 4> to = Across(i);
        // Two triangles for each band. A point that isn't joined adds none, but still becomes
        // `from` for the next.
        for (int k = 0; k < 3 && i > 0 && mPoints[i].joined; ++k)
            corners.insert(corners.end(), {from[k], from[k + 1], to[k], to[k], from[k + 1], to[k + 1]});
        from = to;
    }
    Painter own = painter;
    own.additive |= additive;
    own.FillTriangles(std::move(corners));
}

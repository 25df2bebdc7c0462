// Points, colours, rectangles and the transform that places a picture. The y axis points up everywhere, in the world
// as on screens; only the renderer turns it over.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <string>
#include <string_view>

struct Vec2 {
    float x = 0, y = 0;

    Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    Vec2 operator-() const { return {-x, -y}; }
    Vec2 operator*(Vec2 o) const { return {x * o.x, y * o.y}; }
    Vec2 operator*(float k) const { return {x * k, y * k}; }
    Vec2 operator/(float k) const { return {x / k, y / k}; }
    Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    bool operator==(const Vec2&) const = default;

    float Length() const { return std::sqrt(x * x + y * y); }
    // The same direction with length 1; a zero vector stays zero.
    Vec2 Normalized() const {
        float length = Length();
        return length > 1e-5f ? *this / length : Vec2{};
    }
};

struct Vec3 {
    float x = 0, y = 0, z = 0;

    Vec3() = default;
    Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    Vec3(Vec2 v) : x(v.x), y(v.y) {}
    operator Vec2() const { return {x, y}; }

    Vec3 operator+(Vec3 o) const { return {x + o.x, y + o.y, z + o.z}; }
    Vec3 operator-(Vec3 o) const { return {x - o.x, y - o.y, z - o.z}; }
    Vec3 operator*(float k) const { return {x * k, y * k, z * k}; }
    bool operator==(const Vec3&) const = default;
};

// Components from 0 to 1.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    Color operator*(Color o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    bool operator==(const Color&) const = default;
};

// A rectangle by its lower-left corner and its size.
struct Rect {
    float x = 0, y = 0, w = 0, h = 0;

    bool operator==(const Rect&) const = default;
    bool Contains(Vec2 p) const { return p.x >= x && p.x < x + w && p.y >= y && p.y < y + h; }
    Vec2 Center() const { return {x + w / 2, y + h / 2}; }
    // The part that both cover; of size 0 when they don't meet.
    Rect Overlap(Rect o) const {
        float left = std::max(x, o.x), bottom = std::max(y, o.y);
        float right = std::min(x + w, o.x + o.w), top = std::min(y + h, o.y + o.h);
        return {left, bottom, std::max(0.f, right - left), std::max(0.f, top - bottom)};
    }
};

// Turns, scales, mirrors and moves points: p' = (a p.x + c p.y + x, b p.x + d p.y + y).
struct Affine {
    float a = 1, b = 0, c = 0, d = 1, x = 0, y = 0;

    bool operator==(const Affine&) const = default;
    Vec2 operator*(Vec2 p) const { return {a * p.x + c * p.y + x, b * p.x + d * p.y + y}; }
    // Composition: applies `o` first, then this transform.
    Affine operator*(const Affine& o) const {
        return {a * o.a + c * o.b, b * o.a + d * o.b,     a * o.c + c * o.d,
                b * o.c + d * o.d, a * o.x + c * o.y + x, b * o.x + d * o.y + y};
    }
    // Transforms a direction: rotates and scales it, without the translation.
    Vec2 Direction(Vec2 p) const { return {a * p.x + c * p.y, b * p.x + d * p.y}; }
    Affine Inverse() const {
        float det = a * d - b * c;
        if (std::abs(det) < 1e-12f) return {0, 0, 0, 0, 0, 0};
        Affine inverse{d / det, -b / det, -c / det, a / det, 0, 0};
        Vec2 moved = inverse.Direction({x, y});
        inverse.x = -moved.x, inverse.y = -moved.y;
        return inverse;
    }
};

// ---- As texts ----

// Numbers separated by blanks: "10 20".
std::string ToText(const Vec2& value);
bool FromText(std::string_view text, Vec2& value);
std::string ToText(const Vec3& value);
bool FromText(std::string_view text, Vec3& value);
// "#RRGGBB", "#RRGGBBAA" or the name of a common colour.
std::string ToText(const Color& value);
bool FromText(std::string_view text, Color& value);

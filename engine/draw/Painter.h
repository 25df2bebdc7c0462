// What is drawn in a frame, and how. Whatever shows something, in the world or on a canvas, is a Drawable component;
// whoever knows the order (a camera, a canvas) calls its Paint. So a unit made for the battle stands in a window too.
#pragma once

#include <vector>

#include "engine/draw/Effects.h"

class Renderer;
struct Sprite;

class Painter {
public:
    // `view` transforms world or canvas units to screen pixels.
    Painter(Renderer& renderer, const Affine& view) : Painter(renderer, view, ScaleOf(view)) {}
    Painter(Renderer& renderer, const Affine& view, float pixelsPerUnit)
        : renderer(renderer), view(view), pixelsPerUnit(pixelsPerUnit) {}

    Renderer& renderer;
    Affine view;
    // Multiplies the colour of everything painted: a window fades as one, a pressed button darkens with its sign.
    Color tint;
    // Paints everything in greyscale (as for items that aren't owned), or with additive blending.
    bool grey = false, additive = false;

    // Pixels per unit, ignoring temporary scaling such as that of a pressed button.
    const float pixelsPerUnit;

    // The sprite in its own size in the world, its pivot at the place: usually the object's WorldPlace().
    void Draw(const Sprite& sprite, const Affine& place, Color color = {}, float flash = 0) const;
    // The sprite stretched over the area, which lies in the units of `place`.
    void DrawOver(const Sprite& sprite, Rect area, const Affine& place, Color color = {}, float flash = 0) const;
    // The same with a part of the picture, in pixels of its texture.
    void DrawPart(const Sprite& sprite, Rect source, Rect area, const Affine& place, Color color = {},
                  float flash = 0) const;
    // Fills the area with one colour.
    void Fill(Rect area, const Affine& place, Color color) const;
    // Every three corners, in the units of the world or the canvas, are a triangle.
    void FillTriangles(std::vector<Corner> corners) const;

    // Until the matching PopClip, only what lies in the area shows.
    void PushClip(Rect area, const Affine& place) const;
    void PopClip() const;

    // The scale factor of a transform.
    static float ScaleOf(const Affine& place) { return std::sqrt(std::abs(place.a * place.d - place.b * place.c)); }
};

// Implemented by components that show something. Only those that are active and enabled are painted.
class Drawable {
public:
    virtual ~Drawable() = default;
    virtual void Paint(Painter& painter) = 0;
    // Whether it also paints its object's descendants, in its own order, as a unit does with its parts.
    virtual bool PaintsAllBelow() const { return false; }
};

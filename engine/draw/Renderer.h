// Puts pictures on the screen, or into memory where there is no screen. It knows nothing of objects: whoever draws
// hands over a texture, where it goes and how it is tinted, from back to front.
#pragma once

#include <memory>
#include <string>

#include "engine/draw/Effects.h"
#include "engine/draw/Pixels.h"
#include "engine/math/Math.h"

// Pixels that the renderer can draw from. Held by shared pointer.
class Texture {
public:
    virtual ~Texture() = default;
    virtual int Width() const = 0;
    virtual int Height() const = 0;
    // Replaces a part of the picture, for glyphs that arrive one by one.
    virtual void Update(int x, int y, const Pixels& part) = 0;
    // What to hand to the renderer. A page of an atlas unpacks its pixels now, and gives null if they are damaged; the
    // result is valid until the frame has ended.
    virtual const Texture* ToDraw() const { return this; }
};

class Renderer {
public:
    // Opens a resizable window. It is drawn by the graphics card, or else by our own rasterizer. A software OpenGL
    // driver is used only if SDL_RENDER_DRIVER asks for it.
    static std::unique_ptr<Renderer> OpenWindow(const std::string& title, int width, int height);
    // A renderer without a window, which draws into memory.
    static std::unique_ptr<Renderer> OpenHidden(int width, int height);
    virtual ~Renderer() = default;

    virtual std::shared_ptr<Texture> CreateTexture(const Pixels& pixels) = 0;

    // The size of the drawing area in pixels.
    virtual Vec2 Size() const = 0;

    virtual void Begin(Color background) = 0;
    // Draws the part `source` of the texture (pixels, from its upper left corner) as the unit square (0,0)-(1,1) moved
    // by `place` into screen pixels, y up, from the lower left corner. A picture that stands upright in its own size
    // moves to whole pixels, so that texts stay sharp.
    virtual void Draw(const Texture& texture, Rect source, const Affine& place, Color tint, Effects effects = {}) = 0;
    // Fills the unit square moved by `place` with one colour, for shades, bars and lines.
    virtual void Fill(const Affine& place, Color color, Effects effects = {}) = 0;
    // Every three corners, in screen pixels, are a triangle with hard edges. They don't flash.
    virtual void FillTriangles(std::span<const Corner> corners, Effects effects = {}) = 0;
    // Until the matching PopClip, only what lies inside the rectangle (and inside the outer ones) shows.
    virtual void PushClip(Rect area) = 0;
    virtual void PopClip() = 0;
    virtual void End() = 0;
    // Whether the window is minimised or hidden, so that nobody would see a frame.
    virtual bool IsOutOfSight() const { return false; }
    // Whether a graphics driver draws.
    virtual bool IsAccelerated() const { return false; }
    // The display's refresh rate if End waits for vsync; otherwise 0.
    virtual int VsyncRate() const { return 0; }

    // What the last frame looks like.
    virtual Pixels Capture() = 0;
};

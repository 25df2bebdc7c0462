// Looks at the world from where its object stands. It fills its part of the screen and draws nothing beside it, so that
// a screen of another shape than the game's gets bars.
#pragma once

#include "engine/object/Object.h"

class Renderer;

class Camera : public Component {
    COMPONENT(Camera, size, background)

public:
    // Half the height of what it shows, in units of the world.
    float size = 5;
    Color background{0, 0, 0, 1};
    // The part of the screen that it fills; the whole screen is 0, 0, 1, 1.
    Rect viewport{0, 0, 1, 1};

    // The most recently activated camera, or null.
    static Camera* Main();

    // Pixels from the lower left corner of the screen.
    Vec2 WorldToScreen(Vec2 point) const { return View() * point; }
    Vec2 ScreenToWorld(Vec2 pixel) const { return View().Inverse() * pixel; }
    // The part of the world that it shows.
    Rect Sight() const;
    // Whether any of this part of the world shows.
    bool Sees(Rect area) const;

    // Draws the world. The renderer's frame must have been begun.
    void Draw(Renderer& renderer) const;

private:
    void OnShow() override;
    void OnHide() override;
    // Its part of the screen in pixels.
    Rect Window() const;
    // From the world to pixels of the screen.
    Affine View() const;
};

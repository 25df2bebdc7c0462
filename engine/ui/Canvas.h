// A layer of screens in front of the world. Screens are made for one size; on a display of another shape everything
// keeps its proportions and the canvas has more room to the sides or above and below, so that nothing goes out of reach.
#pragma once

#include "engine/ui/UiLayout.h"

class Renderer;

class Canvas : public Component {
    COMPONENT(Canvas, order, referenceSize)

public:
    using Needs = RectTransform;
    // A canvas with a higher order is drawn in front.
    int order = 0;
    Vec2 referenceSize{1280, 720};

    // The canvases that are shown, from back to front.
    static std::vector<Canvas*> Shown();
    // Lay out, and draw, all shown canvases. Drawing needs a frame that has been begun.
    static void ArrangeAll(Vec2 screen);
    static void PaintAll(Renderer& renderer);

    // Places its elements for a screen of this many pixels.
    void Arrange(Vec2 screen);
    // Draws its elements. The renderer's frame must have been begun.
    void Paint(Renderer& renderer);
    // The uppermost element at a pixel of the screen that can be hit, or null.
    Object* Hit(Vec2 pixel);
    // A pixel where a touch reaches this element of the canvas, or nothing if others cover it.
    std::optional<Vec2> TouchablePoint(const Object& object);

    // Its size in its own units, which is the reference size or larger on one side.
    Vec2 Size() const { return mScreen / PixelsPerUnit(); }
    float PixelsPerUnit() const {
        return std::max(0.01f, std::min(mScreen.x / referenceSize.x, mScreen.y / referenceSize.y));
    }
    // The screen for which it was arranged, in pixels.
    Vec2 Screen() const { return mScreen; }
    // Converts between the world positions of its elements and screen pixels.
    Vec2 ToScreen(Vec2 point) const { return View() * point; }
    Vec2 FromScreen(Vec2 pixel) const { return View().Inverse() * pixel; }

protected:
    void OnShow() override;
    void OnHide() override;

private:
    Affine View() const;

    Vec2 mScreen{1280, 720};
    UiLayout mLayout;
};

// Shows a sprite in its element's rectangle, or a plain colour if it has no sprite. A sprite with borders is drawn
// nine-sliced: the borders keep their size, unless the element is lower than the sprite, in which case everything
// shrinks evenly. A partly filled nine-sliced image is a bar whose ends keep their shape.
#pragma once

#include "engine/draw/Sprite.h"
#include "engine/ui/Graphic.h"

// The side from which a partly filled image is filled. The radial fills begin at the top.
ENUM(FillFrom, none, left, right, bottom, top, clockwise, counterclockwise)

class Image : public Graphic {
    COMPONENT(Image, sprite, fill, amount, tiled, keepShape, flash)

public:
    SpritePtr sprite;
    // Temporarily replaces `sprite`, as on a pressed button. Not copied by clones.
    SpritePtr instead;
    FillFrom fill = FillFrom::none;
    // How much of it shows, from 0 to 1.
    float amount = 1;
    // Repeats the picture in its own size.
    bool tiled = false;
    // Keeps its proportions, in the middle of the rectangle.
    bool keepShape = false;
    // Mixes the colours towards white, from 0 to 1.
    float flash = 0;

    void Paint(Painter& painter) override;
    float ContentWidth() override;
    float ContentHeight(float width) override;

private:
    const SpritePtr& Shown() const { return instead ? instead : sprite; }
    // The picture's size in units of the canvas.
    Vec2 OwnSize() const;
    bool IsFrame() const;
    Rect PaintedArea() const;
    void PaintWhole(const Painter& painter, Rect area) const;
    void PaintFrame(const Painter& painter, Rect area) const;
    void PaintBar(const Painter& painter, Rect area, Rect part) const;
    void PaintTiles(const Painter& painter, Rect area) const;
    void PaintRound(const Painter& painter, Rect area) const;
};

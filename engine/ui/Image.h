// Shows a picture in the rectangle of its element, or one colour where it has none. A picture with edges is a frame: its
// edges keep their size, unless the element is lower than the picture: then all of it shrinks alike. A frame that is
// filled from a side is a bar, whose ends keep their form.
#pragma once

#include "engine/draw/Sprite.h"
#include "engine/ui/Graphic.h"

// From where an image that shows only a part of itself is filled. The round ones begin at the top.
ENUM(FillFrom, none, left, right, bottom, top, clockwise, counterclockwise)

class Image : public Graphic {
    COMPONENT(Image, sprite, fill, amount, tiled, keepShape, flash)

public:
    SpritePtr sprite;
    // Shown in its place for a while, as a button does while it is pressed. Not kept by copies.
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

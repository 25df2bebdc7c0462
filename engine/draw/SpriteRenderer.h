// Shows a picture where its object stands in the world, or among the elements of a screen.
#pragma once

#include "engine/draw/Sprite.h"
#include "engine/draw/WorldDrawable.h"

class SpriteRenderer : public WorldDrawable {
    COMPONENT(SpriteRenderer, sprite, color, flipX, flipY, flash, grey, additive)

public:
    SpritePtr sprite;
    Color color;
    bool flipX = false, flipY = false;
    // How far the colours are mixed towards white, from 0 to 1.
    float flash = 0;
    // Draws in greyscale, or with additive blending.
    bool grey = false, additive = false;

    void Paint(Painter& painter) override;
};

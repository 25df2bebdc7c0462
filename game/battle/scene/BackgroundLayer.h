// One layer of a landscape's scenery: copies of a picture, strewn over a strip of the world.
//
//     <BackgroundLayer sprite="tree" position="0 -92" area="80 0.6" count="20" size="3 4.5" sway="2"/>
//
// They are no objects, so hundreds cost only what the camera sees of them, and they stand the same way every time.
#pragma once

#include "engine/draw/Particles.h"

class BackgroundLayer : public WorldDrawable {
    COMPONENT(BackgroundLayer, sprite, color, additive, count, area, size, distance, sway, twinkle)

public:
    SpritePtr sprite;
    Color color;
    bool additive = false;

    // So many of them in a rectangle around the object, each in a column of its own, and how wide each is.
    int count = 1;
    Vec2 area{80, 0};
    Between size{1};

    // The part of the camera's way that the layer goes along: 0 on the ground, near 1 in the sky.
    float distance = 0;
    // By how many degrees they lean in the wind, and which part of their light comes and goes.
    float sway = 0, twinkle = 0;
    // How far all have moved to the left, as a part of the strip. What leaves it comes in again at the right.
    float offset = 0;

    void Paint(Painter& painter) override;

private:
    struct Copy {
        float along;  // the strip, from 0 to 1
        float y, scale, phase;
        bool isMirrored;
    };

    void OnCreate() override;

    std::vector<Copy> mCopies;  // from back to front
};

// Lets the layer beside it drift by, as clouds and mist do.
class BackgroundAnimation : public Component {
    COMPONENT(BackgroundAnimation, mSpeed)

private:
    void OnUpdate() override;

    float mSpeed = 0.02f;  // parts of the strip in a second
};

// One layer of a landscape's scenery: copies of a picture, strewn over a strip of the world.
//
//     <BackgroundLayer sprite="tree" position="0 -92" area="80 0.6" count="20" size="3 4.5" sway="2"/>
//
// The copies aren't scene objects, so only the visible ones cost time. Their placement is the same on every run.
#pragma once

#include "engine/draw/Particles.h"

class BackgroundLayer : public WorldDrawable {
    COMPONENT(BackgroundLayer, sprite, color, additive, count, area, size, distance, sway, twinkle)

public:
    SpritePtr sprite;
    Color color;
    bool additive = false;

    // The number of copies, the rectangle around the object that they are spread over (one per column), and their
    // width.
    int count = 1;
    Vec2 area{80, 0};
    Between size{1};

    // Parallax: the fraction of the camera's movement that the layer follows. 0 on the ground, near 1 in the sky.
    float distance = 0;
    // By how many degrees the copies sway, and by what fraction their brightness flickers.
    float sway = 0, twinkle = 0;
    // How far all have moved to the left, as a part of the strip. What leaves it comes in again at the right.
    float offset = 0;

    void Paint(Painter& painter) override;

private:
    struct Copy {
        float along;  // position along the strip, from 0 to 1
        float y, scale, phase;
        bool isMirrored;
    };

    void OnCreate() override;

    std::vector<Copy> mCopies;  // from back to front
};

// Scrolls the BackgroundLayer on the same object, for clouds and mist.
class BackgroundAnimation : public Component {
    COMPONENT(BackgroundAnimation, mSpeed)

private:
    void OnUpdate() override;

    float mSpeed = 0.02f;  // parts of the strip in a second
};

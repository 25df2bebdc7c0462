// Sparks, dust, confetti: small pictures that fly from where their object stands, in the world or on a screen.
//
//     <Particles sprite="theme/glow" burst="20" speed="2 4" size="0.2 0.4" color="yellow" additive="true"/>
//
// Lengths are in the units of the object: those of the world, or those of the canvas. Particles are only looks: they roll
// dice of their own, so a fight goes the same way with and without them.
#pragma once

#include <random>
#include <vector>

#include "engine/draw/Sprite.h"
#include "engine/draw/WorldDrawable.h"

// Any number from one to another. As text: "2 4", or "3" for just that.
struct Between {
    float low = 0, high = low;

    bool operator==(const Between&) const = default;
};
std::string ToText(const Between& range);
bool FromText(std::string_view text, Between& range);

class Particles : public WorldDrawable {
    COMPONENT(Particles, sprite, burst, rate, duration, playOnShow, lifetime, area, direction, spread, speed, drag,
              gravity, size, endSize, spin, pointsAhead, color, endColor, additive, follow, realTime)
    ACTIONS(Particles, Play, Stop)

public:
    // Without one they are squares.
    SpritePtr sprite;

    // How many come at once when it begins to play, and how many each second from then on.
    int burst = 0;
    float rate = 0;
    // For how many seconds they come; 0 is until it is stopped.
    float duration = 0;
    bool playOnShow = true;
    // Seconds.
    Between lifetime{1};

    // They begin anywhere in a rectangle of this size around the object.
    Vec2 area;
    // Degrees, 0 to the right and 90 up: the middle of the fan in which they fly, and its width.
    float direction = 90, spread = 360;
    Between speed{1};
    // How quickly they lose their speed: after 1 / drag seconds a third of it is left.
    float drag = 0;
    // Pulls them down, however the object is turned; below 0 they rise.
    float gravity = 0;

    // Their width at first, and which part of it is left at the end.
    Between size{0.2f};
    float endSize = 1;
    // Degrees a second. Those that spin begin at any angle.
    Between spin;
    // Turns the right side of the picture to where it was thrown.
    bool pointsAhead = false;
    // Each goes from `color` to that multiplied by `endColor`: unless told otherwise, it fades.
    Color color, endColor{1, 1, 1, 0};
    // They are light, which adds to what lies behind.
    bool additive = false;

    // They move with the object; else it leaves them behind.
    bool follow = false;
    // They go on while the game's time stands still.
    bool realTime = false;

    // Begins anew, with the burst. Those in the air fly on.
    void Play();
    // No more come. Those in the air fly on.
    void Stop() { mPlaying = false, mBurstDue = false; }
    // Takes away those in the air, as hiding does.
    void Clear() { mParticles.clear(); }
    // Whether some are in the air or still to come.
    bool IsAlive() const { return mPlaying || mBurstDue || !mParticles.empty(); }
    size_t Count() const { return mParticles.size(); }

    void Paint(Painter& painter) override;

protected:
    void OnCreate() override;
    void OnShow() override;
    void OnHide() override;
    void OnLateUpdate() override;

private:
    // How it began; where it is follows from its age.
    struct Particle {
        Affine origin;
        Vec2 start;
        float heading, speed, size, angle, spin, lifetime, age;
    };

    void Emit(float age);
    float Roll(Between range);
    Affine PlaceOf(const Particle& particle) const;

    std::vector<Particle> mParticles;
    std::minstd_rand mDice;
    bool mPlaying = false;
    // The burst waits for the end of the frame: an effect is often shown first and put in its place afterwards.
    bool mBurstDue = false;
    float mPlayed = 0;
    float mOwed = 0;  // the part of a particle that earlier frames left over
};

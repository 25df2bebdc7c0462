// Sparks, dust, confetti: small pictures that fly from where their object stands, in the world or on a screen.
//
//     <Particles sprite="theme/glow" burst="20" speed="2 4" size="0.2 0.4" color="yellow" additive="true"/>
//
// Lengths are in the units of the object: those of the world, or those of the canvas. Particles are purely visual and
// have their own random generator, so a fight goes the same way with and without them.
#pragma once

#include <random>
#include <vector>

#include "engine/draw/Sprite.h"
#include "engine/draw/WorldDrawable.h"

// A range to draw random numbers from. As text: "2 4", or "3" for a fixed value.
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
    // Without a sprite, particles are squares.
    SpritePtr sprite;

    // How many particles are emitted at the start, and how many per second after that.
    int burst = 0;
    float rate = 0;
    // Seconds of emission; 0 emits until Stop is called.
    float duration = 0;
    bool playOnShow = true;
    // Seconds.
    Between lifetime{1};

    // Particles start at a random point in a rectangle of this size around the object.
    Vec2 area;
    // Degrees, 0 to the right and 90 up: the middle of the fan in which they fly, and its width.
    float direction = 90, spread = 360;
    Between speed{1};
    // How quickly particles slow down: after 1 / drag seconds a third of their speed is left.
    float drag = 0;
    // Pulls particles down, whatever the object's rotation. Negative values make them rise.
    float gravity = 0;

    // A particle's width at its start, and the fraction of that left at its end.
    Between size{0.2f};
    float endSize = 1;
    // Degrees a second. Those that spin begin at any angle.
    Between spin;
    // Rotates the picture so that its right side points in the direction of emission.
    bool pointsAhead = false;
    // Each particle goes from `color` to `color` times `endColor`. By default it fades out.
    Color color, endColor{1, 1, 1, 0};
    // Additive blending: particles brighten what lies behind.
    bool additive = false;

    // Whether emitted particles move with the object.
    bool follow = false;
    // Uses real time, so particles keep moving while the game is paused.
    bool realTime = false;

    // Restarts the emission, including the burst. Existing particles fly on.
    void Play();
    // Stops the emission. Existing particles fly on.
    void Stop() { mPlaying = false, mBurstDue = false; }
    // Removes all existing particles. Hiding the object does the same.
    void Clear() { mParticles.clear(); }
    // Whether particles exist or are still to be emitted.
    bool IsAlive() const { return mPlaying || mBurstDue || !mParticles.empty(); }
    size_t Count() const { return mParticles.size(); }

    void Paint(Painter& painter) override;

protected:
    void OnCreate() override;
    void OnShow() override;
    void OnHide() override;
    void OnLateUpdate() override;

private:
    // A particle's starting values. Its current position is computed from its age.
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

/*
 * Emits, ages and paints short-lived particles. Play only arms the burst and the stream;
 * OnLateUpdate then ages what exists, removes what has expired and emits what is due. A particle
 * keeps its starting values, and PlaceOf computes its position from its age, so the path doesn't
 * depend on the frame rate.
 */
#include "engine/draw/Particles.h"

#include <numbers>

#include "engine/time/Clock.h"

namespace {

// A slip in a template must not take all time and memory.
constexpr int mostParticles = 1000;
constexpr float degree = std::numbers::pi_v<float> / 180;

}  // namespace

std::string ToText(const Between& range) {
    return ToText(Vec2{range.low, range.high});
}
bool FromText(std::string_view text, Between& range) {
    Vec2 both;
    // What doesn't read as a pair is tried twice over, so "3" becomes "3 3". On failure the range
    // keeps its value.
    if (!FromText(text, both) && !FromText(fmt::format("{0} {0}", text), both)) return false;
    range = {both.x, both.y};
    return true;
}

void Particles::OnCreate() {
    // Shared by all components, so that effects created together get different seeds.
    static std::mt19937 seeds;
    mDice.seed(seeds());
}

void Particles::OnShow() {
    if (playOnShow) Play();
}

void Particles::OnHide() {
    Stop();
    Clear();
}

void Particles::Play() {
    mPlaying = rate > 0, mBurstDue = burst > 0;
    mPlayed = mOwed = 0;
}

// At a rate of 10, a first frame of 0.25 seconds owes 2.5 particles: two appear, aged 0.15 and
// 0.05 seconds, and 0.5 stays owed. Ageing comes first, as new particles already start with their
// proper age.
void Particles::OnLateUpdate() {
    float passed = realTime ? Clock::I().RealDelta() : Clock::I().Delta();
    for (Particle& particle : mParticles) particle.age += passed;
    std::erase_if(mParticles, [](const Particle& particle) { return particle.age >= particle.lifetime; });

    // Stands before the check of mPlaying because an effect with a rate of 0 has only its burst.
    if (std::exchange(mBurstDue, false)) {
        for (int i = 0; i < std::min(burst, mostParticles); ++i) Emit(0);
    }
    if (!mPlaying) return;
    // With a duration of 1, of which 0.9 has passed, a frame of 0.3 seconds emits for only 0.1.
    float playing = duration > 0 ? std::min(passed, duration - mPlayed) : passed;
    mPlayed += passed;
    mPlaying = duration <= 0 || mPlayed < duration;
    // Each is as old as if it had come at its own moment, so a long frame makes no clumps.
    for (mOwed = std::min(mOwed + playing * rate, float(mostParticles)); mOwed >= 1; --mOwed)
        Emit((mOwed - 1) / rate + passed - playing);
}

float Particles::Roll(Between range) {
    return std::lerp(range.low, range.high, float(mDice()) / float(mDice.max()));
}

void Particles::Emit(float age) {
    if (mParticles.size() >= mostParticles) return;
    Particle particle{.origin = Host().WorldPlace(),
                      .start = {Roll({-area.x / 2, area.x / 2}), Roll({-area.y / 2, area.y / 2})},
                      .heading = (direction + Roll({-spread / 2, spread / 2})) * degree,
                      .speed = Roll(speed),
                      .size = Roll(size),
                      .angle = spin == Between{} ? 0 : Roll({0, 360}) * degree,
                      .spin = Roll(spin) * degree,
                      .lifetime = Roll(lifetime),
                      .age = age};
    if (pointsAhead) particle.angle = particle.heading;
    // Drops what would have expired within this frame. It also keeps every lifetime above 0, by
    // which PlaceOf and Paint divide.
    if (age < particle.lifetime) mParticles.push_back(particle);
}

Affine Particles::PlaceOf(const Particle& particle) const {
    float age = particle.age;
    // The way under a speed that decays exponentially: with speed 3 and drag 1, it is 1.9 after a
    // second and never reaches 3.
    float way = particle.speed * (drag > 0 ? (1 - std::exp(-drag * age)) / drag : age);
    Vec2 point = particle.start + Vec2{std::cos(particle.heading), std::sin(particle.heading)} * way;
    float width = particle.size * std::lerp(1.f, endSize, age / particle.lifetime);
    float angle = particle.angle + particle.spin * age, cos = std::cos(angle) * width, sin = std::sin(angle) * width;

    const Affine& origin = follow ? Host().WorldPlace() : particle.origin;
    Affine place = origin * Affine{cos, sin, -sin, cos, point.x, point.y};
    // Added after the origin's transform, so that its rotation can't turn the pull; the scale is
    // therefore applied by hand.
    place.y -= gravity * Painter::ScaleOf(origin) * age * age / 2;
    return place;
}

void Particles::Paint(Painter& painter) {
    // A copy, so that additive blending doesn't spread to what the caller paints next.
    Painter own = painter;
    own.additive |= additive;
    // The shape is one unit wide and keeps the picture's proportions: 64x32 pixels give a height
    // of 0.5.
    float height = sprite && sprite->source.w > 0 ? sprite->source.h / sprite->source.w : 1;
    const Rect shape{-0.5f, -height / 2, 1, height};
    for (const Particle& particle : mParticles) {
        Color now = Blended(color, color * endColor, particle.age / particle.lifetime);
        sprite ? own.DrawOver(*sprite, shape, PlaceOf(particle), now) : own.Fill(shape, PlaceOf(particle), now);
    }
}

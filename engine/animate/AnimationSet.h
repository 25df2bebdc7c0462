// The states that an animator can play, as a text file that an artist writes:
//
//     # Heavy and slow.
//     state DORVIK_ATTACK length 0.6 speed NormalAtkSpeed
//         Body/Arm  angle     0 0, 0.2 60 OutQuad, 0.3 -80 InQuad, end 0
//         Body      position  0 0 0, 0.3 0.1 0, end 0 0
//         .         alpha     0 1
//         at 0.3    MeleeNormalAtk
//         at 0.3    ShakeCam 0.1;0.1;0.2
//         at end    EndNormalAtkAni
//     state DORVIK_IDLE length 1 loop tag IDLE
//
// The first state is the one that an object starts with. A track names an object below the animator's ("." is that one
// itself), a property (see Property) and its keys: the time in seconds, the value, and how it is reached from the key
// before. Position and angle are added to what the object has at rest, scale and alpha multiply it, so that one file
// serves bodies of every build; the others take its place. An event names a method of a component beside the animator
// and its argument. `also OTHER` adds the states of another file, but for those that this one has itself.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animate/Easing.h"
#include "engine/animate/Property.h"

// The hash that identifies a state; the same on every device and in every version.
constexpr int32_t StateHash(std::string_view name) {
    uint32_t hash = 2166136261u;
    for (char c : name) hash = (hash ^ uint8_t(c)) * 16777619u;
    return int32_t(hash);
}

struct AnimationTrack {
    struct Key {
        float time;
        Property::Value value;
        Easing easing;
    };
    std::string object;  // path of the animated object; empty for the animator's own
    std::string property;
    std::vector<Key> keys;

    Property::Value At(float time) const;
};

struct AnimationEvent {
    float time;
    std::string action, argument;
};

struct AnimationState {
    std::string name;
    int32_t hash;
    float length;  // seconds
    bool loops = false;
    std::string tag;
    int32_t speedParameter = 0;  // hash of the parameter that multiplies its speed
    std::vector<AnimationTrack> tracks;
    std::vector<AnimationEvent> events;  // sorted by time
};

class AnimationSet {
public:
    AnimationSet(std::string path, std::vector<AnimationState> states)
        : path(std::move(path)), mStates(std::move(states)) {}

    const std::string path;
    const std::vector<AnimationState>& States() const { return mStates; }
    // The state of this name, or null.
    const AnimationState* Find(int32_t hash) const;

private:
    std::vector<AnimationState> mStates;
};

// Reads a file of states, with the pictures that they show; throws std::runtime_error that names the file and the line.
std::shared_ptr<const AnimationSet> ParseAnimation(std::string_view text, const std::string& path);

using AnimationPtr = std::shared_ptr<const AnimationSet>;

// Animations in templates are written as their paths; see engine/asset.
std::string ToText(const AnimationPtr& animation);
bool FromText(std::string_view path, AnimationPtr& animation);

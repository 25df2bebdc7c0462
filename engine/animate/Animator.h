// Plays the states of an animation file on the object and what stands below it: sprites of the world as well as elements
// of a screen. The game says which state plays; the state's events call the game back, so they come whether or not
// anything is drawn, and each one that was passed comes exactly once however long the frame took.
#pragma once

#include "engine/animate/AnimationSet.h"
#include "engine/object/Component.h"

class Animator : public Component {
    COMPONENT(Animator, animations, speed)

public:
    AnimationPtr animations;
    // Multiplies the speed of every state; 0 freezes.
    float speed = 1;

    // Plays a state at once, from this part of its length on (0 to 1). A hidden object plays nothing: it starts with the
    // first state whenever it is shown.
    void Play(int32_t state, float startTime = 0);
    void Play(std::string_view state, float startTime = 0) { Play(StateHash(state), startTime); }

    // The state that plays; empty and 0 when none does.
    std::string_view StateName() const { return mState ? std::string_view(mState->name) : std::string_view(); }
    std::string_view StateTag() const { return mState ? std::string_view(mState->tag) : std::string_view(); }
    int32_t State() const { return mState ? mState->hash : 0; }
    // How much of the state has passed, from 0 to 1. A looping state counts on beyond 1.
    float Progress() const;

    // Parameters multiply the speed of the states that name them. They are 1 until they are set.
    void SetFloat(int32_t parameter, float value) { mParameters[parameter] = value; }
    void SetFloat(std::string_view parameter, float value) { SetFloat(StateHash(parameter), value); }

    // Advances all animators by one frame.
    static void StepAll();

private:
    // A track and the property that it animates.
    struct Target {
        const AnimationTrack* track;
        Property property;
        Property::Value atRest, shown;
    };

    void OnShow() override;
    void OnHide() override;
    void Step(float seconds);
    void Bind();
    void Release();
    void Pose();

    AnimationPtr mPlaying;  // keeps the state alive
    const AnimationState* mState = nullptr;
    double mTime = 0;
    int mRounds = 0;
    size_t mPassedEvents = 0;
    int64_t mStartFrame = 0;
    // Counts state changes, so that a step notices when an event handler has started another state.
    uint32_t mChanges = 0;
    std::vector<Target> mTargets;
    std::unordered_map<int32_t, float> mParameters;
};

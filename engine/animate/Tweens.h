// Movements that the code starts itself, where an animation file would say too little: a bar that fills up to a value, a
// window that flies to a button. A task waits for them or a scope owns them:
//
//     co_await Tweens::Move(&window, {0, 100}, 0.3f, {.easing = Easing::OutBack});
//     shown.Run(Tweens::Fade(&Host(), 0, 0.5f));
//
// They move with the animations of each frame. Those of an object that is gone change nothing.
#pragma once

#include "engine/animate/Easing.h"
#include "engine/object/Object.h"

struct TweenOptions {
    Easing easing = Easing::OutQuad;
    // Uses real time, so it keeps running while the game is paused.
    bool realTime = false;
    std::stop_token token;
};

class Tweens {
public:
    // Calls `set` every frame with a value between `from` and `to`. The first call comes at once.
    static Task<> Value(float from, float to, float seconds, std::function<void(float)> set, TweenOptions options = {});

    // `to` is relative to the parent. For a UI element it is relative to where the layout puts the element.
    static Task<> Move(Ref<Object> object, Vec2 to, float seconds, TweenOptions options = {});
    static Task<> Scale(Ref<Object> object, float to, float seconds, TweenOptions options = {});
    // The object's own alpha, or that of all below it if it has a CanvasGroup.
    static Task<> Fade(Ref<Object> object, float alpha, float seconds, TweenOptions options = {});
    // Scales the object up by the fraction `strength` and lets it spring back.
    static Task<> Punch(Ref<Object> object, float strength, float seconds, TweenOptions options = {});

    // Stops all running tweens where they are. The tasks that wait for them end too.
    static void StopAll();
};

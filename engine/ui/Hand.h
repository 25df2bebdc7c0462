// Simulated touch input for tests and for runs without a window. As for a real player, an element can be touched only
// where it shows and where nothing covers it. What it does takes the time that a player's finger takes, and it sees what a
// tap has done before it taps the same spot again.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/math/Math.h"
#include "engine/time/Task.h"

class Object;

class Hand {
public:
    // The pixel at which an element of this name can be touched, or nothing. "MailSlot/btn_get" names one inside
    // another; of several, the first from above counts.
    static std::optional<Vec2> Find(std::string_view name);
    static bool IsCalled(const Object& object, std::string_view name);
    // All shown elements of this name, covered or not, from the uppermost canvas down.
    static std::vector<Object*> Shown(std::string_view name);
    // The object that a press at this pixel would hit, or null.
    static Object* At(Vec2 pixel);

    // Presses at a pixel for `seconds`, moving by `by` pixels meanwhile.
    static Task<> Touch(Vec2 pixel, float seconds, Vec2 by = {});
    // All of these return false if the element can't be touched.
    static Task<bool> Tap(std::string name);
    static Task<bool> Hold(std::string name, float seconds);
    // Presses there, moves by this many pixels and lets go.
    static Task<bool> Drag(std::string name, Vec2 by, float seconds = 0.2f);
    // Taps a text field and replaces its text.
    static Task<bool> Type(std::string name, std::string text);
    static void Back();
};

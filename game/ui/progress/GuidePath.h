// A path through the screens (see tc_guide), and the player's progress on it. Screens don't know about it: the progress
// is derived from what can be touched, which tabs are open and which buttons were clicked, so it also works when the
// player leaves the path.
#pragma once

#include "engine/object/Object.h"

class GuidePath {
public:
    struct Step {
        std::string gesture = "tap";     // or hold, or drag
        std::vector<std::string> names;  // of those that can be touched, the first that is of use
    };
    // The element that the player should touch next. It is null if he has left the path or that step is out of sight.
    struct Next {
        const Step* step = nullptr;
        Object* element = nullptr;
    };

    explicit GuidePath(std::string text = "");
    const std::string& Text() const { return mText; }

    void NoteClick(Object& button);
    Next Find();
    // Whether its last button was clicked, and whether it ends at a switch that is on.
    bool IsWalked() const { return !mSteps.empty() && mPlaces.size() == mSteps.size(); }
    bool IsSwitchedOn() const;

    // The shown element of this name that nothing covers, or null.
    static Object* Touchable(const std::string& name);
    static bool IsTouchable(const Object& element);
    // Whether a touch would have an effect. What is disabled, grey or too dear is left out.
    static bool IsOfUse(const Object& element);

private:
    std::string mText;
    std::vector<Step> mSteps;
    // For each finished step, the parent of its button. Clicking another button under that parent undoes the step.
    std::vector<Ref<Object>> mPlaces;
    const Step* mOffered = nullptr;
};

// The middle of an element, in pixels of the screen.
Vec2 MiddleOf(const Object& element);

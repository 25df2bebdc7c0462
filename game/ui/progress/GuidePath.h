// A way through the screens (see tc_guide), and how far the player is on it. No screen knows of it: it goes by what can
// be touched, by the tabs that are open and by the buttons that were clicked, so it finds the player wherever he strays.
#pragma once

#include "engine/object/Object.h"

class GuidePath {
public:
    struct Step {
        std::string gesture = "tap";     // or hold, or drag
        std::vector<std::string> names;  // the first that can be touched counts
    };
    // Where the player is to touch next. Without an element he is off the way, or that step is out of sight.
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

private:
    std::string mText;
    std::vector<Step> mSteps;
    // One for each step that is done: what its button stands in. A click on another one there takes the step back.
    std::vector<Ref<Object>> mPlaces;
    const Step* mOffered = nullptr;
};

// The middle of an element, in pixels of the screen.
Vec2 MiddleOf(const Object& element);

// The arrow that shows a player where to touch, on a canvas of its own above all screens. It follows the path of the
// main quest's step, or first that of a content which has just opened. It scrolls lists to what it wants to show, and
// points at the way out of a screen that isn't on its path; both only for a player who follows it or does nothing.
#pragma once

#include "engine/observe/Callback.h"
#include "engine/ui/RectTransform.h"
#include "game/ui/progress/GuidePath.h"

class GuideArrow : public Component {
    COMPONENT(GuideArrow, mark, ring, pointer, hints)

public:
    using Needs = RectTransform;

    // Guides along `path`; an empty path hides the arrow. The arrow points at `detour` instead whenever that can be
    // touched. If `walked` is set, it is called at the path's end and the path starts over.
    void Lead(const std::string& path, const std::string& detour = "", Callback<> walked = nullptr);
    // Leads along this path before any other, and calls back at its end.
    void Introduce(const std::string& path, Callback<> done);
    bool IsPointing() const { return bool(mTarget); }

private:
    void OnCreate() override;
    void OnLateUpdate() override;
    GuidePath& Path() { return mIntroduction ? *mIntroduction : mQuest; }
    void Look();
    void Stray(const GuidePath::Step* missing);
    // What to touch next to get a free offer that has opened by itself. It may hold just what the player lacks.
    Object* FreeOffer();
    void PointAt(Object* element, const std::string& gesture = "tap");
    // Keeps the arrow where it is, unless it hides something there that the player reads.
    void ChooseSide(const Object& target);
    static float Distance(const Object& target, Vec2 side);
    void Draw();

    // `mark` stands on the middle of the target and is named after the gesture: guide_tap, guide_hold, guide_drag.
    Ref<Object> mark, ring, pointer;
    // The hint texts of those gestures that need one.
    std::map<std::string, Ref<Object>> hints;

    GuidePath mQuest;
    std::string mDetour;
    Callback<> mWalked;
    GuidePath mOffer;
    std::optional<GuidePath> mIntroduction;
    Callback<> mIntroduced;

    Ref<Object> mTarget;
    // Where the arrow stands, as a direction from the target.
    Vec2 mSide;
    bool mIsFollowed = true;
    // In seconds of real time.
    double mNextLook = 0, mLastPress = 0, mLastOnPath = 0;
};

// Keeps a note that appears by itself from covering what the player reads or taps. The note stands where its template puts
// it as long as no text and no control lies there; otherwise it moves to the nearest place on the display that is free,
// and back once its own has been cleared. So one template serves windows of every shape, and whatever screen is open. What
// opens in front of it, as a menu does, doesn't move it. Of several notes, the earlier ones keep their places; but a
// sibling whose template puts it at the same place is hidden, since the latest news counts.
//
// The component moves its own element. What an animation moves must therefore be a child.
#pragma once

#include "engine/ui/UiLayout.h"

class FreePlace : public Component, public Arranged {
    COMPONENT(FreePlace)

public:
    using Needs = RectTransform;

    // What a player reads or taps behind the note, in pixels: the lines of texts and the areas of controls, without what a
    // screen hides. Earlier notes count too, even those in front.
    std::vector<Rect> Occupied() const;

    int Number() const { return mNumber; }

    bool OnArranged() override;

private:
    void OnShow() override;

    // Where the template puts it.
    std::optional<Vec2> mHome;
    int mFramesToLook = 0;
    // In seconds of game time.
    double mMovedAt = 0;
    // Counts the notes in the order in which they were shown.
    int mNumber = 0;
};

// The lines of all texts that a player reads now, in pixels, without those that a screen in front hides.
std::vector<Rect> ReadableLines();
// How much of an area these rectangles cover, in square pixels.
float Covered(const std::vector<Rect>& occupied, Rect area);

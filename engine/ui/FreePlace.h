// Keeps a note that appears by itself from covering what the player reads or taps. The note stands where its template puts
// it as long as no text and no control lies there; otherwise it moves to the nearest place on the display that is free.
// So one template serves windows of every shape, and whatever screen is open. Of several notes, the earlier ones keep
// their places; but a sibling whose template puts it at the same place is hidden, since the latest news counts.
//
// The component moves its own element. What an animation moves must therefore be a child.
#pragma once

#include "engine/ui/UiLayout.h"

class FreePlace : public Component, public Arranged {
    COMPONENT(FreePlace)

public:
    using Needs = RectTransform;

    // What a player reads or taps now, in pixels: the lines of texts and the areas of controls, without those of this and
    // of later notes, and without what a screen in front hides. A screen in front of the note itself changes nothing: it
    // hides the note too.
    std::vector<Rect> Occupied() const;

    int Number() const { return mNumber; }

    bool OnArranged() override;

private:
    void OnShow() override;

    // Where the template puts it.
    std::optional<Vec2> mHome;
    int mFramesToLook = 0;
    // Counts the notes in the order in which they were shown.
    int mNumber = 0;
};

// The lines of all texts that a player reads now, in pixels, without those that a screen in front hides.
std::vector<Rect> ReadableLines();
// How much of an area these rectangles cover, in square pixels.
float Covered(const std::vector<Rect>& occupied, Rect area);

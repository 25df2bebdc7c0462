// Fades and scales an element in and out. The effect is only visual: the element takes presses from its first frame and
// is inactive as soon as it is hidden, while the canvas paints its last look for a moment longer. Runs in real time, so
// that screens also open while the game is paused.
#pragma once

#include "engine/draw/Painter.h"
#include "engine/ui/UiLayout.h"

class Transition : public Component, public Dressed {
    COMPONENT(Transition, openDelay, openTime, closeTime, hiddenAlpha, hiddenScale, hiddenShift, openSound)

public:
    using Needs = RectTransform;
    // In seconds.
    float openTime = 0.2f, closeTime = 0.12f;
    // The element stays invisible for so long after it was shown. If it is hidden sooner, it never appears.
    float openDelay = 0;
    // Alpha and scale at the start of opening and at the end of closing.
    float hiddenAlpha = 0, hiddenScale = 1;
    Vec2 hiddenShift;
    std::string openSound;

    // While one exists, what is shown or hidden still looks as before, though a quarter of a second at most. So a page
    // that waits for its content doesn't flash up empty. It includes what has been shown or hidden in the same frame,
    // and leaves out elements with an openDelay, which tell of the waiting.
    class Hold {
    public:
        Hold();
        ~Hold();
        Hold(const Hold&) = delete;
        Hold& operator=(const Hold&) = delete;
    };

    // Seconds until all running transitions have finished.
    static float TimeToRest();
    // Destroys a hidden object as soon as nothing of it shows any more.
    static void DestroyWhenGone(Object& object);
    // The transition of a hidden object that is still fading out, or null.
    static Transition* Leaving(const Object& object);
    // The drawable that paints the object while it fades out.
    Drawable& Afterimage() { return mAfterimage; }

    Look Dress() override;

private:
    struct Picture : Drawable {
        explicit Picture(Transition& owner) : owner(owner) {}
        void Paint(Painter& painter) override;
        Transition& owner;
        UiLayout layout;
    };

    void OnShow() override;
    void OnHide() override;
    // From 0 (invisible) to 1 (fully shown).
    float Progress() const;
    float TimeLeft() const;
    // When it begins to change, in real seconds of the game's clock.
    double Start() const;
    void Turn(bool opens);
    static Task<> Sound(Transition* self);
    static Task<> DestroyLater(Transition* self);

    bool mOpens = false;
    // When the transition last changed direction, and its progress at that time.
    double mTurned = 0;
    float mProgress = 0;
    Picture mAfterimage{*this};
};

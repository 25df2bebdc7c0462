// Lets an element come and go softly. Only its picture does so: it takes presses from its first frame, and once it is
// hidden it is hidden for everybody, while the canvas still paints it for a moment as it last stood. Runs in real time,
// so that a paused game still has screens.
#pragma once

#include "engine/draw/Painter.h"
#include "engine/ui/UiLayout.h"

class Transition : public Component, public Dressed {
    COMPONENT(Transition, openTime, closeTime, hiddenAlpha, hiddenScale, hiddenShift, openSound)

public:
    using Needs = RectTransform;
    // In seconds.
    float openTime = 0.2f, closeTime = 0.12f;
    // How it looks where it comes from and goes to.
    float hiddenAlpha = 0, hiddenScale = 1;
    Vec2 hiddenShift;
    std::string openSound;

    // Seconds until all that are coming or going now are done.
    static float TimeToRest();
    // Destroys a hidden object as soon as nothing of it shows any more.
    static void DestroyWhenGone(Object& object);
    // That of a hidden object whose picture is still fading, or null.
    static Transition* Leaving(const Object& object);
    // Paints that picture.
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
    // From 0 while nothing shows to 1 when it is there.
    float Progress() const;
    float TimeLeft() const { return mOpens ? (1 - Progress()) * openTime : Progress() * closeTime; }
    void Turn(bool opens);
    static Task<> Sound(Transition* self);
    static Task<> DestroyLater(Transition* self);

    bool mOpens = false;
    // When it last began to come or go, and how far it was then.
    double mTurned = 0;
    float mProgress = 0;
    Picture mAfterimage{*this};
};

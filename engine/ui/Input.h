// Brings presses, the wheel, keys and typed text to the elements of screens. They come from the window, or from a Hand
// that plays in its place; both are handled alike. Pointer.h explains which element gets a press.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/observe/Event.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"

class Device;
union SDL_Event;

// The keys that edit a text.
enum class EditKey { Left, Right, Home, End, Backspace, Delete, Enter, SelectAll, Copy, Cut, Paste };

// Implemented by components that take typed text while they have the focus.
class TextTarget {
public:
    virtual ~TextTarget() = default;
    virtual void OnType(const std::string& text) = 0;
    // The input method's unfinished text, such as the letters of a Korean syllable; empty when composing has ended.
    virtual void OnCompose(const std::string& text) = 0;
    // `select` while shift is held.
    virtual void OnKey(EditKey key, bool select) = 0;
    virtual void OnFocus(bool has) = 0;
};

class Input {
public:
    Input();
    ~Input();
    static Input& I();

    // ---- For the game ----

    // Whether a finger or the mouse button is down.
    bool IsHeld() const { return !mHeld.empty(); }
    // Where the pointer is or was last, in pixels from the lower left corner.
    Vec2 Position() const { return mPosition; }
    // The fingers that are down, in the order in which they came.
    std::vector<PointerEvent> Presses() const;
    // Cancels the presses that began on this object or inside it. A list around it can still be dragged.
    static void TakeBackPresses(const Object& object);
    // The back key of the device or the keyboard. A text field that is being edited uses it first.
    Event<void()> back;
    // Raised for every press, whichever element takes it. Used for touch effects and to detect an idle player.
    Event<void(const PointerEvent&)> pressed;
    // A letter key, in lower case, while no text is edited: for the tools of developers.
    Event<void(char)> letter;

    // The second tap of a double tap comes within so many seconds. Where it would undo the first, it doesn't count.
    static constexpr double doubleTapTime = 0.4;

    // ---- What has just appeared can't be meant yet ----

    // Whether a press there would touch nothing, because something else lies under one of the player's last taps since a
    // moment ago, such as a screen that this tap has opened, or because a screen has just opened by itself.
    bool IsTooEarly(Vec2 pixel);
    // Call this when a screen opens, or when one goes that lay over buttons. Unless a touch or key has done that, it
    // surprises the player: for a moment, presses and the back key do nothing.
    void OnScreenOpened();
    // Notes what lies under the last taps. Call once a frame, after the layout.
    void WatchTaps();

    // ---- Text ----

    // Sends typed text to `field` from now on and opens a phone's keyboard. Null clears the focus.
    void SetFocus(Component* field);
    Component* Focus() const { return mFocus.Get(); }
    // Clears the focus if something covers the field by now, such as a popup. Call once a frame, after the layout.
    void LeaveCoveredField();
    // The device whose clipboard text fields use. Without one they don't copy or paste.
    Device* device = nullptr;

    // ---- What happens, in pixels from the lower left corner of the screen ----

    void Press(int id, Vec2 pixel);
    void Move(int id, Vec2 pixel);
    void Release(int id, Vec2 pixel);
    // Cancels all presses without a click, as when the window loses focus.
    void CancelAll();
    void Scroll(Vec2 pixel, float steps);
    void Type(const std::string& text);
    void Compose(const std::string& text);
    void Key(EditKey key, bool select = false);
    void Back();
    // Handles an SDL event for a screen of this size in pixels. Returns false if it isn't an input event.
    bool Take(const SDL_Event& event, Vec2 screen);

private:
    struct Held {
        PointerEvent event;
        Ref<Canvas> canvas;
        Ref<Object> touched;
        std::vector<Ref<Component>> takers;  // the components that receive the press; all on one object
        Ref<Component> dragger;
        bool drags = false;
    };

    // What takes the presses at some place, until it is hidden.
    struct Taker {
        Ref<Component> component;
        Life shown;
        bool goesBack = false;

        explicit Taker(const std::vector<Ref<Component>>& takers);
        bool IsStill(const Taker& before) const;
    };
    // The latest press on some spot that touched something or nothing, but wasn't too early.
    struct Tap {
        Vec2 position;
        double time;
        Taker touched;
        Taker under;  // what lies there now
        // When something else came to lie there; long ago while it is still what was touched.
        double changed;
    };

    static Object* Find(Vec2 pixel, Ref<Canvas>& canvas);
    static bool AreOnOneSpot(Vec2 tap, Vec2 pixel);
    void Note(const Tap& tap);
    static std::vector<Ref<Component>> TakersOf(Object* object);
    Held* FindHeld(int id);
    static void Advance(Held& held, Vec2 pixel);
    void BeginDrag(Held& held);
    void End(Held held, bool cancelled);
    int FingerOf(int64_t finger, bool lifts);
    bool TakeKey(const SDL_Event& event);

    std::vector<Held> mHeld;
    std::vector<Tap> mTaps;  // of the last second, since several fingers may take turns
    // When the player last touched the screen or pressed the back key, and when a screen last opened by itself, in real
    // seconds of the game's clock.
    double mLastUse = -1, mSurprised = -1;
    std::vector<std::optional<int64_t>> mFingers;  // the device's finger ids, indexed by our pointer id
    Vec2 mPosition;
    Ref<Component> mFocus;
};

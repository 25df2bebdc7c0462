/*
 * Turns SDL events and direct calls into presses, drags, clicks, scrolling and keys for the
 * components concerned. A press finds the uppermost object under it and keeps the components that
 * take it until release or cancellation; moving far enough can hand it to a dragger. Recent taps
 * are remembered, so that a press on a spot whose content has just changed touches nothing.
 * Handlers may remove components or start and end presses, so components are kept as Ref, and held
 * presses are copied or looked up again by id around such calls.
 */
#include "engine/ui/Input.h"

#include <SDL.h>

#include "engine/Common.h"
#include "engine/time/Clock.h"
#include "engine/ui/Button.h"

namespace {

// The Input built last; I() and TakeBackPresses go through it.
Input* running = nullptr;

// A finger never stays quite still: this far, in units of the canvas, it still taps.
constexpr float tapDistance = 12;
// Taps that are no further apart, in units of the canvas, are taps on the same spot.
constexpr float sameSpot = 40;
// Nobody sees something new, decides and presses in less time, in seconds. A finger that taps on and on needs longer to
// stop. The hand that is about to press elsewhere stops sooner.
constexpr double moment = 0.35, momentToStop = 0.7, momentElsewhere = 0.25;
// So far back that no waiting time added to it reaches the present: a tap with this time of change
// delays nothing.
constexpr double longAgo = -1e9;

// Null for a component that is gone, disabled or inactive. As Tell asks here before each call, a
// component disabled during a press hears neither its release nor its cancellation.
PointerTarget* TargetOf(Component* component) {
    return component && component->IsEnabled() && component->IsActive() ? dynamic_cast<PointerTarget*>(component)
                                                                        : nullptr;
}

// Calls a handler of the component, if it still takes presses. Its exception ends it alone.
template <class Call>
void Tell(const Ref<Component>& component, Call call) {
    PointerTarget* target = TargetOf(component.Get());
    if (!target) return;
    try {
        call(*target);
    } catch (...) {
        LogFailure(component ? component->Path() : "an element that took a press");
    }
}

// Calls with every component that takes presses, from the object upwards, until the call answers true.
template <class Call>
void Upwards(Object* object, Call call) {
    // Collected before the first call, since a handler may change the tree that is being climbed.
    // A handler that throws leaves `done` false, so the walk goes on above it.
    std::vector<Ref<Component>> components;
    for (; object; object = object->Parent()) {
        for (auto& component : object->Components()) {
            if (dynamic_cast<PointerTarget*>(component.get())) components.push_back(component.get());
        }
    }
    for (auto& component : components) {
        bool done = false;
        Tell(component, [&](PointerTarget& target) { done = call(target, *component); });
        if (done) return;
    }
}

// One enabled group that isn't interactable is enough, on the object or anywhere above; an
// interactable group further down doesn't lift the lock.
bool IsLocked(const Object* object) {
    for (; object; object = object->Parent()) {
        auto* group = object->Get<CanvasGroup>();
        if (group && group->IsEnabled() && !group->interactable) return true;
    }
    return false;
}

// Where an element stands, from the upper left corner: beside it, the window of the input method proposes characters.
SDL_Rect OnScreen(const Object& object) {
    auto* canvas = object.GetAbove<Canvas>();
    auto* rect = object.Get<RectTransform>();
    if (!canvas || !rect) return {};
    Rect area = rect->Area();
    Vec2 corner = canvas->ToScreen(object.WorldPlace() * Vec2{area.x, area.y + area.h});
    float scale = canvas->PixelsPerUnit();
    // Canvas pixels count from the bottom, SDL's from the top: on a screen 800 high, an upper edge
    // at 700 becomes 100.
    return {int(corner.x), int(canvas->Screen().y - corner.y), int(area.w * scale), int(area.h * scale)};
}

TextTarget* TextTargetOf(Component* component) {
    return component ? dynamic_cast<TextTarget*>(component) : nullptr;
}

}  // namespace

Input::Input() {
    running = this;
}
Input::~Input() {
    // If another Input has been built since, it must stay reachable.
    if (running == this) running = nullptr;
}
Input& Input::I() {
    if (!running) throw std::logic_error("nothing takes input");
    return *running;
}

// ---- Pointers ----

Object* Input::Find(Vec2 pixel, Ref<Canvas>& canvas) {
    // The last canvas lies uppermost, so the search runs backwards. If nothing is hit, `canvas` is
    // left at the lowest one shown, which still gives callers a scale.
    auto canvases = Canvas::Shown();
    for (size_t i = canvases.size(); i-- > 0;) {
        canvas = canvases[i];
        if (Object* hit = canvas->Hit(pixel)) return hit;
    }
    return nullptr;
}

// The pointer leads into mHeld and holds only until a press is added or removed. Look it up again
// after calling handlers.
Input::Held* Input::FindHeld(int id) {
    auto found = std::find_if(mHeld.begin(), mHeld.end(), [&](auto& held) { return held.event.id == id; });
    return found == mHeld.end() ? nullptr : &*found;
}

void Input::Advance(Held& held, Vec2 pixel) {
    // The differences must be taken before the old position and point are overwritten. They cover
    // the way since the last event, not since the press.
    held.event.moved = pixel - held.event.position;
    held.event.position = pixel;
    if (!held.canvas) return;
    Vec2 point = held.canvas->FromScreen(pixel);
    held.event.movedPoint = point - held.event.point;
    held.event.point = point;
}

// The components that take a press on this object; all belong to one object.
std::vector<Ref<Component>> Input::TakersOf(Object* object) {
    std::vector<Ref<Component>> takers;
    if (!object || IsLocked(object)) return takers;
    // Answering true ends the walk. That happens at the first component of another object once a
    // taker is known, so the nearest object with takers wins and its parents get nothing.
    Upwards(object, [&](PointerTarget& target, Component& component) {
        if (!takers.empty() && &takers.front()->Host() != &component.Host()) return true;
        if (target.TakesPresses()) takers.push_back(&component);
        return false;
    });
    return takers;
}

Input::Taker::Taker(const std::vector<Ref<Component>>& takers) {
    if (takers.empty()) return;
    component = takers.front();
    shown = component->shown.GetLife();
    auto* button = dynamic_cast<Button*>(component.Get());
    goesBack = button && button->goesBack;
}

bool Input::Taker::IsStill(const Taker& before) const {
    // Two empty takers count as the same. Otherwise the component must match and its earlier
    // showing must still go on.
    return component == before.component && (!component || before.shown.Goes());
}

void Input::WatchTaps() {
    for (auto& tap : mTaps) {
        Ref<Canvas> canvas;
        Taker under(TakersOf(Find(tap.position, canvas)));
        if (under.IsStill(tap.under)) continue;
        // If what was touched is back, the player knows it and needn't wait. Otherwise the time is
        // that of this look, not of the change itself, so a press that is the first to notice a
        // change comes too early.
        tap.changed = under.IsStill(tap.touched) ? longAgo : Clock::I().RealNow();
        tap.under = under;
    }
}

bool Input::IsTooEarly(Vec2 pixel) {
    double now = Clock::I().RealNow();
    // After a screen that opened unasked, presses are held off everywhere, not just near earlier
    // taps.
    if (now < mSurprised + momentElsewhere) return true;
    WatchTaps();
    // A finger at rest waits less than one still tapping. With a change at 10.0 s, a press at 10.4
    // s counts if the last use was at 9.9 s, but not if it was at 10.2 s: then it must wait until
    // 10.7 s.
    bool hasPaused = now > mLastUse + moment;
    return std::ranges::any_of(mTaps, [&](auto& tap) {
        // Who closes one screen after the other by their back arrows knows what comes.
        bool isExpected = tap.touched.goesBack && tap.under.goesBack;
        return AreOnOneSpot(tap.position, pixel) &&
               now < tap.changed + (hasPaused || isExpected ? moment : momentToStop);
    });
}

bool Input::AreOnOneSpot(Vec2 tap, Vec2 pixel) {
    Ref<Canvas> canvas;
    Find(pixel, canvas);
    // The distance grows with the scale of the canvas under the new pixel: at 2 pixels per unit,
    // 80 pixels are still one spot.
    return (pixel - tap).Length() <= sameSpot * (canvas ? canvas->PixelsPerUnit() : 1);
}

void Input::Note(const Tap& tap) {
    constexpr double memory = 1;
    // A tap is forgotten when both it and the last change under it are more than a second old, or
    // when the new one replaces it on the same spot.
    std::erase_if(mTaps, [&](auto& old) {
        return std::max(old.time, old.changed) < tap.time - memory || AreOnOneSpot(old.position, tap.position);
    });
    mTaps.push_back(tap);
}

void Input::OnScreenOpened() {
    double now = Clock::I().RealNow();
    // A screen that opens at the very time of the last use is taken as its result, and doesn't
    // surprise.
    if (now != mLastUse) mSurprised = now;
}

void Input::Press(int id, Vec2 pixel) {
    // An id is looked up by its first match, so a press still held under it must end before the
    // new one is stored.
    if (FindHeld(id)) Release(id, pixel);
    mPosition = pixel;
    Held held;
    held.event.id = id;
    held.event.position = held.event.pressedAt = pixel;
    Object* object = Find(pixel, held.canvas);
    if (held.canvas) held.event.point = held.canvas->FromScreen(pixel);
    // A press that comes too early is still held and announced, but touches nothing: it has no
    // takers and can't become a drag. Nor is it noted as a tap.
    if (IsTooEarly(pixel)) {
        object = nullptr;
    } else {
        held.touched = object;
        held.takers = TakersOf(object);
        Taker taker(held.takers);
        Note({pixel, Clock::I().RealNow(), taker, taker, longAgo});
    }
    // Only after IsTooEarly has read the old value; set before, no pause would ever be seen.
    mLastUse = Clock::I().RealNow();
    // The player looks elsewhere: what was being typed is done.
    if (mFocus && !(object && object->IsWithin(mFocus->Host()))) SetFocus(nullptr);
    // Stored before any handler runs, so that one which calls CancelAll finds this press too.
    mHeld.push_back(held);

    // From here on the local copy is used, since handlers may change mHeld.
    pressed(held.event);
    // Goes to the touched object and all above it, even if they don't take presses or are locked.
    Upwards(held.touched.Get(), [&](PointerTarget& target, Component&) {
        target.OnPressInside(held.event);
        return false;
    });
    // Whoever heard of it may have taken all presses back.
    if (!FindHeld(id)) return;
    for (auto& taker : held.takers) Tell(taker, [&](PointerTarget& target) { target.OnPointerDown(held.event); });
}

void Input::Move(int id, Vec2 pixel) {
    // Kept even when nothing is pressed, because the wheel scrolls at the last known position.
    mPosition = pixel;
    Held* found = FindHeld(id);
    if (!found || found->event.position == pixel) return;
    Advance(*found, pixel);
    // Comes before the move is passed on: takers that lose the press to the drag don't hear of
    // this move, and the dragger gets its first OnDrag right after OnBeginDrag.
    if (!found->drags) BeginDrag(*found);
    // Handlers may have pressed and released others.
    found = FindHeld(id);
    if (!found) return;
    Held held = *found;
    for (auto& taker : held.takers) Tell(taker, [&](PointerTarget& target) { target.OnPointerMove(held.event); });
    if (held.drags) Tell(held.dragger, [&](PointerTarget& target) { target.OnDrag(held.event); });
}

void Input::BeginDrag(Held& held) {
    float scale = held.canvas ? held.canvas->PixelsPerUnit() : 1;
    // Measured straight from where the press began, not along the way: at 2 pixels per unit a drag
    // needs 24 pixels.
    if ((held.event.position - held.event.pressedAt).Length() < tapDistance * scale) return;
    if (!held.touched || IsLocked(held.touched.Get())) return;
    Ref<Component> dragger;
    // The nearest component that wants the drag gets it. If none does, they are asked again at the
    // next move.
    Upwards(held.touched.Get(), [&](PointerTarget& target, Component& component) {
        if (!target.TakesDrag(held.event)) return false;
        dragger = &component;
        return true;
    });
    if (!dragger) return;
    // `held` lies in mHeld, which the handlers below may change. All that is needed from it is
    // therefore set or copied before they are called.
    held.drags = true;
    held.dragger = dragger;
    PointerEvent event = held.event;
    std::vector<Ref<Component>> cancelled;
    // A button inside a list loses its press when the list starts to scroll. Takers on the
    // dragger's own object keep theirs, but get no click at the end.
    if (!held.takers.empty() && held.takers.front() && &held.takers.front()->Host() != &dragger->Host()) {
        cancelled = std::exchange(held.takers, {});
    }
    for (auto& taker : cancelled) Tell(taker, [&](PointerTarget& target) { target.OnPointerCancel(event); });
    Tell(dragger, [&](PointerTarget& target) { target.OnBeginDrag(event); });
}

void Input::Release(int id, Vec2 pixel) {
    Held* found = FindHeld(id);
    if (!found) return;
    mPosition = pixel;
    Advance(*found, pixel);
    Held held = *found;
    // Removed before End calls handlers, so that a CancelAll among them can't end this press a
    // second time.
    mHeld.erase(mHeld.begin() + (found - mHeld.data()));
    // After a drag the finger comes down on purpose, as when it scrolls a list further.
    if (held.drags) mTaps.clear();
    mLastUse = Clock::I().RealNow();
    End(held, false);
}

void Input::End(Held held, bool cancelled) {
    const PointerEvent& event = held.event;
    if (held.drags) Tell(held.dragger, [&](PointerTarget& target) { target.OnEndDrag(event); });
    bool clicks = false;
    // A click needs a press that never became a drag and a release over the taker's object or
    // something inside it. It is decided before the takers hear of the release, since they may
    // change what lies there.
    if (!cancelled && !held.drags && !held.takers.empty() && held.takers.front()) {
        Ref<Canvas> canvas;
        Object* hit = Find(event.position, canvas);
        clicks = hit && hit->IsWithin(held.takers.front()->Host());
    }
    for (auto& taker : held.takers) {
        Tell(taker,
             [&](PointerTarget& target) { cancelled ? target.OnPointerCancel(event) : target.OnPointerUp(event); });
        if (clicks) Tell(taker, [&](PointerTarget& target) { target.OnPointerClick(event); });
    }
}

void Input::CancelAll() {
    // The list is emptied first, so presses that handlers begin meanwhile are not cancelled and
    // don't disturb the loop.
    for (auto& held : std::exchange(mHeld, {})) End(held, true);
}

std::vector<PointerEvent> Input::Presses() const {
    std::vector<PointerEvent> presses;
    for (auto& held : mHeld) presses.push_back(held.event);
    return presses;
}

void Input::TakeBackPresses(const Object& object) {
    if (!running) return;
    // Goes through a copy and finds each press again by id, as the handlers called here may end
    // others.
    for (auto& event : running->Presses()) {
        Held* held = running->FindHeld(event.id);
        if (!held || held->takers.empty()) continue;
        auto& first = held->takers.front();
        if (!first || !first->Host().IsWithin(object)) continue;
        // Only the takers are dropped. The press itself stays held, so its release brings no
        // click, while a drag under way continues.
        for (auto& taker : std::exchange(held->takers, {}))
            Tell(taker, [&](PointerTarget& target) { target.OnPointerCancel(event); });
    }
}

void Input::Scroll(Vec2 pixel, float steps) {
    PointerEvent event;
    event.position = event.pressedAt = pixel;
    event.wheel = steps;
    Ref<Canvas> canvas;
    Object* hit = Find(pixel, canvas);
    if (!hit || IsLocked(hit)) return;
    event.point = canvas->FromScreen(pixel);
    // The player sees what he brings under the pointer.
    mTaps.clear();
    // The first component that answers true has used the wheel; those above it don't hear of it.
    Upwards(hit, [&](PointerTarget& target, Component&) { return target.OnScroll(event); });
}

// ---- Keys and texts ----

void Input::SetFocus(Component* field) {
    if (mFocus == field) return;
    // The new focus is in place before the old field is told, so a handler that asks for the focus
    // sees the new one.
    Ref<Component> before = std::exchange(mFocus, Ref<Component>(field));
    if (auto* target = TextTargetOf(before.Get())) target->OnFocus(false);
    auto* target = TextTargetOf(mFocus.Get());
    if (target) target->OnFocus(true);
    // Without a window there is no keyboard to open.
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
    // Drops characters that the input method has composed only halfway, so they don't end up in
    // the next field.
    SDL_ClearComposition();
    if (!target) return SDL_StopTextInput();
    SDL_Rect place = OnScreen(field->Host());
    // Set before text input starts, so that the input method knows from the outset where the field
    // is.
    SDL_SetTextInputRect(&place);
    SDL_StartTextInput();
}

void Input::LeaveCoveredField() {
    auto* canvas = mFocus ? mFocus->Host().GetAbove<Canvas>() : nullptr;
    // A field that is partly covered keeps the focus as long as some point of it can be touched;
    // one outside any canvas keeps it too.
    if (canvas && !canvas->TouchablePoint(mFocus->Host())) SetFocus(nullptr);
}

void Input::Type(const std::string& text) {
    if (auto* target = TextTargetOf(mFocus.Get())) target->OnType(text);
}
void Input::Compose(const std::string& text) {
    if (auto* target = TextTargetOf(mFocus.Get())) target->OnCompose(text);
}
void Input::Key(EditKey key, bool select) {
    if (auto* target = TextTargetOf(mFocus.Get())) target->OnKey(key, select);
}

void Input::Back() {
    // While a field has the focus, going back only leaves the field; it takes another call to
    // reach the screens.
    if (mFocus) return SetFocus(nullptr);
    mLastUse = Clock::I().RealNow();
    // Shortly after a screen has opened by itself the call is dropped, as it was meant for what
    // stood there before.
    if (mLastUse >= mSurprised + moment) back();
}

// ---- The window ----

int Input::FingerOf(int64_t finger, bool lifts) {
    // SDL's finger ids can be any number; here they become small ones that are used again. Fingers
    // 71 and 72 get 0 and 1; once 71 has lifted, the next new finger gets 0.
    auto known = std::find(mFingers.begin(), mFingers.end(), finger);
    if (known == mFingers.end()) {
        known = std::find(mFingers.begin(), mFingers.end(), std::nullopt);
        if (known == mFingers.end()) known = mFingers.emplace(known);
        *known = finger;
    }
    int id = int(known - mFingers.begin());
    // The place is freed, but its number is still returned, as the caller needs it for the
    // release.
    if (lifts) known->reset();
    return id;
}

bool Input::Take(const SDL_Event& event, Vec2 screen) {
    // The mouse counts in points of the window, which are larger than pixels on fine displays.
    auto pixel = [&](uint32_t windowId, int x, int y) {
        int width = int(screen.x), height = int(screen.y);
        if (SDL_Window* window = SDL_GetWindowFromID(windowId)) SDL_GetWindowSize(window, &width, &height);
        // Aims at the middle of the point and turns y upwards. In a window of 400 by 300 points on
        // 800 by 600 pixels, the point 10, 0 becomes the pixel 21, 599.
        return Vec2{(float(x) + 0.5f) * screen.x / float(std::max(width, 1)),
                    screen.y - (float(y) + 0.5f) * screen.y / float(std::max(height, 1))};
    };
    // SDL gives fingers as parts of the window from 0 to 1, counted from the top.
    auto touch = [&] { return Vec2{event.tfinger.x * screen.x, (1 - event.tfinger.y) * screen.y}; };
    // Fingers come as a mouse too; once is enough.
    switch (event.type) {
        case SDL_MOUSEBUTTONDOWN:
            // Answers true even when ignored, so the caller doesn't take the event for an unused
            // one.
            if (event.button.which == SDL_TOUCH_MOUSEID || event.button.button != SDL_BUTTON_LEFT) return true;
            Press(0, pixel(event.button.windowID, event.button.x, event.button.y));
            return true;
        case SDL_MOUSEMOTION:
            if (event.motion.which == SDL_TOUCH_MOUSEID) return true;
            Move(0, pixel(event.motion.windowID, event.motion.x, event.motion.y));
            return true;
        case SDL_MOUSEBUTTONUP:
            if (event.button.which == SDL_TOUCH_MOUSEID || event.button.button != SDL_BUTTON_LEFT) return true;
            Release(0, pixel(event.button.windowID, event.button.x, event.button.y));
            return true;
        case SDL_MOUSEWHEEL:
            Scroll(mPosition, event.wheel.preciseY);
            return true;
        case SDL_FINGERDOWN:
            Press(FingerOf(event.tfinger.fingerId, false), touch());
            return true;
        case SDL_FINGERMOTION:
            Move(FingerOf(event.tfinger.fingerId, false), touch());
            return true;
        case SDL_FINGERUP:
            Release(FingerOf(event.tfinger.fingerId, true), touch());
            return true;
        case SDL_TEXTINPUT:
            Type(event.text.text);
            return true;
        case SDL_TEXTEDITING:
            Compose(event.edit.text);
            return true;
        case SDL_WINDOWEVENT:
            // The release may go to another window, so what is held is cancelled and clicks
            // nothing. False leaves the event to the caller as well.
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) CancelAll();
            return false;
        case SDL_KEYDOWN:
            return TakeKey(event);
        default:
            return false;
    }
}

bool Input::TakeKey(const SDL_Event& event) {
    struct Binding {
        int key;
        bool control;
        EditKey means;
    };
    static constexpr Binding bindings[] = {
        {SDLK_LEFT, false, EditKey::Left},
        {SDLK_RIGHT, false, EditKey::Right},
        {SDLK_HOME, false, EditKey::Home},
        {SDLK_END, false, EditKey::End},
        {SDLK_BACKSPACE, false, EditKey::Backspace},
        {SDLK_DELETE, false, EditKey::Delete},
        {SDLK_RETURN, false, EditKey::Enter},
        {SDLK_KP_ENTER, false, EditKey::Enter},
        {SDLK_a, true, EditKey::SelectAll},
        {SDLK_c, true, EditKey::Copy},
        {SDLK_x, true, EditKey::Cut},
        {SDLK_v, true, EditKey::Paste},
    };
    int key = event.key.keysym.sym, held = event.key.keysym.mod;
    if (key == SDLK_ESCAPE || key == SDLK_AC_BACK) {
        // A key held down goes back once, not through one screen after the other.
        if (!event.key.repeat) Back();
        return true;
    }
    for (auto& binding : bindings) {
        // The modifier must match both ways: Control with an arrow is not bound here, and a plain
        // "a" passes through, to arrive as text by SDL_TEXTINPUT. KMOD_GUI is the Command key on a
        // Mac.
        if (binding.key != key || binding.control != bool(held & (KMOD_CTRL | KMOD_GUI))) continue;
        Key(binding.means, held & KMOD_SHIFT);
        return true;
    }
    // SDL's codes for these keys equal their ASCII letters. With a field in focus they belong to
    // the text, so they are reported only without one.
    if (!mFocus && !event.key.repeat && key >= SDLK_a && key <= SDLK_z) letter(char(key));
    return false;
}

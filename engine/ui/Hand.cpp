/*
 * Plays a single finger by feeding presses, moves and releases into Input. A name becomes a pixel
 * by walking the shown canvases from the uppermost down, and the gestures then wait as coroutines,
 * so frames go on between press and release. Because they share one finger id, a gesture started
 * during another ends the first one's press.
 */
#include "engine/ui/Hand.h"

#include "engine/Common.h"
#include "engine/time/Clock.h"
#include "engine/ui/Input.h"

namespace {

constexpr int finger = 0;

std::optional<Vec2> FindBelow(Canvas& canvas, const Object& object, std::string_view name) {
    if (!object.IsActive()) return {};
    // A match that can't be touched doesn't end the search: its children and the remaining
    // siblings are still tried.
    if (Hand::IsCalled(object, name)) {
        if (auto pixel = canvas.TouchablePoint(object)) return pixel;
    }
    for (auto& child : object.Children()) {
        if (auto pixel = FindBelow(canvas, *child, name)) return pixel;
    }
    return {};
}

void CollectShown(Object& object, std::string_view name, std::vector<Object*>& found) {
    if (!object.IsActive()) return;
    if (Hand::IsCalled(object, name) && object.Get<RectTransform>()) found.push_back(&object);
    for (auto& child : object.Children()) CollectShown(*child, name, found);
}

}  // namespace

// Whether the object is called like the last word of the path, and stands inside what the others name.
bool Hand::IsCalled(const Object& object, std::string_view path) {
    // Works from the last word back. For "a/b/c" the object must be called c, something above it
    // b, and something above that a; levels in between may be skipped.
    size_t slash = path.rfind('/');
    if (object.name != path.substr(slash == path.npos ? 0 : slash + 1)) return false;
    if (slash == path.npos) return true;
    for (const Object* above = object.Parent(); above; above = above->Parent()) {
        if (IsCalled(*above, path.substr(0, slash))) return true;
    }
    return false;
}

std::vector<Object*> Hand::Shown(std::string_view name) {
    std::vector<Object*> found;
    auto canvases = Canvas::Shown();
    for (size_t i = canvases.size(); i-- > 0;) CollectShown(canvases[i]->Host(), name, found);
    return found;
}

Object* Hand::At(Vec2 pixel) {
    auto canvases = Canvas::Shown();
    for (size_t i = canvases.size(); i-- > 0;) {
        if (Object* hit = canvases[i]->Hit(pixel)) return hit;
    }
    return nullptr;
}

std::optional<Vec2> Hand::Find(std::string_view name) {
    auto canvases = Canvas::Shown();
    for (size_t i = canvases.size(); i-- > 0;) {
        if (auto pixel = FindBelow(*canvases[i], canvases[i]->Host(), name)) return pixel;
    }
    return {};
}

// A patient hand sees what is there before it touches it.
static Task<> Look(Vec2 pixel) {
    while (Input::I().IsTooEarly(pixel)) co_await NextFrame();
}

Task<> Hand::Touch(Vec2 pixel, float seconds, Vec2 by) {
    // Input drops a press that comes too early, so wait until this spot accepts one.
    co_await Look(pixel);
    Input::I().Press(finger, pixel);
    double start = Clock::I().RealNow();
    for (float part = 0; part < 1;) {
        co_await NextFrame();
        // After 0.05 of 0.2 seconds, part is 0.25. The lower bound keeps a duration of zero from
        // dividing by zero.
        part = std::min(1.f, float(Clock::I().RealNow() - start) / std::max(seconds, 0.01f));
        Input::I().Move(finger, pixel + by * part);
    }
    Input::I().Release(finger, pixel + by);
}

Task<bool> Hand::Tap(std::string name) {
    return Hold(std::move(name), 0.05f);
}

Task<bool> Hand::Hold(std::string name, float seconds) {
    auto pixel = Find(name);
    if (!pixel) co_return false;
    co_await Look(*pixel);
    Input::I().Press(finger, *pixel);
    co_await RealDelay(seconds * 1000);
    Input::I().Release(finger, *pixel);
    co_return true;
}

Task<bool> Hand::Drag(std::string name, Vec2 by, float seconds) {
    auto from = Find(name);
    if (!from) co_return false;
    co_await Touch(*from, seconds, by);
    co_return true;
}

Task<bool> Hand::Type(std::string name, std::string text) {
    bool touched = co_await Tap(std::move(name));
    // What was tapped may take no text; without a focus the keys would go nowhere.
    if (!touched || !Input::I().Focus()) co_return false;
    // With everything selected, the typed text replaces the old one.
    Input::I().Key(EditKey::SelectAll);
    Input::I().Type(text);
    co_return true;
}

void Hand::Back() {
    Input::I().Back();
}

#include "engine/ui/Canvas.h"

#include "engine/Common.h"
#include "engine/draw/Painter.h"

namespace {
std::vector<Canvas*>& Loaded() {
    static std::vector<Canvas*> canvases;
    return canvases;
}
}  // namespace

std::vector<Canvas*> Canvas::Shown() {
    auto canvases = Loaded();
    std::stable_sort(canvases.begin(), canvases.end(), [](auto* a, auto* b) { return a->order < b->order; });
    return canvases;
}

void Canvas::ArrangeAll(Vec2 screen) {
    for (Canvas* canvas : Shown()) canvas->Arrange(screen);
}
void Canvas::PaintAll(Renderer& renderer) {
    for (Canvas* canvas : Shown()) canvas->Paint(renderer);
}

void Canvas::OnShow() {
    Loaded().push_back(this);
}
void Canvas::OnHide() {
    std::erase(Loaded(), this);
}

void Canvas::Arrange(Vec2 screen) {
    mScreen = screen;
    mLayout.Arrange(Host(), Size());
}

void Canvas::Paint(Renderer& renderer) {
    Painter painter(renderer, View());
    mLayout.Paint(Host(), painter);
}

Object* Canvas::Hit(Vec2 pixel) {
    return mLayout.Hit(Host(), FromScreen(pixel));
}

// Tries the middle first, then points nearer to the corners.
std::optional<Vec2> Canvas::TouchablePoint(const Object& object) {
    auto* rect = object.Get<RectTransform>();
    if (!rect) return {};
    Rect area = rect->Area();
    // An element without a size has no place yet: it has appeared in this very frame.
    bool isLaidOut = area.w > 0 && area.h > 0;
    for (Vec2 part : {Vec2{0.5f, 0.5f}, {0.2f, 0.2f}, {0.8f, 0.8f}, {0.2f, 0.8f}, {0.8f, 0.2f}}) {
        Vec2 pixel = ToScreen(object.WorldPlace() * Vec2{area.x + area.w * part.x, area.y + area.h * part.y});
        for (Canvas* above : Shown()) {
            if (above->order > order && above->Hit(pixel)) return {};
        }
        Object* hit = Hit(pixel);
        // A text lets presses through to the button that it stands on.
        if (hit && (hit->IsWithin(object) || (isLaidOut && object.IsWithin(*hit)))) return pixel;
    }
    return {};
}

Affine Canvas::View() const {
    float scale = PixelsPerUnit();
    return Affine{scale, 0, 0, scale, mScreen.x / 2, mScreen.y / 2} * Host().WorldPlace().Inverse();
}

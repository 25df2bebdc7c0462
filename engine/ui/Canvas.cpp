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

Affine Canvas::View() const {
    float scale = PixelsPerUnit();
    return Affine{scale, 0, 0, scale, mScreen.x / 2, mScreen.y / 2} * Host().WorldPlace().Inverse();
}

/*
 * Turns a camera's viewport, size and place in the world into a window in pixels, a view transform
 * and a visible area, and paints the world through them. These are worked out anew at each call,
 * so they follow the screen's size and the host's position. Shown cameras share one list, and
 * hiding the last hands its role to the one shown before it.
 */
#include "engine/draw/Camera.h"

#include "engine/Engine.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/WorldDrawable.h"

namespace {
std::vector<Camera*> shownCameras;
}

Camera* Camera::Main() {
    return shownCameras.empty() ? nullptr : shownCameras.back();
}
void Camera::OnShow() {
    shownCameras.push_back(this);
}
void Camera::OnHide() {
    std::erase(shownCameras, this);
}

Rect Camera::Window() const {
    Vec2 screen = Engine::I().renderer->Size();
    return {viewport.x * screen.x, viewport.y * screen.y, viewport.w * screen.x, viewport.h * screen.y};
}

Affine Camera::View() const {
    Rect window = Window();
    // The height alone sets the scale: 600 pixels and size 5 give 60 pixels per unit.
    float scale = window.h / (2 * size);
    Vec2 middle = window.Center(), position = Host().WorldPosition();
    return {scale, 0, 0, scale, middle.x - position.x * scale, middle.y - position.y * scale};
}

Rect Camera::Sight() const {
    Rect window = Window();
    float height = 2 * size, width = window.h > 0 ? height * window.w / window.h : 0;
    Vec2 position = Host().WorldPosition();
    return {position.x - width / 2, position.y - height / 2, width, height};
}

bool Camera::Sees(Rect area) const {
    Rect sight = Sight();
    // Areas that merely touch an edge don't count as seen.
    return area.x < sight.x + sight.w && area.x + area.w > sight.x && area.y < sight.y + sight.h &&
           area.y + area.h > sight.y;
}

void Camera::Draw(Renderer& renderer) const {
    Rect window = Window();
    renderer.PushClip(window);
    renderer.Fill({window.w, 0, 0, window.h, window.x, window.y}, background);
    Painter painter(renderer, View());
    PaintWorld(painter);
    renderer.PopClip();
}

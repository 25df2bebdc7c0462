/*
 * Makes the renderer without a window a software one, owned by the caller.
 */
#include "engine/draw/Renderer.h"

#include "engine/draw/SoftwareRenderer.h"

std::unique_ptr<Renderer> Renderer::OpenHidden(int width, int height) {
    return std::make_unique<SoftwareRenderer>(width, height);
}

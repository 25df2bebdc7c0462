#include "engine/ui/WorldCanvas.h"

void WorldCanvas::Paint(Painter& painter) {
    mLayout.Arrange(Host(), {});
    // Texts are made for the size at which they stand here, rounded up to one of few: a camera that zooms would else
    // have all their letters drawn anew in every frame.
    constexpr float sizesPerDoubling = 4;
    float fineness = painter.pixelsPerUnit * Painter::ScaleOf(Host().WorldPlace());
    fineness = std::exp2(std::ceil(std::log2(fineness) * sizesPerDoubling - 0.01f) / sizesPerDoubling);
    Painter own(painter.renderer, painter.view, fineness);
    own.tint = painter.tint, own.grey = painter.grey, own.additive = painter.additive;
    mLayout.Paint(Host(), own);
}

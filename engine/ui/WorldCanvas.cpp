#include "engine/ui/WorldCanvas.h"

void WorldCanvas::Paint(Painter& painter) {
    mLayout.Arrange(Host(), {});
    // Texts are made for the size at which they stand here.
    float scale = Painter::ScaleOf(Host().WorldPlace());
    Painter own(painter.renderer, painter.view, painter.pixelsPerUnit * scale);
    own.tint = painter.tint, own.grey = painter.grey, own.additive = painter.additive;
    mLayout.Paint(Host(), own);
}

/*
 * Paints a sprite at its host's place, mirrored by negating the axes of the matrix.
 */
#include "engine/draw/SpriteRenderer.h"

void SpriteRenderer::Paint(Painter& painter) {
    if (!sprite) return;
    Affine place = Host().WorldPlace();
    if (flipX) place.a = -place.a, place.b = -place.b;
    if (flipY) place.c = -place.c, place.d = -place.d;
    // A copy, so that grey and additive don't stay set for what is painted next.
    Painter own = painter;
    own.grey |= grey, own.additive |= additive;
    own.Draw(*sprite, place, color, flash);
}

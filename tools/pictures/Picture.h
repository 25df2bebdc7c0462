// Pictures described in text. A definition (see SourceText) names signs of the emoji font and forms, from back to
// front, joined by +, each followed by what is done to it:
//
//     hero_body = 👕 tint #7fc8ff at 0,-20 scale 0.8 + 🗡 at 30,10 turn -30
//     window 96x96 slice 32 = box corner 24 fill #3a3f8f..#20235a border 4 gold
//
// options   96x96  slice 32 (left,bottom,right,top: the edges that keep their size)  pivot 0.5,0  ppu 100
//           center 0,40  zoom 2 (which part of the drawing the picture shows, and how large)
// forms     box 80x40  circle 60  star 5 60  polygon 6 60  rays 12  stripes 8  dots 12; the size may be left out
// place     at 30,10  turn 45  scale 0.8  mirror
// colour    fill a..b (top to bottom)  tint red 0.5  gray 1  alpha 0.5
// edge      corner 12  hollow 4  soft 10  border 4 a..b  outline 4 a  glow 12 a  inner 10 a  bevel 6 0.4  gloss 0.3
//           shadow 0,-4 6 a
// earlier   inside (only where something is drawn already)  cut (takes that away)
#pragma once

#include <array>

#include "tools/ContentTree.h"
#include "tools/SourceText.h"
#include "tools/pictures/LayerPainter.h"

struct Picture {
    std::string name;
    Pixels pixels;
    // The same with twice as many pixels on each side, for large screens; empty where that would show no more.
    Pixels fine;
    Vec2 pivot{0.5f, 0.5f};
    // Left, bottom, right, top.
    std::array<int, 4> slice{};
    float pixelsPerUnit = 100;
};

// Draws what a definition describes; throws ContentError.
Picture DrawPicture(Definition definition);
// Loads a ready-made picture file. If it replaces a definition, that definition's options still apply; a picture with a
// higher resolution than defined keeps the defined size on the screen.
Picture TakePicture(const ContentFile& file, const Definition* definition);

// Packs the pictures of a folder onto small pages, so that a screen unpacks little more than it shows.
#pragma once

#include "tools/pictures/Picture.h"

struct Atlas {
    std::vector<Pixels> pages;
    // The index as JSON:
    //
    //     {"pages":["NAME_0.page"],
    //      "sprites":{"icon_gold":{"page":0,"x":1,"y":1,"w":128,"h":128,"pivotX":0.5,"pivotY":0.5,
    //                              "left":0,"bottom":0,"right":0,"top":0,"pixelsPerUnit":100}}}
    //
    // x and y count from the upper left corner of the page, the pivot from the lower left one of the sprite; left,
    // bottom, right and top are the edges that keep their size when the sprite is stretched. "finePage", "fineX"
    // and "fineY" follow for a sprite that has a double-resolution version. Those have pages of their own, which small
    // screens never read.
    std::string index;
};

// `name` is that of the files of the atlas, without extension.
Atlas PackAtlas(const std::string& name, const std::vector<const Picture*>& pictures);

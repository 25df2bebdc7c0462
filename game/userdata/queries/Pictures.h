// Loads the pictures whose names end in a number. A missing one gives the picture that says so.
#pragma once

#include <string_view>

#include "engine/draw/Sprite.h"

// By its whole path up to the number.
SpritePtr LoadPicture(std::string_view path, int64_t number);
// One of the icons that all screens share, by its path among them.
SpritePtr LoadIcon(std::string_view name, int64_t number);
// The picture that stands for a missing one.
SpritePtr NoPicture();

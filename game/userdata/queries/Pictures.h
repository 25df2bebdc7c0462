// Loads the pictures whose names end in a number. A missing one gives a placeholder.
#pragma once

#include <string_view>

#include "engine/draw/Sprite.h"

// `path` is the whole asset path without the number.
SpritePtr LoadPicture(std::string_view path, int64_t number);
// Loads one of the shared icons. `name` is relative to the icon folder.
SpritePtr LoadIcon(std::string_view name, int64_t number);
// The picture that stands for a missing one.
SpritePtr NoPicture();

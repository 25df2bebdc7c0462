// How a page of an atlas is stored: its width and height in four bytes each, the lowest first, and then its pixels
// compressed with Zstandard. That is as small as a PNG and unpacks several times as fast, so a page can be unpacked in
// the frame that first shows it.
#pragma once

#include <string>
#include <string_view>

#include "engine/draw/Pixels.h"

// Equal pixels give equal bytes.
std::string EncodePage(const Pixels& pixels);
// Throws std::runtime_error when the bytes are no page.
Pixels DecodePage(std::string_view file);

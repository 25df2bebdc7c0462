// Colour emoji. Many are written as several characters (a flag, a family, a hand with the tone of its skin), which
// together form one "sign" (a grapheme cluster): a caret steps over all of them, and a text is never cut between them.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "engine/draw/Pixels.h"

// Where the sign that begins at this character ends. An ordinary letter is a sign of one character.
size_t SignEnd(std::u32string_view text, size_t begin);
// Where the sign that contains this character begins. An index past the end gives the end of the text.
size_t SignBegin(std::u32string_view text, size_t character);

// The font that holds a picture for each emoji.
class EmojiFace {
public:
    // Throws std::runtime_error when the file is no such font.
    explicit EmojiFace(const std::string& path);
    ~EmojiFace();

    // The glyph that shows all these characters as one; 0 when there is none.
    uint16_t IndexOf(std::u32string_view sign) const;
    // The glyph's picture, in the font's only size; empty for a blank.
    Pixels Picture(uint16_t index) const;

private:
    struct Handles;
    std::unique_ptr<Handles> mHandles;
};

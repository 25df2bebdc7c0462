// A text with its tags read: the characters that show, and how each of them looks. Everything after this step counts
// characters, never bytes or tags.
//
//   <color=green>  <color=#RRGGBB>  <color=#RRGGBBAA>  </color>
//   <size=120%> (of the text's own size)  <size=24>  </size>
//   <b>  </b>   <link="id">  </link>   <br>
//   <sprite=theme/badge> (the picture of this asset path, as high as the line)
//   <noparse>  </noparse>
//
// Tags nest. One that isn't known, or whose value makes no sense, shows as it is written.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/Sprite.h"
#include "engine/math/Math.h"

struct TextFormat {
    Color color;
    float size = 24;
    bool bold = false;
    int link = -1;     // index into RichText::links
    int picture = -1;  // index into RichText::pictures; shown in place of the character

    bool operator==(const TextFormat&) const = default;
};

struct RichText {
    std::u32string characters;        // a line break is '\n'
    std::vector<uint32_t> formatOf;   // for each character, an index into `formats`
    std::vector<TextFormat> formats;  // at least one
    std::vector<std::string> links;
    std::vector<SpritePtr> pictures;

    // Parses the tags. `base` is the format of the text outside any tag.
    static RichText WithTags(std::string_view text, const TextFormat& base);
    // Takes every character as it is, for what players write.
    static RichText AsWritten(std::string_view text, const TextFormat& base);

    const TextFormat& FormatOf(size_t character) const { return formats[formatOf[character]]; }
};

// Texts travel as UTF-8 and are counted, cut and drawn as characters. Broken bytes become the replacement character,
// one for each sequence that can't be read, so that nothing a player or a server sends can stop the game.
#pragma once

#include <string>
#include <string_view>

constexpr char32_t replacementCharacter = 0xFFFD;

std::u32string FromUtf8(std::string_view bytes);
std::string ToUtf8(std::u32string_view characters);

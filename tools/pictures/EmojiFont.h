// The colour-emoji font, whose glyphs ("signs") nearly all pictures are made from.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/draw/Emoji.h"

struct Sign {
    Pixels pixels;
    // For each pixel how far it is from the sign's edge, negative inside, with `Margin` pixels around the picture:
    // outlines and glows go by it.
    std::vector<float> distance;
    static constexpr int Margin = 32;
    // How bright the sign is on average, from 0 to 1.
    float brightness = 0;
};

class EmojiFont {
public:
    // Opens the font; throws std::runtime_error when it isn't installed.
    EmojiFont();
    EmojiFont(const EmojiFont&) = delete;
    EmojiFont& operator=(const EmojiFont&) = delete;

    // The picture of a sign; a sign may be several characters that the font joins (👨‍🚀). Nothing when the font has
    // no single picture for the text.
    std::shared_ptr<const Sign> Find(const std::string& text);

    // Every thread has a font of its own, since the font library's objects can't be shared.
    static EmojiFont& OfThisThread();

private:
    std::shared_ptr<const Sign> Load(const std::string& text);

    EmojiFace mFace;
    std::map<std::string, std::shared_ptr<const Sign>> mSigns;
};

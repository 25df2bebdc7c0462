/*
 * Turns anchors and edges into text and back. ToText writes plain numbers, which FromText reads
 * again, besides the shorter forms for writing by hand. Both FromText functions leave their target
 * unchanged when they return false.
 */
#include "engine/ui/RectTransform.h"

#include <fmt/format.h>

#include <sstream>

#include "engine/reflect/Letters.h"
#include "engine/reflect/Text.h"

namespace {

// The numbers of a text, at most `most` of them; none when anything else stands there.
std::vector<float> Numbers(std::string_view text, size_t most) {
    std::vector<float> numbers;
    while (!(text = Trimmed(text)).empty()) {
        std::string_view word = text.substr(0, text.find_first_of(" \t\r\n"));
        float number;
        // One number too many or one unreadable word empties the result, so callers need to check
        // only its size.
        if (numbers.size() == most || !ReadText(word, number)) return {};
        numbers.push_back(number);
        text.remove_prefix(word.size());
    }
    return numbers;
}

}  // namespace

std::string ToText(const Anchor& a) {
    return fmt::format("{} {} {} {} {} {}", a.min.x, a.min.y, a.max.x, a.max.y, a.pivot.x, a.pivot.y);
}

bool FromText(std::string_view text, Anchor& anchor) {
    if (auto n = Numbers(text, 6); n.size() == 6) {
        anchor = {{n[0], n[1]}, {n[2], n[3]}, {n[4], n[5]}};
        return true;
    }
    Anchor read;
    bool stretch = false, across = false, upright = false;
    std::istringstream words{std::string(text)};
    int count = 0;
    for (std::string word; words >> word; ++count) {
        // Sets all three points of one axis, so that "right" holds the element's right edge at the
        // parent's right edge.
        auto hold = [&](float Vec2::*axis, float at) { read.min.*axis = read.max.*axis = read.pivot.*axis = at; };
        if (word == "left" || word == "right") {
            hold(&Vec2::x, word == "left" ? 0 : 1), across = true;
        } else if (word == "top" || word == "bottom") {
            hold(&Vec2::y, word == "bottom" ? 0 : 1), upright = true;
        } else if (word == "stretch") {
            stretch = true;
        } else if (word != "center") {
            return false;
        }
    }
    if (count == 0) return false;
    // Applied after the loop, so the order of the words doesn't matter. "stretch top" spans x from
    // 0 to 1 and keeps y at 1, and "stretch" alone spans both. The pivot stays at 0.5 on a
    // stretched axis.
    if (stretch && !across) read.min.x = 0, read.max.x = 1;
    if (stretch && !upright) read.min.y = 0, read.max.y = 1;
    anchor = read;
    return true;
}

std::string ToText(const Edges& e) {
    return fmt::format("{} {} {} {}", e.left, e.bottom, e.right, e.top);
}

bool FromText(std::string_view text, Edges& edges) {
    auto n = Numbers(text, 4);
    if (n.size() == 1) {
        edges = Edges(n[0]);
    } else if (n.size() == 2) {
        edges = Edges(n[0], n[1]);
    } else if (n.size() == 4) {
        edges = Edges(n[0], n[1], n[2], n[3]);
    } else {
        return false;
    }
    return true;
}

/*
 * Turns vectors and colours into text and back. The two vector readers share ReadNumbers, while
 * colours are read as hex digits or looked up by name. Each FromText reads into locals and assigns
 * only at the end, so a failed read leaves the caller's value as it was.
 */
#include <fmt/format.h>

#include <charconv>

#include "engine/math/Math.h"
#include "engine/reflect/Letters.h"

namespace {

// Reads exactly this many numbers; false leaves them half read.
bool ReadNumbers(std::string_view text, float* numbers, int count) {
    for (int i = 0; i < count; ++i) {
        // Needed before each number, since from_chars doesn't skip white space.
        text = Trimmed(text);
        auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), numbers[i]);
        // from_chars also accepts "inf" and "nan", which are refused here.
        if (error != std::errc{} || !std::isfinite(numbers[i])) return false;
        text.remove_prefix(size_t(end - text.data()));
    }
    // Left-over text is a failure: "1 2 3" is no Vec2.
    return Trimmed(text).empty();
}

// Named colours are softer than pure ones, so that they read well on dark panels and on light ones.
constexpr std::pair<std::string_view, uint32_t> namedColors[] = {
    {"white", 0xFFFFFFFF},  {"black", 0x000000FF},  {"grey", 0x8C8C8CFF},      {"gray", 0x8C8C8CFF},
    {"red", 0xFF4B42FF},    {"green", 0x4FE04AFF},  {"blue", 0x4C93FFFF},      {"yellow", 0xFFE23DFF},
    {"orange", 0xFF9A2EFF}, {"purple", 0xB565FFFF}, {"lightblue", 0x9ADCFFFF},
};

}  // namespace

std::string ToText(const Vec2& value) {
    return fmt::format("{} {}", value.x, value.y);
}
bool FromText(std::string_view text, Vec2& value) {
    float numbers[2];
    if (!ReadNumbers(text, numbers, 2)) return false;
    value = {numbers[0], numbers[1]};
    return true;
}

std::string ToText(const Vec3& value) {
    return fmt::format("{} {} {}", value.x, value.y, value.z);
}
bool FromText(std::string_view text, Vec3& value) {
    float numbers[3];
    if (!ReadNumbers(text, numbers, 3)) return false;
    value = {numbers[0], numbers[1], numbers[2]};
    return true;
}

std::string ToText(const Color& value) {
    // Adding 0.5 rounds to the nearest step: 0.5 gives 127.5 + 0.5 = 128, written as 80.
    auto byte = [](float part) { return int(std::clamp(part, 0.f, 1.f) * 255 + 0.5f); };
    return fmt::format("#{:02X}{:02X}{:02X}{:02X}", byte(value.r), byte(value.g), byte(value.b), byte(value.a));
}
bool FromText(std::string_view text, Color& value) {
    uint32_t rgba = 0;
    bool known = false;
    if (text.starts_with('#') && (text.size() == 7 || text.size() == 9)) {
        auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), rgba, 16);
        // from_chars stops at the first character that is no hex digit, so "#12G456" is caught
        // only by comparing the end.
        known = error == std::errc{} && end == text.data() + text.size();
        // Six digits carry no alpha, so they move up and become opaque: FF0000 turns into
        // FF0000FF.
        if (text.size() == 7) rgba = rgba << 8 | 0xFF;
    }
    for (auto& [name, color] : namedColors) {
        // Case matters. Names aren't written back: "red" returns from ToText as "#FF4B42FF".
        if (text == name) rgba = color, known = true;
    }
    if (!known) return false;
    auto part = [&](int shift) { return float(rgba >> shift & 0xFF) / 255; };
    value = {part(24), part(16), part(8), part(0)};
    return true;
}

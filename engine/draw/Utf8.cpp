/*
 * Converts between UTF-8 and code points, in one pass each way. Decoding takes the length from the
 * first byte, gathers six bits from each following one, then checks the result. Encoding makes the
 * same range check before it writes.
 */
#include "engine/draw/Utf8.h"

namespace {

// How many bytes follow a first byte, and the smallest character that needs that many: a longer way of writing it is
// refused, since it can smuggle a character past a check.
struct Lead {
    int following;
    char32_t bits, smallest;
};

// A byte that can't begin a sequence yields the replacement character with nothing to follow,
// which passes the checks in FromUtf8 unchanged.
Lead ReadLead(unsigned char byte) {
    if (byte >= 0xC2 && byte < 0xE0) return {1, char32_t(byte & 0x1F), 0x80};
    if (byte >= 0xE0 && byte < 0xF0) return {2, char32_t(byte & 0x0F), 0x800};
    if (byte >= 0xF0 && byte < 0xF5) return {3, char32_t(byte & 0x07), 0x10000};
    return {0, replacementCharacter, 0};
}

bool IsCharacter(char32_t c) {
    return c < 0xD800 || (c > 0xDFFF && c <= 0x10FFFF);
}

}  // namespace

std::u32string FromUtf8(std::string_view bytes) {
    std::u32string characters;
    characters.reserve(bytes.size());
    for (size_t i = 0; i < bytes.size();) {
        unsigned char first = bytes[i++];
        if (first < 0x80) {
            characters += first;
            continue;
        }
        auto [following, c, smallest] = ReadLead(first);
        int read = 0;
        // Stops before a byte that doesn't continue the sequence, which is then read afresh: E2 82
        // 41 gives one replacement character and an A. E2 82 AC grows from 0x2 over 0x82 to
        // 0x20AC.
        for (; read < following && i < bytes.size() && (bytes[i] & 0xC0) == 0x80; ++read)
            c = c << 6 | (bytes[i++] & 0x3F);
        characters += read == following && c >= smallest && IsCharacter(c) ? c : replacementCharacter;
    }
    return characters;
}

std::string ToUtf8(std::u32string_view characters) {
    std::string bytes;
    bytes.reserve(characters.size() * 3);
    for (char32_t c : characters) {
        if (!IsCharacter(c)) c = replacementCharacter;
        if (c < 0x80) {
            bytes += char(c);
            continue;
        }
        int following = c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
        constexpr unsigned char marks[] = {0, 0xC0, 0xE0, 0xF0};
        // For 0x20AC two bytes follow: 0xE0 | 0x2 gives E2, then come 82 and AC.
        bytes += char(marks[following] | c >> (6 * following));
        while (following-- > 0) bytes += char(0x80 | (c >> (6 * following) & 0x3F));
    }
    return bytes;
}

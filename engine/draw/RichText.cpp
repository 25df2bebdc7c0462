/*
 * Turns tagged text into characters, each with an index into a list of formats. TagReader cuts the
 * text at '<': Show appends plain text in the format that the open tags add up to, SkipNoparse
 * takes literal passages, and Obey opens or closes a value or adds a character of its own. What
 * isn't understood stays in the text as written. AsWritten bypasses the reader and gives every
 * character the base format.
 */
#include "engine/draw/RichText.h"

#include <charconv>

#include "engine/draw/Utf8.h"

namespace {

template <class T>
std::optional<T> ReadNumber(std::string_view text) {
    T value{};
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // The number must fill the whole text: "12px" gives nothing.
    if (error != std::errc{} || end != text.data() + text.size()) return {};
    return value;
}

std::optional<Color> ReadColor(std::string_view text) {
    Color color;
    return FromText(text, color) ? std::optional(color) : std::nullopt;
}

std::optional<float> ReadSize(std::string_view text, float base) {
    bool relative = text.ends_with('%');
    if (relative) text.remove_suffix(1);
    auto number = ReadNumber<float>(text);
    // Written as a negation so that NaN fails too. The limit holds before the percentage is
    // applied: "150%" of a base of 20 is 30.
    if (!number || !(*number > 0 && *number <= 1000)) return {};
    return relative ? base * *number / 100 : *number;
}

// Walks the text once and keeps, for each kind of tag, the values that are open. Kinds don't have to close in the
// order in which they opened: translated texts mix them up.
class TagReader {
public:
    // Show compares with the last format, so the list must never be empty.
    TagReader(RichText& out, const TextFormat& base) : mOut(out), mBase(base) { out.formats = {base}; }

    void Read(std::string_view text) {
        while (!text.empty()) {
            size_t open = text.find('<');
            Show(text.substr(0, open));
            if (open == text.npos) return;
            text.remove_prefix(open);
            if (SkipNoparse(text)) continue;
            // A tag holds no other, so a text full of "<" is still read only once.
            size_t close = text.find_first_of("<>", 1);
            if (close != text.npos && text[close] == '>' && Obey(text.substr(1, close - 1))) {
                text.remove_prefix(close + 1);
            } else {
                // Only the "<" is taken as text here; what follows it is searched again. "1 < 2"
                // is shown in three pieces: "1 ", "<" and " 2".
                Show("<");
                text.remove_prefix(1);
            }
        }
    }

private:
    void Show(std::string_view part, int picture = -1) {
        if (part.empty()) return;
        std::u32string characters = FromUtf8(part);
        TextFormat format{mColors.empty() ? mBase.color : mColors.back(), mSizes.empty() ? mBase.size : mSizes.back(),
                          mBase.bold || mBold > 0, mLinks.empty() ? -1 : mLinks.back(), picture};
        if (mOut.formats.back() != format) mOut.formats.push_back(format);
        mOut.characters += characters;
        // Only the new characters get the index of the last format; earlier ones keep theirs.
        mOut.formatOf.resize(mOut.characters.size(), uint32_t(mOut.formats.size() - 1));
    }

    bool ShowPicture(std::string_view path) {
        SpritePtr sprite;
        if (!FromText(path, sprite) || !sprite) return false;
        mOut.pictures.push_back(std::move(sprite));
        // The picture takes up one character, U+FFFC, whose format holds its index.
        Show("\uFFFC", int(mOut.pictures.size()) - 1);
        return true;
    }

    // What a player wrote stands between these tags. It ends at the last closing tag, so that a player who writes the
    // closing tag himself doesn't get out.
    bool SkipNoparse(std::string_view& text) {
        constexpr std::string_view open = "<noparse>", close = "</noparse>";
        if (!text.starts_with(open)) return false;
        text.remove_prefix(open.size());
        size_t end = text.rfind(close);
        // Without a closing tag, everything up to the end is shown as written.
        Show(text.substr(0, end));
        text.remove_prefix(end == text.npos ? text.size() : end + close.size());
        return true;
    }

    // False means that the tag wasn't understood, and Read then shows it. Closing tags with
    // nothing open count as understood and vanish.
    bool Obey(std::string_view tag) {
        if (tag == "br" || tag == "b" || tag == "/b") {
            if (tag == "br") Show("\n");
            if (tag == "b") ++mBold;
            // A surplus closing tag leaves the count at 0, so the next opening one still makes the
            // text bold.
            if (tag == "/b") mBold = std::max(0, mBold - 1);
            return true;
        }
        if (tag == "/color") return Close(mColors);
        if (tag == "/size") return Close(mSizes);
        if (tag == "/link") return Close(mLinks);

        size_t equals = tag.find('=');
        if (equals == tag.npos) return false;
        std::string_view name = tag.substr(0, equals), value = tag.substr(equals + 1);
        if (value.size() >= 2 && value.front() == '"' && value.back() == '"') value = value.substr(1, value.size() - 2);
        if (name == "color") return Open(mColors, ReadColor(value));
        if (name == "size") return Open(mSizes, ReadSize(value, mBase.size));
        if (name == "sprite") return ShowPicture(value);
        if (name != "link") return false;
        mOut.links.emplace_back(value);
        // The format carries the position in `links`: 0 for the first link, and -1 outside of
        // links.
        return Open(mLinks, std::optional(int(mOut.links.size()) - 1));
    }

    template <class T>
    static bool Open(std::vector<T>& values, const std::optional<T>& value) {
        if (value) values.push_back(*value);
        return value.has_value();
    }

    template <class T>
    static bool Close(std::vector<T>& values) {
        if (!values.empty()) values.pop_back();
        return true;
    }

    RichText& mOut;
    const TextFormat& mBase;
    std::vector<Color> mColors;
    std::vector<float> mSizes;
    std::vector<int> mLinks;
    int mBold = 0;
};

}  // namespace

RichText RichText::WithTags(std::string_view text, const TextFormat& base) {
    RichText out;
    TagReader(out, base).Read(text);
    return out;
}

RichText RichText::AsWritten(std::string_view text, const TextFormat& base) {
    RichText out;
    out.characters = FromUtf8(text);
    // New entries are 0, the index of the base format.
    out.formatOf.resize(out.characters.size());
    out.formats = {base};
    return out;
}

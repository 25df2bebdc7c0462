/*
 * Parses XML and keeps its source text, so that messages can name a line. When pugixml rejects a
 * file, Explain turns the offset of the error into a line, and for tags that don't match it has
 * FindUnclosed go through the text again to find the element at fault. Attributes collects the
 * values for one element from several sources, where the later ones win.
 */
#include "engine/asset/Markup.h"

static constexpr size_t none = std::string_view::npos;

static auto LineOf(std::string_view text, size_t at) {
    return std::ranges::count(text.substr(0, at), '\n') + 1;
}

// The name of the tag that begins here: "<Row>" or "</Row>".
static std::string TagAt(std::string_view text, size_t at) {
    // The search starts two characters on, past the slash of a closing tag: "<Row id=" gives
    // "<Row>" and "</Row>" stays as it is.
    return std::string(text.substr(at, text.find_first_of(" \t\r\n/>", at + 2) - at)) + ">";
}

// Where an element begins that is never closed, and the closing tag that comes instead of its own; none where there is
// no such tag.
static std::pair<size_t, size_t> FindUnclosed(std::string_view text) {
    // A stack of the offsets of elements still open. In "<A><B></A>" it holds 0 and 3 when "</A>"
    // at 6 doesn't fit "<B>", so the result is 3 and 6.
    std::vector<size_t> open;
    auto innermost = [&] { return open.empty() ? none : open.back(); };
    for (size_t at = 0; (at = text.find('<', at)) != none; ++at) {
        auto begins = [&](std::string_view mark) { return text.substr(at).starts_with(mark); };
        auto skipTo = [&](std::string_view end) { at = std::min(text.find(end, at), text.size()); };
        // Comments and CDATA come before the plain "<!", which would match them too and stop at
        // the first > inside them.
        if (begins("<!--")) {
            skipTo("-->");
        } else if (begins("<![")) {
            skipTo("]]>");
        } else if (begins("<?") || begins("<!")) {
            skipTo(">");
        } else if (begins("</")) {
            bool fits = !open.empty() && TagAt(text, at).substr(2) == TagAt(text, open.back()).substr(1);
            if (!fits) return {innermost(), at};
            open.pop_back();
        } else {
            size_t start = at;
            // A value may contain a > of its own.
            for (char quote = 0; at < text.size() && (quote || text[at] != '>'); ++at) {
                if (quote ? text[at] == quote : text[at] == '"' || text[at] == '\'') quote = quote ? 0 : text[at];
            }
            // The loop has stopped on the closing >, so a slash just before it marks an element
            // without content, which needs no closing tag.
            if (text[at - 1] != '/') open.push_back(start);
        }
    }
    return {innermost(), none};
}

static std::string Explain(std::string_view text, const pugi::xml_parse_result& result) {
    auto say = [&](size_t at, const std::string& what) { return fmt::format("{}: {}", LineOf(text, at), what); };
    size_t end = size_t(result.offset);
    // For these errors the parser stopped somewhere inside a tag, so the report goes back to where
    // that tag begins.
    if (result.status == pugi::status_bad_start_element || result.status == pugi::status_bad_attribute) {
        size_t tag = text.rfind('<', end - 1);
        return say(tag, fmt::format("{}: {}", TagAt(text, tag), result.description()));
    }
    if (result.status != pugi::status_end_element_mismatch) return say(end, result.description());
    auto [open, close] = FindUnclosed(text);
    if (open == none) return say(close, TagAt(text, close) + " closes nothing");
    if (close == none) return say(open, TagAt(text, open) + " is never closed");
    return say(open, fmt::format("{} isn't closed before the {} in line {}", TagAt(text, open), TagAt(text, close),
                                 LineOf(text, close)));
}

Markup::Markup(std::string place, std::string text) : mPlace(std::move(place)), mText(std::move(text)) {
    auto result = mDocument.load_buffer(mText.data(), mText.size());
    if (!result) throw std::runtime_error(mPlace + ":" + Explain(mText, result));
}

std::string Markup::Place(pugi::xml_node element, std::string_view attribute) const {
    // The offset is negative when pugixml knows none; that counts as the start of the file. An
    // attribute is looked for only up to the next >, and if it isn't found there, the line is the
    // element's.
    size_t at = size_t(std::max<ptrdiff_t>(element.offset_debug(), 0));
    if (!attribute.empty()) {
        size_t end = mText.find('>', at), found = mText.find(attribute, at);
        if (found < end) at = found;
    }
    return fmt::format("{}:{}", mPlace, LineOf(mText, at));
}

void Attributes::Set(Attribute attribute) {
    for (auto& old : mAll) {
        if (old.name != attribute.name) continue;
        // "a" followed by "b" becomes "a b", so the earlier words stay in front.
        if (attribute.name == "with") attribute.value = old.value + " " + attribute.value;
        old = std::move(attribute);
        return;
    }
    mAll.push_back(std::move(attribute));
}

void Attributes::Add(const Attributes& others) {
    for (auto& attribute : others) Set(attribute);
}

// The pointer goes into mAll, so a later Set or Add may make it invalid.
const std::string* Attributes::Find(std::string_view name) const {
    for (auto& attribute : mAll) {
        if (attribute.name == name) return &attribute.value;
    }
    return nullptr;
}

// The words are views into the text, which must outlive them. A blank text gives none, and "  a  b
// " gives "a" and "b".
std::vector<std::string_view> WordsOf(std::string_view text) {
    std::vector<std::string_view> words;
    for (size_t at = 0; (at = text.find_first_not_of(" \t\r\n", at)) != text.npos;) {
        size_t end = std::min(text.find_first_of(" \t\r\n", at), text.size());
        words.push_back(text.substr(at, end - at));
        at = end;
    }
    return words;
}

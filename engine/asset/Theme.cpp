/*
 * Reads the styles of the theme once, in the order of the file, and hands them out by name or by
 * class. Styles are merged as they are read, so each one already contains its bases; the merged
 * style of a class is made on first request and kept. FillWords and CollectWords both rely on
 * NextWord, so they agree on what a placeholder is.
 */
#include "engine/asset/Theme.h"

#include "engine/asset/Assets.h"

// Finds the next {word}, from its { to behind its }. Places for numbers, "{0}", belong to the text.
static bool NextWord(std::string_view text, size_t& start, size_t& end) {
    while ((start = text.find('{', start)) != text.npos) {
        end = text.find('}', start);
        if (end == text.npos) return false;
        ++end;
        // A } was found behind the brace, so there is a character to read. In "{0} {title}" the 0
        // is no letter, and the search goes on to {title}.
        char first = text[start + 1];
        if ((first >= 'a' && first <= 'z') || (first >= 'A' && first <= 'Z')) return true;
        ++start;
    }
    return false;
}

static std::string_view WordAt(std::string_view text, size_t start, size_t end) {
    // For "{title}" at 4, start is 4 and end is 11, which gives the 5 letters from 5 on.
    return text.substr(start + 1, end - start - 2);
}

bool FillWords(std::string& text, const Attributes& attributes) {
    for (size_t start = 0, end = 0; NextWord(text, start, end);) {
        const std::string* value = attributes.Find(WordAt(text, start, end));
        // The text may be partly filled by now, so it is of no use after false.
        if (!value) return false;
        text.replace(start, end - start, *value);
        // Goes on behind the inserted value, so braces within it aren't filled in turn.
        start += value->size();
    }
    return true;
}

static void CollectWords(pugi::xml_node element, std::set<std::string, std::less<>>& words) {
    auto collect = [&](std::string_view text) {
        for (size_t start = 0, end = 0; NextWord(text, start, end); start = end)
            words.emplace(WordAt(text, start, end));
    };
    // Looks only below the element: placeholders in the style's own attributes aren't collected.
    for (auto child : element.children()) {
        collect(child.value());
        for (auto attribute : child.attributes()) collect(attribute.value());
        CollectWords(child, words);
    }
}

void Style::Add(const Style& other) {
    attributes.Add(other.attributes);
    asked.insert(other.asked.begin(), other.asked.end());
    // Parts are replaced as a whole and never mixed; a style without any leaves the earlier ones.
    if (other.parts) parts = other.parts;
}

Theme::Theme(const BundleFiles& files) {
    if (!files.Has(file)) return;
    try {
        mSource = std::make_unique<Markup>(files.Place(file), files.Read(file));
    } catch (const std::exception& error) {
        // mSource stays null and no style is read, so building goes on without a theme.
        Assets::I().Report(error.what());
        return;
    }
    for (auto name : WordsOf(mSource->Root().attribute("below").value())) {
        auto* type = Component::FindClass(name);
        type ? mPassedOn.push_back(type)
             : Assets::I().Report(fmt::format("{}: there is no class {}", mSource->Place(mSource->Root()), name));
    }
    for (auto element : mSource->Root().children("style")) Read(element);
}

void Theme::Read(pugi::xml_node element) {
    auto fault = [&](const std::string& what) {
        Assets::I().Report(fmt::format("{}: {}", mSource->Place(element), what));
    };
    Style style;
    for (auto base : WordsOf(element.attribute("base").value())) {
        // Only styles read so far are found, so a base must stand above the style that uses it.
        auto* known = Find(base);
        known ? style.Add(*known) : fault(fmt::format("there is no style \"{}\" above", base));
    }
    for (auto attribute : element.attributes()) {
        std::string_view name = attribute.name();
        // A `name` passed on would rename every object that has the style.
        if (name != "name" && name != "base") style.attributes.Set({name, attribute.value(), mSource.get(), element});
    }
    if (element.first_child()) {
        style.parts = element;
        CollectWords(element, style.asked);
    }
    std::string name = element.attribute("name").value();
    // The first of two styles with the same name stays.
    if (!mStyles.emplace(name, std::move(style)).second) fault(fmt::format("there are two styles \"{}\"", name));
}

const Style* Theme::Find(std::string_view name) const {
    auto found = mStyles.find(name);
    return found == mStyles.end() ? nullptr : &found->second;
}

const Style& Theme::Of(const ClassInfo& type) const {
    // A std::map keeps its references valid while the recursion for the base class inserts more
    // entries.
    auto [found, isNew] = mOfClasses.try_emplace(&type);
    Style& style = found->second;
    if (isNew) {
        // The base comes first, so the style of the derived class is added on top of it.
        if (type.base) style = Of(*type.base);
        if (auto* own = Find(type.name)) style.Add(*own);
    }
    return style;
}

#include "tools/CodeChecks.h"

#include <fstream>
#include <set>

#include "game/core/ui/UIBase.h"
#include "tools/Translations.h"

namespace fs = std::filesystem;

// The names and chat lines of the computer-made players, who each write in a language of their own.
static constexpr std::string_view playersWords[] = {"server/chat/Backlog.cpp", "server/social/Neighbours.cpp"};

// Calls `take` with each word that follows the mark, up to one of the ends, and with the place where it begins.
static void EachAfter(std::string_view mark, std::string_view text, std::string_view ends, auto take) {
    for (size_t at = 0; (at = text.find(mark, at)) != text.npos;) {
        at += mark.size();
        size_t end = std::min(text.find_first_of(ends, at), text.size());
        take(std::string(text.substr(at, end - at)), at);
        at = std::min(end + 1, text.size());
    }
}

// Whether code means a whole template by this text. Pictures have small letters, and a path that ends otherwise is
// completed by the code.
static bool IsTemplatePath(std::string_view path) {
    if (path.find("/RES/Bundle/") == path.npos || path.find_first_of("{} ") != path.npos) return false;
    return std::isdigit(uint8_t(path[0])) && std::isalpha(uint8_t(path.back())) &&
           std::isupper(uint8_t(path[path.rfind('/') + 1]));
}

// Calls `take` with each text that players may read, and with the place where it begins. Literals with nothing between
// them are one text.
static void EachText(std::string_view code, auto take) {
    // Comments and log messages are for developers.
    constexpr std::pair<std::string_view, char> skipped[] = {{"//", '\n'}, {"Log::", ';'}};
    std::string text;
    size_t start = 0;
    for (size_t at = 0; at < code.size(); ++at) {
        for (auto [begin, end] : skipped)
            if (code.substr(at).starts_with(begin)) at = std::min(code.find(end, at), code.size() - 1);
        if (std::isspace(uint8_t(code[at]))) continue;
        if (code[at] != '"') {
            if (!text.empty()) take(text, start);
            text.clear();
            continue;
        }
        if (text.empty()) start = at;
        while (++at < code.size() && code[at] != '"' && code[at] != '\n') {
            if (code[at] == '\\') ++at;
            text += code.substr(at, 1);
        }
    }
}

void CheckCode(const fs::path& code, const ContentTree& tree, std::vector<std::string>& errors) {
    if (!fs::exists(code)) return;
    Translations translations(tree);
    std::set<std::string> paths;
    // The classes that templates have, and those that these derive from.
    std::set<const ClassInfo*> classes;
    for (auto& file : tree.files) {
        paths.insert(file.Folder() + "/" + file.Stem());
        if (file.Extension() != ".xml" && file.Extension() != ".scene") continue;
        EachAfter("<", file.bytes, " \t\r\n/>", [&](const std::string& name, size_t) {
            for (const ClassInfo* type = Component::FindClass(name); type; type = type->base) classes.insert(type);
        });
    }

    std::vector<fs::path> sources;
    for (auto& entry : fs::recursive_directory_iterator(code)) {
        if (entry.path().extension() == ".cpp" || entry.path().extension() == ".h") sources.push_back(entry.path());
    }
    std::ranges::sort(sources);
    for (auto& source : sources) {
        std::ifstream in(source, std::ios::binary);
        std::string text{std::istreambuf_iterator<char>(in), {}};
        std::string name = source.lexically_relative(code.parent_path()).string();
        auto fault = [&](size_t at, const std::string& what) {
            auto line = std::count(text.begin(), text.begin() + ptrdiff_t(at), '\n') + 1;
            errors.push_back(fmt::format("../{}:{}: {}", name, line, what));
        };
        EachAfter("\"", text, "\"\n", [&](const std::string& path, size_t at) {
            if (IsTemplatePath(path) && !paths.contains(path))
                fault(at, fmt::format("there is no template \"{}\"", path));
        });
        EachAfter("COMPONENT(", text, ",)", [&](const std::string& name, size_t at) {
            auto* type = Component::FindClass(name);
            if (type && type->create && type->Is(UIBase::Describe()) && !classes.contains(type))
                fault(at, fmt::format("no template has the screen {}", name));
        });
        if (std::ranges::count(playersWords, name)) continue;
        EachText(text, [&](const std::string& words, size_t at) {
            if (auto what = translations.FaultOf(words); !what.empty()) fault(at, what);
        });
    }
}

// content-builder CONTENT_DIR OUTPUT_DIR [--only FOLDER]
// Packs the content for the client, as ContentBuilder.h describes it. FOLDER is a path below CONTENT_DIR.
#include <cstdio>

#include "engine/Common.h"
#include "tools/ContentBuilder.h"

int main(int count, char** arguments) {
    std::vector<std::string> words(arguments + 1, arguments + count);
    if (words.size() != 2 && !(words.size() == 4 && words[2] == "--only")) {
        fmt::print(stderr, "usage: content-builder CONTENT_DIR OUTPUT_DIR [--only FOLDER]\n");
        return 2;
    }
    // Slashes at the end are dropped, so "ui/" and "ui" ask for the same folder; without --only
    // this stays empty.
    std::string only = words.size() == 4 ? words[3] : "";
    while (only.ends_with('/')) only.pop_back();
    try {
        auto start = std::chrono::steady_clock::now();
        ContentBuilder builder(words[0], words[1]);
        int packed = builder.Build(only);
        for (auto& error : builder.Errors()) {
            // The part before the first colon is taken as a path below the content folder: with
            // "content", the error "theme/a.txt: bad" is printed as "content/theme/a.txt: bad". A
            // line without a colon counts as a path as a whole.
            size_t place = std::min(error.find(':'), error.size());
            auto file = std::filesystem::path(words[0]) / error.substr(0, place);
            fmt::print(stderr, "{}{}\n", file.lexically_normal().string(), error.substr(place));
        }
        // Errors in the content end with 1 like an exception does; 2 is kept for wrong arguments.
        if (!builder.Errors().empty()) return 1;
        std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
        fmt::print("content: {} bundles packed in {:.1f} s\n", packed, time.count());
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}

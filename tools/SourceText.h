// The text form in which people describe pictures and sounds. A line defines one of them:
//
//     icon_gold = 🪙 scale 0.9
//
// A line that starts with a space goes on with the line before it; one that starts with # is a remark.
//
//     let gold = #ffcf5a                      a word that stands for other words
//     let coin SIGN COLOR = SIGN tint COLOR   ... and takes some with it
//     every 96x96 slice 30                    options of all definitions that follow
//     badge 48x48 = coin 🪙 gold              options of this one
//     gem_{1..3} = 💎 tint {red|gold|green}   three definitions; shorter lists start again, {} is the part of the name
//
// What the words mean is up to whoever reads them: this class only knows lines, and which one an error belongs to.
#pragma once

#include <map>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Math.h"

// Something that the author of the content has to put right.
struct ContentError : std::runtime_error {
    // Line 0 means the whole file.
    ContentError(const std::string& file, int line, const std::string& what);
};

// The words of a definition, read one after the other.
class Words {
public:
    Words() = default;
    Words(std::string file, int line, std::vector<std::string> words)
        : mFile(std::move(file)), mLine(line), mWords(std::move(words)) {}

    bool AtEnd() const { return mNext == mWords.size(); }
    // The next word without taking it; empty at the end.
    std::string_view Peek() const { return AtEnd() ? std::string_view() : mWords[mNext]; }
    // Takes the next word if it is this one.
    bool Skip(std::string_view word);
    // Takes the next word; `expected` says what it should have been when there is none.
    std::string Take(std::string_view expected);

    bool HasNumber() const;
    float Number(std::string_view expected);
    // One to `atMost` numbers in one word: `3,4`.
    std::vector<float> Numbers(std::string_view expected, size_t atMost);
    // `3,4`, or `3` for 3,3.
    Vec2 Pair(std::string_view expected);
    // `96x48`, or `96` for 96x96.
    bool HasSize() const;
    Vec2 Size(std::string_view expected);

    // `#rgb`, `#rrggbb` or `#rrggbbaa`; `*70` behind it darkens to 70 %, `*130` lightens, `@40` makes it 40 % opaque.
    Color TakeColor();
    // Colours joined by `..`.
    std::vector<Color> TakeColors();

    // Creates another word list that reports errors at the same line.
    Words With(std::vector<std::string> words) const { return {mFile, mLine, std::move(words)}; }
    [[noreturn]] void Fail(const std::string& what) const;

private:
    Color ParseColor(std::string_view text) const;

    std::string mFile;
    int mLine = 0;
    std::vector<std::string> mWords;
    size_t mNext = 0;
};

struct Definition {
    std::string name;
    // The options of `every` come first, so that the definition's own override them.
    Words options;
    Words body;
};

class SourceText {
public:
    // Reads a file's text. Words that `common` gave a meaning are known here too.
    SourceText(const std::string& file, std::string_view text, const SourceText* common = nullptr);

    const std::vector<Definition>& Definitions() const { return mDefinitions; }

private:
    struct Let {
        std::vector<std::string> parameters, words;
    };
    using Meanings = std::map<std::string, Let, std::less<>>;

    void ReadLine(int line, const std::string& text);
    void ReadLet(int line, std::string_view text);
    void ReadSeries(int line, const std::string& head, const std::string& body);
    std::string PickChoices(int line, const std::string& text, size_t index, const std::string& current) const;
    std::vector<std::string> Expand(int line, const std::vector<std::string>& words, const Meanings& parameters = {},
                                    int depth = 0) const;
    std::string ExpandParts(const std::string& word, const Meanings& parameters) const;
    const Let* Find(const std::string& word, const Meanings& parameters) const;
    [[noreturn]] void Fail(int line, const std::string& what) const;

    std::string mFile;
    Meanings mLets;
    std::vector<std::string> mEvery;
    std::vector<Definition> mDefinitions;
};

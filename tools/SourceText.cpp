/*
 * Reads the text form into definitions, each with its options and its body as plain words, and
 * gives callers a checked way to take these words one by one. The constructor joins continued
 * lines, and ReadLine turns each statement into a let, new `every` options or a series of
 * definitions. Names are replaced at the moment a definition is read, so order matters: let and
 * every reach only the definitions below them. Malformed text throws a ContentError, so reading
 * stops at the first fault.
 */
#include "tools/SourceText.h"

#include <charconv>

#include "engine/Common.h"
#include "engine/reflect/Letters.h"

ContentError::ContentError(const std::string& file, int line, const std::string& what)
    : std::runtime_error(line ? fmt::format("{}:{}: {}", file, line, what) : fmt::format("{}: {}", file, what)) {}

// Runs of blanks count as one, so no word is ever empty.
static std::vector<std::string> Split(std::string_view text) {
    std::vector<std::string> words;
    size_t at = 0;
    while ((at = text.find_first_not_of(" \t", at)) != std::string_view::npos) {
        size_t end = std::min(text.find_first_of(" \t", at), text.size());
        words.emplace_back(text.substr(at, end - at));
        at = end;
    }
    return words;
}

// Keeps empty parts, so the result has at least one: a||b gives three parts and an empty text
// gives one.
static std::vector<std::string> SplitAt(std::string_view text, std::string_view separator) {
    std::vector<std::string> parts;
    for (size_t at = 0;;) {
        size_t end = text.find(separator, at);
        parts.emplace_back(text.substr(at, end == std::string_view::npos ? end : end - at));
        if (end == std::string_view::npos) return parts;
        at = end + separator.size();
    }
}

// The whole text must be the number: 3px fails, and so does an empty text. from_chars also accepts
// inf and nan, which isfinite then refuses.
static bool ParseNumber(std::string_view text, float& number) {
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() && std::isfinite(number);
}

void Words::Fail(const std::string& what) const {
    throw ContentError(mFile, mLine, what);
}

bool Words::Skip(std::string_view word) {
    if (AtEnd() || mWords[mNext] != word) return false;
    mNext++;
    return true;
}

std::string Words::Take(std::string_view expected) {
    if (AtEnd()) Fail(fmt::format("{} is missing at the end", expected));
    return mWords[mNext++];
}

// A list such as 3,4 is no number here, and neither is the end of the words.
bool Words::HasNumber() const {
    float number;
    return ParseNumber(Peek(), number);
}

float Words::Number(std::string_view expected) {
    return Numbers(expected, 1).front();
}

std::vector<float> Words::Numbers(std::string_view expected, size_t atMost) {
    std::string word = Take(expected);
    std::vector<float> numbers;
    // The number is added first and then parsed in place, so the count already includes it. An
    // empty part, as in 3, with nothing behind the comma, is refused. The result therefore has at
    // least one number, which Number and Pair rely on.
    for (auto& part : SplitAt(word, ","))
        if (!ParseNumber(part, numbers.emplace_back()) || numbers.size() > atMost)
            Fail(fmt::format("{} should be {}, not \"{}\"", expected, atMost == 1 ? "a number" : "numbers", word));
    return numbers;
}

Vec2 Words::Pair(std::string_view expected) {
    auto numbers = Numbers(expected, 2);
    return {numbers.front(), numbers.back()};
}

// Looks only at the first character: a word like 3d counts as a size here and then fails in Size.
bool Words::HasSize() const {
    return !Peek().empty() && Peek()[0] >= '0' && Peek()[0] <= '9';
}

Vec2 Words::Size(std::string_view expected) {
    std::string word = Take(expected);
    auto parts = SplitAt(word, "x");
    Vec2 size;
    // Without an x, front and back are the same part, so 96 gives 96 by 96.
    if (parts.size() > 2 || !ParseNumber(parts.front(), size.x) || !ParseNumber(parts.back(), size.y) || size.x <= 0 ||
        size.y <= 0)
        Fail(fmt::format("{} should look like 96x48, not \"{}\"", expected, word));
    return size;
}

Color Words::ParseColor(std::string_view text) const {
    size_t end = std::min(text.find_first_of("*@"), text.size());
    // Drops the first character, which is checked to be # further down. The min keeps substr
    // within an empty text.
    std::string_view digits = text.substr(std::min<size_t>(1, end), end - std::min<size_t>(1, end));
    uint32_t value = 0;
    auto [stop, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
    bool known = digits.size() == 3 || digits.size() == 6 || digits.size() == 8;
    if (!text.starts_with('#') || !known || error != std::errc() || stop != digits.data() + digits.size())
        Fail(fmt::format("\"{}\" is no colour; write #rrggbb or a name that `let` explains", text));
    // Doubles each digit: #fc5 becomes ffcc55. The line after it adds full opacity unless the text
    // had eight digits.
    if (digits.size() == 3) value = (value >> 8 & 15) * 0x110000 + (value >> 4 & 15) * 0x1100 + (value & 15) * 0x11;
    if (digits.size() != 8) value = value << 8 | 255;
    Color color{(value >> 24) / 255.f, (value >> 16 & 255) / 255.f, (value >> 8 & 255) / 255.f, (value & 255) / 255.f};

    // Changes apply from left to right, each to the result of the one before. Opacity is
    // multiplied, so @50 halves what the digits gave, and more than 100 leaves it alone.
    while (end < text.size()) {
        char change = text[end];
        size_t next = std::min(text.find_first_of("*@", end + 1), text.size());
        float percent;
        if (!ParseNumber(text.substr(end + 1, next - end - 1), percent) || percent < 0)
            Fail(fmt::format("\"{}\" needs a number behind {}", text, change));
        if (change == '@')
            color.a *= std::min(percent / 100, 1.f);
        else
            for (float* part : {&color.r, &color.g, &color.b})
                *part = percent <= 100 ? *part * percent / 100 : 1 - (1 - *part) * std::max(0.f, 2 - percent / 100);
        end = next;
    }
    return color;
}

Color Words::TakeColor() {
    return ParseColor(Take("a colour"));
}

std::vector<Color> Words::TakeColors() {
    std::vector<Color> colors;
    for (auto& part : SplitAt(Take("a colour"), "..")) colors.push_back(ParseColor(part));
    return colors;
}

SourceText::SourceText(const std::string& file, std::string_view text, const SourceText* common) : mFile(file) {
    // Takes over the lets but not the `every` options of the common text. A let in this text may
    // replace one of them.
    if (common) mLets = common->mLets;
    // Skips the UTF-8 byte order mark, which would otherwise become part of the first word.
    if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
    std::string statement;
    int line = 0, start = 0;
    for (auto& row : SplitAt(text, "\n")) {
        line++;
        if (row.ends_with('\r')) row.pop_back();
        // Empty lines and remarks don't end a statement, so an indented line after them still
        // continues it.
        if (Trimmed(row).empty() || row.starts_with('#')) continue;
        if (row.starts_with(' ') || row.starts_with('\t')) {
            if (statement.empty()) Fail(line, "there is no line above that this one could go on with");
            statement += row;
            continue;
        }
        // A statement can be read only when the next one begins, as more lines may belong to it.
        // Errors name the line where it started.
        if (!statement.empty()) ReadLine(start, statement);
        statement = row;
        start = line;
    }
    if (!statement.empty()) ReadLine(start, statement);
}

void SourceText::Fail(int line, const std::string& what) const {
    throw ContentError(mFile, line, what);
}

void SourceText::ReadLine(int line, const std::string& text) {
    if (text.starts_with("let ")) return ReadLet(line, std::string_view(text).substr(4));
    if (text.starts_with("every ")) {
        // Replaces the earlier options instead of adding to them, and uses the lets known at this
        // point.
        mEvery = Expand(line, Split(text.substr(6)));
        return;
    }
    size_t equals = text.find('=');
    if (equals == std::string::npos) Fail(line, "expected `name = what it is`");
    ReadSeries(line, std::string(Trimmed(text.substr(0, equals))), std::string(Trimmed(text.substr(equals + 1))));
}

void SourceText::ReadLet(int line, std::string_view text) {
    size_t equals = text.find('=');
    auto head = Split(text.substr(0, equals));
    if (equals == std::string_view::npos || head.empty()) Fail(line, "expected `let name = other words`");
    // The words are stored as written and expanded at each use, so they may name lets that come
    // later, as long as these stand above the definition that uses them.
    mLets[head[0]] = {{head.begin() + 1, head.end()}, Split(text.substr(equals + 1))};
}

// What a {group} offers: `1..20` or `a|b|c`.
static std::vector<std::string> Choices(std::string_view group) {
    auto ends = SplitAt(group, "..");
    float first, last;
    // Whatever isn't two numbers is a list split at |. An empty group gives one empty choice.
    if (ends.size() != 2 || !ParseNumber(ends[0], first) || !ParseNumber(ends[1], last)) return SplitAt(group, "|");
    std::vector<std::string> numbers;
    // A leading zero sets the width: 01..12 gives 01, 02 and so on up to 12.
    size_t digits = ends[0].starts_with('0') ? ends[0].size() : 0;
    // If the first number is the higher one, the result is empty, which the callers report as an
    // error.
    for (int64_t i = first; i <= int64_t(last) && numbers.size() < 10'000; i++)
        numbers.push_back(fmt::format("{:0{}}", i, digits));
    return numbers;
}

std::string SourceText::PickChoices(int line, const std::string& text, size_t index, const std::string& current) const {
    std::string result;
    for (size_t at = 0; at < text.size();) {
        size_t open = std::min(text.find('{', at), text.size());
        result += text.substr(at, open - at);
        if (open == text.size()) break;
        size_t close = text.find('}', open);
        if (close == std::string::npos) Fail(line, "a { has no }");
        auto choices = Choices(std::string_view(text).substr(open + 1, close - open - 1));
        if (choices.empty()) Fail(line, "a series starts with its lower number");
        // Shorter lists wrap around: with {red|gold} the third definition, index 2, gets red
        // again.
        result += close == open + 1 ? current : choices[index % choices.size()];
        at = close + 1;
    }
    return result;
}

void SourceText::ReadSeries(int line, const std::string& head, const std::string& body) {
    std::vector<std::string> series{""};
    // The first group of the head decides how many definitions there are; without one there is a
    // single definition. A missing } is reported by PickChoices below.
    if (size_t open = head.find('{'); open != std::string::npos)
        series = Choices(std::string_view(head).substr(open + 1, head.find('}', open) - open - 1));
    if (series.empty()) Fail(line, "a series starts with its lower number");

    for (size_t i = 0; i < series.size(); i++) {
        auto words = Split(PickChoices(line, head, i, series[i]));
        if (words.empty()) Fail(line, "a name is missing before =");
        std::string name = words[0];
        if (name.find_first_of("\"\\/<>:*?") != std::string::npos)
            Fail(line, fmt::format("\"{}\" can't be a name: leave out \" \\ / < > : * ?", name));
        // Only the words after the name are expanded, so a let of the same name doesn't change
        // what the definition is called.
        auto options = Expand(line, {words.begin() + 1, words.end()});
        options.insert(options.begin(), mEvery.begin(), mEvery.end());
        // The choice is made before the text is split, so one choice may hold several words or the
        // name of a let.
        auto meaning = Expand(line, Split(PickChoices(line, body, i, series[i])));
        if (meaning.empty()) Fail(line, fmt::format("\"{}\" is defined as nothing", name));
        mDefinitions.push_back({name, Words(mFile, line, options), Words(mFile, line, meaning)});
    }
}

const SourceText::Let* SourceText::Find(const std::string& word, const Meanings& parameters) const {
    // Parameters come first, so they hide a let of the same name.
    if (auto found = parameters.find(word); found != parameters.end()) return &found->second;
    if (auto found = mLets.find(word); found != mLets.end()) return &found->second;
    return nullptr;
}

// Replaces names inside a word like `gold*70..white@20`.
std::string SourceText::ExpandParts(const std::string& word, const Meanings& parameters) const {
    std::string result;
    for (size_t at = 0; at < word.size();) {
        size_t end = std::min(word.find_first_of("*@,.", at), word.size());
        std::string part = word.substr(at, end - at);
        const Let* let = Find(part, parameters);
        // Only a meaning of one word without parameters fits inside a word. With gold as #ffcf5a
        // and white as #fff, gold*70..white@20 becomes #ffcf5a*70..#fff@20.
        result += let && let->parameters.empty() && let->words.size() == 1 ? let->words[0] : part;
        if (end < word.size()) result += word[end++];
        at = end;
    }
    return result;
}

std::vector<std::string> SourceText::Expand(int line, const std::vector<std::string>& words, const Meanings& parameters,
                                            int depth) const {
    // Ends the recursion of a let that names itself, directly or through others.
    if (depth > 20) Fail(line, "a word that `let` explains leads back to itself");
    std::vector<std::string> result;
    auto append = [&](const std::vector<std::string>& more) { result.insert(result.end(), more.begin(), more.end()); };
    for (size_t i = 0; i < words.size(); i++) {
        const Let* let = Find(words[i], parameters);
        if (!let) {
            std::string parts = ExpandParts(words[i], parameters);
            if (parts == words[i])
                result.push_back(parts);
            else
                append(Expand(line, {parts}, {}, depth + 1));
            continue;
        }
        size_t count = let->parameters.size();
        if (i + count >= words.size()) Fail(line, fmt::format("\"{}\" needs {} words behind it", words[i], count));
        Meanings arguments;
        // Each parameter takes exactly one written word, expanded with the caller's parameters.
        // With the let coin SIGN COLOR = SIGN tint COLOR, the words coin 🪙 gold give 🪙 tint
        // #ffcf5a. A let that needs words of its own can't be an argument, since it is expanded
        // alone and finds none behind it.
        for (size_t k = 0; k < count; k++)
            arguments[let->parameters[k]] = {{}, Expand(line, {words[i + 1 + k]}, parameters, depth + 1)};
        append(Expand(line, let->words, arguments, depth + 1));
        i += count;
    }
    return result;
}

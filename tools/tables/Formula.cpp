/*
 * Computes formulas straight from their text, without building a tree first. Evaluation eats what
 * it has understood from the front of mRest; its methods call one another from the loosest
 * operator down to single words, and brackets lead back to the top. A curve is kept as text and
 * read again at each call, by an Evaluation of its own whose names are the curve's parameters.
 * Faults are thrown as std::invalid_argument, to which the constructor of Curves adds file and
 * line.
 */
#include "tools/tables/Formula.h"

#include <cmath>

#include "engine/Common.h"
#include "engine/reflect/Letters.h"
#include "tools/SourceText.h"
#include "tools/tables/Pieces.h"

namespace {

using Arguments = std::vector<Number>;

// SIZE_MAX as `most` means no upper limit. Arguments arrive computed, so `if` picks between two
// finished values: a branch that divides by zero does no harm unless it is chosen, but an unknown
// name in it still fails.
struct Function {
    std::string_view name;
    size_t least, most;  // arguments
    Number (*call)(const Arguments&);
};

// 12345 has the logarithm 4.09, so unit is 10^(4-2) = 100, and 123.45 rounds to 123, which gives
// 12300. Zero has no logarithm and leaves first.
Number Nice(Number value) {
    if (value == 0) return 0;
    Number unit = std::pow(Number(10), std::floor(std::log10(std::abs(value))) - 2);
    return std::round(value / unit) * unit;
}

// count leaves out the index itself. std::fmod keeps the sign of its first argument, so a negative
// index is lifted by count: pick(-1, a, b, c) has -1 + 3 = 2 and gives c.
Number Pick(const Arguments& x) {
    Number count = Number(x.size() - 1);
    Number index = std::fmod(std::floor(x[0]), count);
    return x[1 + size_t(index < 0 ? index + count : index)];
}

constexpr Function functions[] = {
    {"floor", 1, 1, [](const Arguments& x) { return std::floor(x[0]); }},
    {"ceil", 1, 1, [](const Arguments& x) { return std::ceil(x[0]); }},
    {"round", 1, 1, [](const Arguments& x) { return std::round(x[0]); }},
    {"sqrt", 1, 1, [](const Arguments& x) { return std::sqrt(x[0]); }},
    {"abs", 1, 1, [](const Arguments& x) { return std::abs(x[0]); }},
    {"nice", 1, 1, [](const Arguments& x) { return Nice(x[0]); }},
    {"if", 3, 3, [](const Arguments& x) { return x[0] != 0 ? x[1] : x[2]; }},
    {"min", 2, SIZE_MAX, [](const Arguments& x) { return std::ranges::min(x); }},
    {"max", 2, SIZE_MAX, [](const Arguments& x) { return std::ranges::max(x); }},
    {"pick", 2, SIZE_MAX, Pick},
};

[[noreturn]] void Fail(const std::string& what) {
    throw std::invalid_argument(what);
}

Number Finite(Number value) {
    if (!std::isfinite(value)) Fail("the result is no number");
    return value;
}

}  // namespace

// Computes a formula while it reads it, a method for each level of precedence.
class Curves::Evaluation {
public:
    Evaluation(const Curves& curves, std::string_view formula, const Names& names)
        : mCurves(curves), mNames(names), mRest(formula) {}

    Number Result() {
        Number value = Comparison();
        if (!Trimmed(mRest).empty()) Fail(fmt::format("the formula can't go on with \"{}\"", Trimmed(mRest)));
        return value;
    }

private:
    // The longer signs are tried first, since Take("<") would also match the start of "<=". One
    // comparison is read at a time: in 1 < 2 < 3 the second < is left over, and Result complains.
    Number Comparison() {
        Number left = Sum();
        if (Take("==")) return left == Sum();
        if (Take("!=")) return left != Sum();
        if (Take("<=")) return left <= Sum();
        if (Take(">=")) return left >= Sum();
        if (Take("<")) return left < Sum();
        if (Take(">")) return left > Sum();
        return left;
    }

    Number Sum() {
        Number value = Product();
        while (true) {
            if (Take("+")) {
                value += Product();
            } else if (Take("-")) {
                value -= Product();
            } else {
                return value;
            }
        }
    }

    Number Product() {
        Number value = Power();
        while (true) {
            if (Take("*")) {
                value *= Power();
            } else if (Take("/")) {
                value /= Power();
            } else if (Take("%")) {
                // The sign follows the left side: -7 % 3 is -1.
                value = std::fmod(value, Power());
            } else {
                return value;
            }
        }
    }

    // A minus binds looser than ^, and ^ groups from the right: -2^2 is -4, 2^3^2 is 2^9 = 512.
    // The exponent is read by Power as well, so that 2^-1 works.
    Number Power() {
        if (Take("-")) return -Power();
        Number base = Term();
        return Take("^") ? std::pow(base, Power()) : base;
    }

    Number Term() {
        if (Take("(")) {
            Number value = Comparison();
            Expect(")");
            return value;
        }
        // Take has skipped the spaces even though it found no bracket, so a word starts right
        // here.
        size_t length = 0;
        while (length < mRest.size() && IsWordLetter(mRest[length])) ++length;
        std::string_view word = mRest.substr(0, length);
        mRest.remove_prefix(length);
        if (word.empty()) Fail(fmt::format("a number or a name is missing before \"{}\"", mRest));
        if (std::isdigit(word[0])) return Literal(std::string(word));
        // A bare word is asked of mNames first and then called without arguments. So a column or
        // parameter hides a curve of the same name, and a curve without parameters needs no
        // brackets.
        if (!Take("(")) {
            auto value = mNames(word);
            return value ? *value : Call(word, {});
        }
        Arguments arguments;
        do arguments.push_back(Comparison());
        while (Take(","));
        Expect(")");
        return Call(word, arguments);
    }

    static bool IsWordLetter(unsigned char letter) { return std::isalnum(letter) || letter == '_' || letter == '.'; }

    // strtold has to use up the whole word: 1e3 is 1000, but 1e-3 fails, since the word ends
    // before the minus and leaves 1e.
    static Number Literal(const std::string& word) {
        char* end = nullptr;
        Number value = std::strtold(word.c_str(), &end);
        if (*end) Fail(fmt::format("\"{}\" is no number", word));
        return value;
    }

    Number Call(std::string_view name, const Arguments& arguments) const {
        auto needs = [&](size_t least, size_t most) {
            if (arguments.size() >= least && arguments.size() <= most) return;
            Fail(fmt::format("{} takes {}{}, not {}", name, least, most > least ? " or more" : "", arguments.size()));
        };
        if (auto found = mCurves.mCurves.find(name); found != mCurves.mCurves.end()) {
            auto& parameters = found->second.parameters;
            needs(parameters.size(), parameters.size());
            // Parameters are matched by position. An unknown word gets the index
            // parameters.size(), which equals arguments.size() after the check above, and so has
            // no value.
            Names names = [&](std::string_view word) -> std::optional<Number> {
                size_t index = size_t(std::ranges::find(parameters, word) - parameters.begin());
                return index < arguments.size() ? std::optional(arguments[index]) : std::nullopt;
            };
            return Evaluation(mCurves, found->second.formula, names).Result();
        }
        auto function = std::ranges::find(functions, name, &Function::name);
        if (function == std::end(functions)) Fail(fmt::format("no column or curve is called {}", name));
        needs(function->least, function->most);
        // Pick turns its index into a size_t, which is undefined for NaN or infinity.
        if (function->call == Pick) Finite(arguments[0]);
        return function->call(arguments);
    }

    bool Take(std::string_view sign) {
        while (mRest.starts_with(' ')) mRest.remove_prefix(1);
        if (!mRest.starts_with(sign)) return false;
        mRest.remove_prefix(sign.size());
        return true;
    }

    void Expect(std::string_view sign) {
        if (!Take(sign)) Fail(fmt::format("a \"{}\" is missing", sign));
    }

    const Curves& mCurves;
    const Names& mNames;
    std::string_view mRest;
};

Curves::Curves(const std::string& file, std::string_view text) {
    int number = 0;
    for (std::string_view line : Pieces(text, '\n')) {
        ++number;
        line = Trimmed(line.substr(0, line.find('#')));
        try {
            if (!line.empty()) Define(line);
        } catch (const std::invalid_argument& error) {
            throw ContentError(file, number, error.what());
        }
    }
}

void Curves::Define(std::string_view line) {
    // The first = ends the head, so the formula itself may compare: same(a, b) = a == b.
    size_t equals = line.find('=');
    if (equals == line.npos) Fail("a curve is written name(parameters) = formula");
    std::string_view head = Trimmed(line.substr(0, equals));
    Curve curve{{}, std::string(line.substr(equals + 1))};
    if (size_t open = head.find('('); open != head.npos && head.ends_with(')')) {
        for (auto parameter : Pieces(head.substr(open + 1, head.size() - open - 2), ',')) {
            curve.parameters.emplace_back(Trimmed(parameter));
        }
        head = Trimmed(head.substr(0, open));
    }
    if (mCurves.contains(head) || std::ranges::count(functions, head, &Function::name)) {
        Fail(fmt::format("{} is defined already", head));
    }
    // A trial before it is known shows its faults here, and keeps it from calling itself.
    Names ones = [&](std::string_view word) {
        return std::ranges::count(curve.parameters, word) ? std::optional<Number>(1) : std::nullopt;
    };
    // Each parameter is 1 in the trial. The result doesn't go through Finite, since a curve like 1
    // / (stage - 1) is infinite there and yet of use at other stages.
    Evaluation(*this, curve.formula, ones).Result();
    mCurves.emplace(head, std::move(curve));
}

Number Curves::Evaluate(std::string_view formula, const Names& names) const {
    return Finite(Evaluation(*this, formula, names).Result());
}

// llround must stay within 64 bits, which end near 9.2e18. Beyond, 1.5e20 has the logarithm 20.17,
// so zeros is 20 - 14 = 6: the value divided by 10^6 gives fifteen digits, and six zeros follow.
// The value must be finite.
std::string WholeText(Number value) {
    if (std::abs(value) < 9e18L) return std::to_string(std::llround(value));
    int zeros = int(std::log10(std::abs(value))) - 14;
    return std::to_string(std::llround(value / std::pow(Number(10), zeros))) + std::string(size_t(zeros), '0');
}

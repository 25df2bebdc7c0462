// The arithmetic of table cells: numbers, names, + - * / % ^, comparisons (which give 1 or 0), brackets and calls.
//
//     floor ceil round sqrt abs     min(a, b, ...)  max(a, b, ...)  if(condition, then, else)
//     nice(x)                       x with three leading digits: 12345 gives 12300
//     pick(i, a, b, ...)            a for 0, b for 1, and from the start again after the last
//
// Curves are formulas with names, one a line in a file that all tables share, so that what belongs together is tuned in
// one place. A curve may use those above it:
//
//     growth = 1.06                 # a remark
//     power(stage) = growth ^ (stage - 1)
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Exact for all whole numbers of 64 bits, and reaches thousands of digits.
using Number = long double;

class Curves {
public:
    // The value of a name, or none when it means nothing.
    using Names = std::function<std::optional<Number>(std::string_view)>;

    Curves() = default;
    // Throws ContentError.
    Curves(const std::string& file, std::string_view text);

    // Throws std::invalid_argument, which says what is wrong with the formula.
    Number Evaluate(std::string_view formula, const Names& names) const;

private:
    class Evaluation;
    struct Curve {
        std::vector<std::string> parameters;
        std::string formula;
    };

    void Define(std::string_view line);

    std::map<std::string, Curve, std::less<>> mCurves;
};

// The nearest whole number in decimal digits. Beyond 64 bits only the first fifteen count, the others are zeros.
std::string WholeText(Number value);

// A whole number without an upper limit, exact to the last digit: currency, damage and experience of an idle game
// outgrow 64 bits within weeks. Most values still fit 64 bits, so those are plain inline arithmetic; only beyond does a
// number keep its digits in a shared, never changing block, which also makes a copy cheap.
#pragma once

#include <fmt/format.h>

#include <compare>
#include <concepts>
#include <cstdint>
#include <functional>
#include <iosfwd>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

class BigInteger {
public:
    BigInteger() = default;
    template <std::signed_integral T>
    BigInteger(T value) : mSmall(value) {}
    template <std::unsigned_integral T>
        requires(!std::same_as<T, bool>)
    BigInteger(T value) {
        if (std::in_range<int64_t>(value)) {
            mSmall = static_cast<int64_t>(value);
        } else {
            *this = FromUnsigned(value);
        }
    }
    // The whole part of a real number; infinity and NaN throw std::domain_error.
    explicit BigInteger(double value);

    // Reads decimal digits with an optional sign, white space around them allowed; anything else gives none.
    static std::optional<BigInteger> Parse(std::string_view text);

    // The decimal digits, with a leading "-" when negative.
    std::string ToString() const;
    // The value as 64 bits; throws std::overflow_error when it doesn't fit.
    int64_t ToInt64() const;
    // The nearest real number; infinity beyond the range of double.
    double ToDouble() const;
    // The natural logarithm, also of numbers beyond the range of double; of 0 it is -infinity, of a negative number NaN.
    double Log() const;

    bool IsZero() const { return !mWide && mSmall == 0; }

    friend BigInteger operator+(const BigInteger& a, const BigInteger& b) {
        int64_t result;
        if (BothSmall(a, b) && !__builtin_add_overflow(a.mSmall, b.mSmall, &result)) return result;
        return Add(a, b);
    }
    friend BigInteger operator-(const BigInteger& a, const BigInteger& b) {
        int64_t result;
        if (BothSmall(a, b) && !__builtin_sub_overflow(a.mSmall, b.mSmall, &result)) return result;
        return Subtract(a, b);
    }
    friend BigInteger operator*(const BigInteger& a, const BigInteger& b) {
        int64_t result;
        if (BothSmall(a, b) && !__builtin_mul_overflow(a.mSmall, b.mSmall, &result)) return result;
        return Multiply(a, b);
    }
    // Division truncates toward zero, and the remainder has the sign of the dividend; by zero throws std::domain_error.
    friend BigInteger operator/(const BigInteger& a, const BigInteger& b) {
        if (BothSmall(a, b) && b.mSmall > 0) return a.mSmall / b.mSmall;
        return Divide(a, b);
    }
    friend BigInteger operator%(const BigInteger& a, const BigInteger& b) {
        if (BothSmall(a, b) && b.mSmall > 0) return a.mSmall % b.mSmall;
        return Remainder(a, b);
    }
    BigInteger operator-() const { return BigInteger() - *this; }

    BigInteger& operator+=(const BigInteger& other) { return *this = *this + other; }
    BigInteger& operator-=(const BigInteger& other) { return *this = *this - other; }
    BigInteger& operator*=(const BigInteger& other) { return *this = *this * other; }
    BigInteger& operator/=(const BigInteger& other) { return *this = *this / other; }
    BigInteger& operator%=(const BigInteger& other) { return *this = *this % other; }
    BigInteger& operator++() { return *this += 1; }
    BigInteger& operator--() { return *this -= 1; }

    friend bool operator==(const BigInteger& a, const BigInteger& b) { return (a <=> b) == 0; }
    friend std::strong_ordering operator<=>(const BigInteger& a, const BigInteger& b) {
        if (BothSmall(a, b)) return a.mSmall <=> b.mSmall;
        return Compare(a, b);
    }

    friend std::ostream& operator<<(std::ostream& out, const BigInteger& value);
    friend struct std::hash<BigInteger>;

private:
    // Holds the big-number library's type, whose header is too heavy to be included everywhere.
    struct Wide;

    static bool BothSmall(const BigInteger& a, const BigInteger& b) { return !a.mWide && !b.mWide; }

    static BigInteger FromUnsigned(uint64_t value);
    static BigInteger Add(const BigInteger& a, const BigInteger& b);
    static BigInteger Subtract(const BigInteger& a, const BigInteger& b);
    static BigInteger Multiply(const BigInteger& a, const BigInteger& b);
    static BigInteger Divide(const BigInteger& a, const BigInteger& b);
    static BigInteger Remainder(const BigInteger& a, const BigInteger& b);
    static std::strong_ordering Compare(const BigInteger& a, const BigInteger& b);

    int64_t mSmall = 0;
    // Set only for a value that doesn't fit mSmall, so that every value has exactly one representation.
    std::shared_ptr<const Wide> mWide;
};

// The text form used in records and tables.
std::string ToText(const BigInteger& value);
bool FromText(std::string_view text, BigInteger& value);

template <>
struct std::hash<BigInteger> {
    size_t operator()(const BigInteger& value) const;
};

template <>
struct fmt::formatter<BigInteger> : fmt::formatter<std::string> {
    template <class Context>
    auto format(const BigInteger& value, Context& context) const {
        return fmt::formatter<std::string>::format(value.ToString(), context);
    }
};

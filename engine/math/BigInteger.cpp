/*
 * Does the work that the inline operators of the header hand over: a wide operand, a result beyond
 * 64 bits or a divisor that isn't positive. It also converts to and from text and double.
 * Wide::Apply unpacks the operands for the library, and Wide::Pack turns the result back into a
 * BigInteger, in the small form whenever it fits. IsZero, ToInt64 and the hash rely on that, so a
 * new operation must return through Pack too.
 */
#include "engine/math/BigInteger.h"

#include <boost/multiprecision/cpp_int.hpp>
#include <charconv>
#include <cmath>
#include <numbers>
#include <ostream>

namespace {

// 512 bits, 154 digits, lie in the number itself; only beyond does it allocate.
using Number =
    boost::multiprecision::number<boost::multiprecision::cpp_int_backend<512>, boost::multiprecision::et_off>;

constexpr std::string_view kWhiteSpace = " \t\n\v\f\r";

}  // namespace

struct BigInteger::Wide {
    Number number;

    // 2^63 - 1 goes into mSmall, 2^63 gets a block of its own. The block is const because copies
    // share it.
    static BigInteger Pack(Number&& number) {
        if (number >= INT64_MIN && number <= INT64_MAX) return static_cast<int64_t>(number);
        BigInteger result;
        result.mWide = std::make_shared<const Wide>(Wide{std::move(number)});
        return result;
    }

    // Applies an operation of the library, which has faster forms for a machine word on either side.
    template <class Operation>
    static auto Apply(const BigInteger& a, const BigInteger& b, Operation operation) {
        // The left side becomes a Number even when both are small: after an overflow, as in
        // INT64_MAX + 1, plain 64-bit operands would only overflow again.
        if (!a.mWide)
            return b.mWide ? operation(Number(a.mSmall), b.mWide->number) : operation(Number(a.mSmall), b.mSmall);
        return b.mWide ? operation(a.mWide->number, b.mWide->number) : operation(a.mWide->number, b.mSmall);
    }
};

BigInteger::BigInteger(double value) {
    if (!std::isfinite(value)) throw std::domain_error("infinity and NaN are no whole numbers");
    constexpr double limit = 0x1p63;
    // The cast is defined only inside this range. -2^63 takes the other branch, yet Pack still
    // stores it small. Both ways cut off the fraction: -2.9 becomes -2.
    if (value > -limit && value < limit) {
        mSmall = static_cast<int64_t>(value);
    } else {
        *this = Wide::Pack(Number(value));
    }
}

BigInteger BigInteger::FromUnsigned(uint64_t value) {
    return Wide::Pack(Number(value));
}

std::optional<BigInteger> BigInteger::Parse(std::string_view text) {
    auto first = text.find_first_not_of(kWhiteSpace);
    if (first == text.npos) return {};
    text = text.substr(first, text.find_last_not_of(kWhiteSpace) - first + 1);

    bool negative = text.front() == '-';
    if (negative || text.front() == '+') text.remove_prefix(1);
    if (text.empty() || text.find_first_not_of("0123456789") != text.npos) return {};

    // The library would read a leading 0 as the mark of an octal number. At least one digit stays:
    // "007" becomes "7" and "000" becomes "0".
    text.remove_prefix(std::min(text.find_first_not_of('0'), text.size() - 1));
    int64_t small = 0;
    // Fails when the digits exceed INT64_MAX. What it reads is not negative, so -small can't
    // overflow; "-9223372036854775808" goes through Number, and Pack makes it small again.
    if (std::from_chars(text.data(), text.data() + text.size(), small).ec == std::errc()) {
        return negative ? -small : small;
    }
    Number number(std::string{text});
    return Wide::Pack(negative ? -std::move(number) : std::move(number));
}

std::string BigInteger::ToString() const {
    return mWide ? mWide->number.str() : std::to_string(mSmall);
}

int64_t BigInteger::ToInt64() const {
    if (mWide) throw std::overflow_error("a big number doesn't fit 64 bits");
    return mSmall;
}

double BigInteger::ToDouble() const {
    return mWide ? mWide->number.convert_to<double>() : static_cast<double>(mSmall);
}

double BigInteger::Log() const {
    if (!mWide) return std::log(static_cast<double>(mSmall));
    if (mWide->number < 0) return std::nan("");
    // Keeps the top 63 bits, which a double can hold, and adds the rest back as a multiple of ln
    // 2. For 2^100, msb is 100 and 38 bits are shifted out: log(2^62) + 38 ln 2. A wide positive
    // number has msb of at least 63, so the difference stays above zero.
    auto surplusBits = boost::multiprecision::msb(mWide->number) - 62;
    return std::log(Number(mWide->number >> surplusBits).convert_to<double>()) + surplusBits * std::numbers::ln2;
}

BigInteger BigInteger::Add(const BigInteger& a, const BigInteger& b) {
    return Wide::Apply(a, b, [](const auto& x, const auto& y) { return Wide::Pack(x + y); });
}

BigInteger BigInteger::Subtract(const BigInteger& a, const BigInteger& b) {
    return Wide::Apply(a, b, [](const auto& x, const auto& y) { return Wide::Pack(x - y); });
}

BigInteger BigInteger::Multiply(const BigInteger& a, const BigInteger& b) {
    return Wide::Apply(a, b, [](const auto& x, const auto& y) { return Wide::Pack(x * y); });
}

BigInteger BigInteger::Divide(const BigInteger& a, const BigInteger& b) {
    // INT64_MIN / -1 also arrives here, because its result, 2^63, doesn't fit 64 bits.
    if (b.IsZero()) throw std::domain_error("a big number was divided by zero");
    return Wide::Apply(a, b, [](const auto& x, const auto& y) { return Wide::Pack(x / y); });
}

BigInteger BigInteger::Remainder(const BigInteger& a, const BigInteger& b) {
    if (b.IsZero()) throw std::domain_error("a big number was divided by zero");
    return Wide::Apply(a, b, [](const auto& x, const auto& y) { return Wide::Pack(Number(x % y)); });
}

std::strong_ordering BigInteger::Compare(const BigInteger& a, const BigInteger& b) {
    return Wide::Apply(a, b, [](const auto& x, const auto& y) { return x.compare(y) <=> 0; });
}

std::ostream& operator<<(std::ostream& out, const BigInteger& value) {
    return out << value.ToString();
}

size_t std::hash<BigInteger>::operator()(const BigInteger& value) const {
    // Two different hash functions are fine, since equal values have the same form.
    return value.mWide ? boost::multiprecision::hash_value(value.mWide->number) : std::hash<int64_t>()(value.mSmall);
}

std::string ToText(const BigInteger& value) {
    return value.ToString();
}

bool FromText(std::string_view text, BigInteger& value) {
    auto parsed = BigInteger::Parse(text);
    if (parsed) value = *std::move(parsed);
    return parsed.has_value();
}

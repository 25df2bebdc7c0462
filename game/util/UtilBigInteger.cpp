/*
 * Writes big numbers in short form and multiplies or divides them by fractions. The text methods
 * cut and punctuate the digits from ToString, so they never round. The methods with a
 * multiplyOffset scale the factor up to a whole number first, which leaves the rest to integer
 * arithmetic.
 */
#include "game/util/UtilBigInteger.h"

namespace {

// The units "", "a" to "z", "aa" to "zz" and "AA" to "ZZ".
std::vector<std::string> MakeNumberUnits() {
    std::vector<std::string> units = {""};
    for (char letter = 'a'; letter <= 'z'; ++letter) units.push_back({letter});
    for (char start : {'a', 'A'}) {
        for (int first = 0; first < 26; ++first) {
            for (int second = 0; second < 26; ++second) {
                units.push_back({static_cast<char>(start + first), static_cast<char>(start + second)});
            }
        }
    }
    return units;
}

}  // namespace

std::string UtilBigInteger::BigIntegerToString(const BigInteger& value, int decimalPlaces) {
    if (value < 1'000'000) return ToCommaString(value);

    std::string text = value.ToString();
    // Unit 1 starts at a million: 1234567 has 7 digits, so unit and wholeDigits are both 1, and
    // two decimals give 1.23a. With 0 to 6 decimals, resize only ever cuts digits off.
    int unit = (static_cast<int>(text.size()) - 4) / 3;
    size_t wholeDigits = text.size() - 3 * (unit + 1);
    text.resize(wholeDigits + decimalPlaces);
    if (decimalPlaces > 0) text.insert(wholeDigits, 1, '.');
    return text += GetCountingUnit(unit);
}

std::string UtilBigInteger::ToCommaString(const BigInteger& value) {
    std::string text = value.ToString();
    // Keeps a comma from following the minus: -123456 becomes -123,456.
    int firstDigit = text[0] == '-';
    for (int i = static_cast<int>(text.size()) - 3; i > firstDigit; i -= 3) text.insert(i, 1, ',');
    return text;
}

std::string UtilBigInteger::GetThousandUnitNumbers(const BigInteger& value, int index) {
    std::string digits = value.ToString();
    if (index >= 1) digits.erase(digits.size() - std::min(digits.size(), size_t(3) * index));
    return digits;
}

const std::string& UtilBigInteger::GetCountingUnit(int index) {
    static const std::vector<std::string> NUMBER_UNITS = MakeNumberUnits();
    return NUMBER_UNITS.at(index < static_cast<int>(NUMBER_UNITS.size()) ? index : index % 4);
}

double UtilBigInteger::BitintegerDivide(const BigInteger& first, const BigInteger& second) {
    // The quotient is second over first, so 4 and 1 give 0.25. The detour through logarithms also
    // serves numbers too large for a double.
    return first.IsZero() ? 0 : std::exp(second.Log() - first.Log());
}

BigInteger UtilBigInteger::BigIntegerDivideByFloat(const BigInteger& dividend, float divisor, int multiplyOffset) {
    return dividend * multiplyOffset / BigInteger(static_cast<float>(multiplyOffset) * divisor);
}

BigInteger UtilBigInteger::BigIntegerMultiplyByFloat(const BigInteger& target, float targetMultiply,
                                                     int multiplyOffset) {
    // Multiplying before dividing saves the fraction: 10 by 1.25 with an offset of 100 is 1250 /
    // 100 = 12.
    return target * BigInteger(static_cast<float>(multiplyOffset) * targetMultiply) / multiplyOffset;
}

BigInteger UtilBigInteger::BigIntegerMultiply(const BigInteger& target, double targetMultiply, int multiplyOffset) {
    return target * BigInteger(multiplyOffset * targetMultiply) / multiplyOffset;
}

BigInteger UtilBigInteger::BIntPow(const BigInteger& target, int pow) {
    BigInteger result = target;
    for (int i = 1; i < pow; ++i) result *= target;
    return result;
}

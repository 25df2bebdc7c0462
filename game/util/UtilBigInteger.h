// What the game does with big numbers: show them short with a unit letter, and scale them by real factors without
// leaving whole numbers, so that the result is the same on every device and on the server.
#pragma once

#include <string>

#include "engine/math/BigInteger.h"

struct UtilBigInteger {
    // The text on screen: 12345678901 is "12.34b". Below a million, and for negative numbers, all digits with commas.
    static std::string BigIntegerToString(const BigInteger& value, int decimalPlaces);
    // All digits with a comma between thousands.
    static std::string ToCommaString(const BigInteger& value);
    // The decimal digits without the last 3 * index ones.
    static std::string GetThousandUnitNumbers(const BigInteger& value, int index);
    // The unit letters for 1000 to the power index + 1: "a" is a million, "b" a billion, "aa" follows "z".
    static const std::string& GetCountingUnit(int index);

    // The fill of a gauge: second / first, and 0 when first is zero.
    static double BitintegerDivide(const BigInteger& first, const BigInteger& second);
    // Scale by a real factor. `multiplyOffset` sets the precision: with 1000, 1.2345 acts as 1.234. Where the factor is
    // a float, it is multiplied by the offset in single precision.
    static BigInteger BigIntegerDivideByFloat(const BigInteger& dividend, float divisor, int multiplyOffset);
    static BigInteger BigIntegerMultiplyByFloat(const BigInteger& target, float targetMultiply, int multiplyOffset);
    static BigInteger BigIntegerMultiply(const BigInteger& target, double targetMultiply, int multiplyOffset);
    // target to the power pow; a power below 2 gives target itself.
    static BigInteger BIntPow(const BigInteger& target, int pow);
};

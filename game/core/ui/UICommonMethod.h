// How amounts are written on screens.
#pragma once

#include <string>

class BigInteger;
class Text;

struct UICommonMethod {
    // Short: 1234567 is "1.23a". Below a million all digits with commas.
    static std::string GetResourceUnit(const BigInteger& value);
    static std::string GetResourceUnit(int64_t value);
    static void SetResourceUnit(Text& label, int64_t value);
    // All digits with commas; of fractions two decimals at most.
    static std::string GetThousandCommaText(const BigInteger& value);
    static std::string GetThousandCommaText(int64_t value);
    static std::string GetThousandCommaText(int value) { return GetThousandCommaText(int64_t(value)); }
    static std::string GetThousandCommaText(double value);
};

/*
 * Turns amounts into text: whole numbers go through BigInteger to UtilBigInteger, while fractions
 * are rounded, trimmed and grouped here.
 */
#include "game/core/ui/UICommonMethod.h"

#include "engine/ui/Text.h"
#include "game/util/UtilBigInteger.h"

std::string UICommonMethod::GetResourceUnit(const BigInteger& value) {
    return UtilBigInteger::BigIntegerToString(value, 2);
}

std::string UICommonMethod::GetResourceUnit(int64_t value) {
    return GetResourceUnit(BigInteger(value));
}

void UICommonMethod::SetResourceUnit(Text& label, int64_t value) {
    label.text = GetResourceUnit(value);
}

std::string UICommonMethod::GetThousandCommaText(const BigInteger& value) {
    return UtilBigInteger::ToCommaString(value);
}

std::string UICommonMethod::GetThousandCommaText(int64_t value) {
    return GetThousandCommaText(BigInteger(value));
}

std::string UICommonMethod::GetThousandCommaText(double value) {
    std::string text = fmt::format("{:.2f}", value);
    size_t point = text.find('.');
    // The fixed decimals guarantee a point, which protects the zeros before it: "100.00" becomes
    // "100." and then "100".
    text.resize(text.find_last_not_of('0') + 1);
    if (text.ends_with('.')) text.pop_back();
    size_t firstDigit = value < 0;
    // Works from the right, so that the positions still to come stay valid: "-1234567.5" gets
    // commas at 5 and 2 and becomes "-1,234,567.5".
    for (size_t at = point; at > firstDigit + 3; text.insert(at, ",")) at -= 3;
    return text == "-0" ? "0" : text;
}

/*
 * Checks exact integer arithmetic on both sides of the 64-bit limits, and then the helpers that
 * shorten, scale and divide such numbers. The arithmetic cases are decimal strings that get
 * parsed, computed on and printed back, so a fault in parsing or printing shows up there too.
 * Values that leave the 64-bit range and return are compared with ones that never left, since
 * equality and hash may depend on the value alone. The tests share no state and can run in any
 * order.
 */
#include "engine/math/BigInteger.h"

#include <unordered_set>

#include "engine/reflect/Text.h"
#include "game/util/UtilBigInteger.h"

namespace {

// For table entries known to be numbers: value() throws on text that Parse rejects, so a typo ends
// the test instead of passing as some other value.
BigInteger Big(std::string_view digits) {
    return BigInteger::Parse(digits).value();
}

// Goes through text, so it doesn't lean on the multiplication under test. The exponent must not be
// negative, since it is the length of the string of zeros.
BigInteger PowerOfTen(int exponent) {
    return Big("1" + std::string(exponent, '0'));
}

}  // namespace

// The expected values were computed by Python.
TEST(BigIntegerTest, ArithmeticIsExactOnBothSidesOf64Bits) {
    struct {
        std::string a, b, sum, difference, product, quotient, remainder;
    } cases[] = {
        {"-7", "2", "-5", "-9", "-14", "-3", "-1"},
        {"9223372036854775807", "1", "9223372036854775808", "9223372036854775806", "9223372036854775807",
         "9223372036854775807", "0"},
        {"-9223372036854775808", "-1", "-9223372036854775809", "-9223372036854775807", "9223372036854775808",
         "9223372036854775808", "0"},
        {"-9223372036854775808", "9223372036854775808", "0", "-18446744073709551616",
         "-85070591730234615865843651857942052864", "-1", "0"},
        {"4371257431375131704", "414002", "4371257431375545706", "4371257431374717702", "1809709319104167275719408",
         "10558541821960", "47784"},
        {"372313160852745036894362330650391555891", "585033575357898132", "372313160852745036894947364225749454023",
         "372313160852745036893777297075033657759", "217815699646481662286028667422494006563665523246962495612",
         "636396228413010339677", "300950308307772527"},
        {"-198180833559400664", "96821276176481516107095282492951903515713637956470304494747",
         "96821276176481516107095282492951903515713439775636745094083",
         "-96821276176481516107095282492951903515713836137303863895411",
         "-19188121218940048053658201588859321005504627506427846191237696014894656312008", "0", "-198180833559400664"},
    };
    for (auto& [a, b, sum, difference, product, quotient, remainder] : cases) {
        SCOPED_TRACE(a + " and " + b);
        EXPECT_EQ((Big(a) + Big(b)).ToString(), sum);
        EXPECT_EQ((Big(a) - Big(b)).ToString(), difference);
        EXPECT_EQ((Big(a) * Big(b)).ToString(), product);
        // Division cuts toward zero and the remainder takes the sign of the dividend: -7 / 2 is -3
        // with remainder -1, where rounding down would give -4 and 1.
        EXPECT_EQ((Big(a) / Big(b)).ToString(), quotient);
        EXPECT_EQ((Big(a) % Big(b)).ToString(), remainder);
        EXPECT_EQ((Big(a) + Big(b)) - Big(b), Big(a));  // a value that returns into 64 bits equals one that never left
        // Equal values need equal hashes, or an unordered container could hold one amount twice.
        // With 9223372036854775807 and 1 the sum needs more than 64 signed bits, and the
        // subtraction brings it back.
        EXPECT_EQ(std::hash<BigInteger>()(Big(sum) - Big(b)), std::hash<BigInteger>()(Big(a)));
    }
    BigInteger huge = PowerOfTen(170);
    // (10^170 + 1) * (10^170 - 1) is 10^340 - 1, which is written as 340 nines.
    EXPECT_EQ(((huge + 1) * (huge - 1)).ToString(), std::string(340, '9'));
    EXPECT_THROW(huge / 0, std::domain_error);
    EXPECT_THROW(BigInteger(1) % 0, std::domain_error);
}

TEST(BigIntegerTest, OrdersByValue) {
    // Has to stay strictly ascending, because the positions serve as the expected order.
    BigInteger ascending[] = {Big("-100000000000000000000"), INT64_MIN, -1, 0, INT64_MAX, UINT64_MAX, PowerOfTen(30)};
    for (auto* a = std::begin(ascending); a != std::end(ascending); ++a) {
        // Both pointers lie in one array, so comparing them gives the order their values should
        // have. Each pair is tried both ways round, and each value against itself.
        for (auto* b = std::begin(ascending); b != std::end(ascending); ++b) EXPECT_EQ(*a <=> *b, a <=> b);
    }
}

TEST(BigIntegerTest, ParsesWholeDecimalNumbersOnly) {
    EXPECT_EQ(BigInteger::Parse(" \t+0012 "), 12);
    EXPECT_EQ(BigInteger::Parse("-000"), 0);
    EXPECT_EQ(Big("-9223372036854775808"), INT64_MIN);
    // The length of the text doesn't decide the size of the number: these are more digits than 64
    // bits can hold, yet the value must equal a plain 17.
    EXPECT_EQ(Big("0000000000000000000000000000000000000000000017"), 17);
    // The last text passes the 64-bit range before its bad character comes, so long input has to
    // be checked to its end as well.
    for (auto text : {"", " ", "-", "+-1", "- 1", "1 2", "1.5", "1,000", "0x10", "1e3", "12345678901234567890123x"}) {
        EXPECT_EQ(BigInteger::Parse(text), std::nullopt) << text;
    }
}

TEST(BigIntegerTest, TablesHoldListsOfThem) {
    std::vector<BigInteger> amounts;
    // The entry x is left out and neither becomes 0 nor fails the call: four entries give three
    // amounts.
    ASSERT_TRUE(ReadText("5;100000000000000000000000000000;x;-3", amounts));
    EXPECT_EQ(amounts, (std::vector<BigInteger>{5, PowerOfTen(29), -3}));
}

TEST(BigIntegerTest, ConvertsRealAndMachineNumbers) {
    EXPECT_EQ(BigInteger(-3.9), -3);
    EXPECT_EQ(BigInteger(0x1p63).ToString(), "9223372036854775808");
    // The double nearest to 1e30 is not a power of ten, and the conversion keeps its exact value.
    EXPECT_EQ(BigInteger(-1e30).ToString(), "-1000000000000000019884624838656");
    EXPECT_THROW(BigInteger(std::nan("")), std::domain_error);
    EXPECT_THROW(BigInteger(-INFINITY), std::domain_error);

    EXPECT_EQ(PowerOfTen(40).ToDouble(), 1e40);
    EXPECT_EQ(PowerOfTen(400).ToDouble(), INFINITY);
    EXPECT_DOUBLE_EQ(PowerOfTen(400).Log(), 921.0340371976182);
    EXPECT_EQ((PowerOfTen(30) / PowerOfTen(12)).ToInt64(), 1'000'000'000'000'000'000);
    // 10^19 is just past the largest int64_t, about 9.22 * 10^18. The 10^18 above still fits.
    EXPECT_THROW(PowerOfTen(19).ToInt64(), std::overflow_error);
    EXPECT_EQ(fmt::format("{:>25}", PowerOfTen(20)), "    100000000000000000000");
}

TEST(UtilBigIntegerTest, ShowsAmountsInShortForm) {
    struct {
        BigInteger value;
        int decimalPlaces;
        std::string text;
    } cases[] = {
        {0, 2, "0"},
        {-12, 2, "-12"},
        {-123, 2, "-123"},
        {999'999, 2, "999,999"},
        {-1'000'000'000, 2, "-1,000,000,000"},
        {1'000'000, 2, "1.00a"},
        {1'234'567, 2, "1.23a"},
        {1'234'567, 0, "1a"},
        {1'234'567, 3, "1.234a"},
        {12'345'678, 2, "12.34a"},
        {999'999'999, 2, "999.99a"},
        {1'000'000'000, 2, "1.00b"},
        {12'345'678'901, 2, "12.34b"},
        {PowerOfTen(81), 2, "1.00z"},
        {PowerOfTen(84), 2, "1.00aa"},
        {PowerOfTen(2109), 2, "1.00zz"},
        {PowerOfTen(2112), 2, "1.00AA"},
        {PowerOfTen(4139), 2, "100.00ZZ"},
        {PowerOfTen(4140), 2, "1.00c"},  // past the last unit the letters start over
    };
    for (auto& [value, decimalPlaces, text] : cases) {
        EXPECT_EQ(UtilBigInteger::BigIntegerToString(value, decimalPlaces), text);
    }
    // The second argument says how many groups of three digits are dropped: two leave 1 of
    // 1,234,567, none leaves it whole.
    EXPECT_EQ(UtilBigInteger::GetThousandUnitNumbers(1'234'567, 2), "1");
    EXPECT_EQ(UtilBigInteger::GetThousandUnitNumbers(1'234'567, 0), "1234567");
}

TEST(UtilBigIntegerTest, ScalesInWholeNumbers) {
    EXPECT_EQ(UtilBigInteger::BigIntegerMultiplyByFloat(1000, 1.5f, 1000), 1500);
    EXPECT_EQ(UtilBigInteger::BigIntegerMultiplyByFloat(7, 0.5f, 1000), 3);
    EXPECT_EQ(UtilBigInteger::BigIntegerMultiplyByFloat(-7, 0.5f, 1000), -3);
    // The factor becomes a whole number first: 1.2345 * 1000 is cut to 1234, and 10000 * 1234 /
    // 1000 is 12340. The last argument thus sets how many digits of the factor count.
    EXPECT_EQ(UtilBigInteger::BigIntegerMultiply(10000, 1.2345, 1000), 12340);
    // The same factor in single and in double precision.
    EXPECT_EQ(UtilBigInteger::BigIntegerMultiplyByFloat(1'000'000'000, 1.1f, 1'000'000'000), 1'100'000'000);
    // As a double, 1.1f is about 1.1000000238, so the excess shows at this precision. In single
    // precision the scaled factor rounds back to 1,100,000,000.
    EXPECT_EQ(UtilBigInteger::BigIntegerMultiply(1'000'000'000, 1.1f, 1'000'000'000), 1'100'000'023);

    EXPECT_EQ(UtilBigInteger::BigIntegerDivideByFloat(1000, 0.5f, 1000), 2000);
    EXPECT_EQ(UtilBigInteger::BigIntegerDivideByFloat(1000, 3, 1000), 333);

    EXPECT_EQ(UtilBigInteger::BIntPow(5, 0), 5);
    EXPECT_EQ(UtilBigInteger::BIntPow(5, 1), 5);
    EXPECT_EQ(UtilBigInteger::BIntPow(5, 3), 125);
}

TEST(UtilBigIntegerTest, RatioFillsAGauge) {
    EXPECT_EQ(UtilBigInteger::BitintegerDivide(0, 5), 0);
    EXPECT_EQ(UtilBigInteger::BitintegerDivide(5, 0), 0);
    EXPECT_EQ(UtilBigInteger::BitintegerDivide(PowerOfTen(500), PowerOfTen(500)), 1);
    // The second argument is divided by the first: 50 / 200 is 0.25. A zero in either place gives
    // 0.
    EXPECT_DOUBLE_EQ(UtilBigInteger::BitintegerDivide(200, 50), 0.25);
    // As doubles both numbers would be infinite, so the ratio can't be formed by converting them
    // first.
    EXPECT_NEAR(UtilBigInteger::BitintegerDivide(PowerOfTen(500), PowerOfTen(499)), 0.1, 1e-12);
}

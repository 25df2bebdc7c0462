/*
 * Compares checksums, Base64, AES and URL escaping with fixed expected text, then runs encoders
 * and decoders against each other. Input that can't be decoded has to throw, except in URLs, where
 * broken escapes pass through.
 */
#include "engine/device/Bytes.h"

#include <gtest/gtest.h>

#include "tests/support/TempFolder.h"

namespace {

// Each pair of digits becomes one byte, so "2b7e" gives 0x2b and 0x7e. Text that isn't hexadecimal
// makes std::stoi throw.
std::string Hex(std::string_view digits) {
    std::string bytes;
    for (std::size_t i = 0; i < digits.size(); i += 2) {
        bytes += static_cast<char>(std::stoi(std::string(digits.substr(i, 2)), nullptr, 16));
    }
    return bytes;
}

}  // namespace

TEST(BytesTest, ChecksumsMatchOtherTools) {
    EXPECT_EQ(Crc32("123456789"), 0xCBF43926u);
    EXPECT_EQ(ToHex(Sha256("abc")), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");

    TempFolder folder;
    std::string big(200'000, 'x');
    TempFolder::Write(folder / "big", big);
    EXPECT_EQ(Crc32OfFile(folder / "big"), Crc32(big));
    EXPECT_THROW(Crc32OfFile(folder / "missing"), std::runtime_error);
    EXPECT_THROW(Crc32OfFile(folder.Path()), std::runtime_error);
}

TEST(BytesTest, Base64RefusesBrokenText) {
    // The last plain text needs its length of 2, because without it the string would end at the
    // zero byte.
    const std::pair<std::string, std::string> cases[] = {
        {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {std::string("\0\xff", 2), "AP8="}};
    for (const auto& [plain, text] : cases) {
        EXPECT_EQ(ToBase64(plain), text);
        EXPECT_EQ(FromBase64(text), plain);
    }
    for (auto broken : {"Zg", "Zg=", "====", "Z===", "Zg==Zg==", " Zg=", "Zm9v\n", "Zm9\xff"}) {
        EXPECT_THROW(FromBase64(broken), std::runtime_error) << broken;
    }
}

TEST(BytesTest, AesMatchesThePublishedVectors) {
    // NIST SP 800-38A, first blocks.
    auto key = Hex("2b7e151628aed2a6abf7158809cf4f3c");
    auto start = Hex("000102030405060708090a0b0c0d0e0f");
    auto plain = Hex("6bc1bee22e409f96e93d7e117393172a");
    // One block is 16 bytes or 32 hex digits, so the cut leaves out whatever the cipher appends
    // after the first block.
    EXPECT_EQ(ToHex(AesEncrypt(AesMode::Ecb, key, "", plain)).substr(0, 32), "3ad77bb40d7a3660a89ecaf32466ef97");
    EXPECT_EQ(ToHex(AesEncrypt(AesMode::Cbc, key, start, plain)).substr(0, 32), "7649abac8119b246cee98e9b12e9197d");

    for (std::size_t keySize : {16, 24, 32}) {
        auto longKey = RandomBytes(keySize);
        auto secret = AesEncrypt(AesMode::Cbc, longKey, start, "용사 anna");
        EXPECT_EQ(AesDecrypt(AesMode::Cbc, longKey, start, secret), "용사 anna");
        // CBC works on whole blocks of 16 bytes, and a secret that has lost one byte no longer
        // divides into them.
        EXPECT_THROW(AesDecrypt(AesMode::Cbc, longKey, start, secret.substr(1)), std::runtime_error);
    }
    EXPECT_THROW(AesEncrypt(AesMode::Ecb, "short", "", plain), std::invalid_argument);
    EXPECT_THROW(AesEncrypt(AesMode::Cbc, key, "", plain), std::invalid_argument);
}

TEST(BytesTest, UrlPartsSurviveTheRoundTrip) {
    // The length counts é as two bytes and includes the zero byte: 9 + 2 + 1 + 1 = 13.
    std::string text("a b&c=d/%é\0~", 13);
    EXPECT_EQ(UrlEncode(text), "a%20b%26c%3Dd%2F%25%C3%A9%00~");
    EXPECT_EQ(UrlDecode(UrlEncode(text)), text);
    EXPECT_EQ(UrlDecode("100%+%4"), "100%+%4");
}

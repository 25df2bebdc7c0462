/*
 * Enciphers and deciphers table texts with CryptoMgr and compares them with a pair of known texts.
 * The key is static, so it is set before each test and replaced after it. Whatever can't be
 * deciphered has to end in an exception rather than in a wrong text.
 */
#include "game/tables/TableCipher.h"

// The enciphered texts were made with the openssl command.
class TableCipherTest : public testing::Test {
protected:
    TableCipherTest() { CryptoMgr::SetPrivateKey("abcdefghijklmnopqrstuvw0123456789012345"); }
    ~TableCipherTest() override { CryptoMgr::SetPrivateKey(std::string(16, '-')); }

    const std::string plain = "name,value\n골드,1000\n";
    const std::string secret = "R6S2jsbUAnVk67qBStqwb6ZrDck8+SMMFLFA6FxLdT2=";
};

TEST_F(TableCipherTest, ReadsWhatOthersEncipheredAndTheReverse) {
    EXPECT_EQ(CryptoMgr::Encrypt(plain), secret);
    EXPECT_EQ(CryptoMgr::Decrypt(secret), plain);
    // Line breaks and blanks within or after the text are skipped.
    EXPECT_EQ(CryptoMgr::Decrypt(secret.substr(0, 7) + "\r\n" + secret.substr(7) + " \t\n"), plain);
    EXPECT_EQ(CryptoMgr::Decrypt("VZksunRKHwQVH1QIltKHBw=="), "ab\uFFFD\uFFFDc");  // bytes that are no UTF-8
}

TEST_F(TableCipherTest, OnlyTheStartOfTheKeyCounts) {
    CryptoMgr::SetPrivateKey("abcdefghijklmnop");
    EXPECT_EQ(CryptoMgr::Decrypt(secret), plain);
    // Only the first 16 characters matter, but there a single different letter is enough to fail.
    CryptoMgr::SetPrivateKey("Abcdefghijklmnop");
    EXPECT_THROW(CryptoMgr::Decrypt(secret), std::runtime_error);
    EXPECT_THROW(CryptoMgr::SetPrivateKey("short"), std::invalid_argument);
}

TEST_F(TableCipherTest, RefusesDamagedText) {
    // The first has 16 valid signs, which make 12 bytes and so no full block of 16; the last lacks
    // its closing padding sign.
    std::string wrongSize = "R6S6ospQKcUj31fF", wrongSign = secret, cut = secret.substr(0, secret.size() - 1);
    wrongSign[3] = '*';
    for (const std::string& text : {std::string(), plain, wrongSize, wrongSign, cut}) {
        EXPECT_THROW(CryptoMgr::Decrypt(text), std::runtime_error) << text;
    }
}

// The cipher of the design tables: they are downloaded as Base64 text of AES-128 in ECB mode. It keeps curious players
// from reading them, no more.
#pragma once

#include <string>
#include <string_view>

class CryptoMgr {
public:
    // Sets the key text, which belongs to the build and must be the one that the tables were enciphered with. Only its
    // first 16 bytes count.
    static void SetPrivateKey(std::string_view keyText);

    // The table's CSV text. Throws std::runtime_error when the data is damaged or the key is another one.
    static std::string Decrypt(std::string_view data);
    // Turns a CSV text into what Decrypt reads.
    static std::string Encrypt(std::string_view data);

private:
    static std::string mPrivateKey;
};

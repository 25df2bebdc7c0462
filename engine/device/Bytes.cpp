/*
 * Wraps OpenSSL and zlib behind functions that take and return bytes in strings. Raw gives the
 * libraries the unsigned pointers they want; its writable form needs a string that already has its
 * length, which is why Aes and both Base64 functions allocate first and cut to the true length
 * afterwards. AesEncrypt and AesDecrypt share one path through Aes. Broken input and library
 * failures are thrown, except in UrlDecode, which passes on what it can't decode.
 */
#include "engine/device/Bytes.h"

#include <fmt/format.h>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <openssl/sha.h>
#include <zlib.h>

#include <cerrno>
#include <cstdio>
#include <cstring>
#include <memory>
#include <stdexcept>
#include <vector>

namespace {

const unsigned char* Raw(std::string_view bytes) {
    return reinterpret_cast<const unsigned char*>(bytes.data());
}
unsigned char* Raw(std::string& bytes) {
    return reinterpret_cast<unsigned char*>(bytes.data());
}

// Returns -1 for anything that isn't a hex digit, which UrlDecode uses as its test.
int HexDigit(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    if (c >= 'a' && c <= 'f') return c - 'a' + 10;
    if (c >= 'A' && c <= 'F') return c - 'A' + 10;
    return -1;
}

const EVP_CIPHER* AesCipher(AesMode mode, std::size_t keySize) {
    switch (keySize) {
        case 16:
            return mode == AesMode::Ecb ? EVP_aes_128_ecb() : EVP_aes_128_cbc();
        case 24:
            return mode == AesMode::Ecb ? EVP_aes_192_ecb() : EVP_aes_192_cbc();
        case 32:
            return mode == AesMode::Ecb ? EVP_aes_256_ecb() : EVP_aes_256_cbc();
    }
    throw std::invalid_argument(fmt::format("an AES key has 16, 24 or 32 bytes, not {}", keySize));
}

std::string Aes(bool encrypt, AesMode mode, std::string_view key, std::string_view startVector,
                std::string_view input) {
    const EVP_CIPHER* cipher = AesCipher(mode, key.size());
    // Checked here because OpenSSL gets only a pointer and would read 16 bytes whatever the
    // string's length.
    if (startVector.size() != (mode == AesMode::Cbc ? 16u : 0u)) {
        throw std::invalid_argument("an AES start vector has 16 bytes with CBC and none with ECB");
    }
    std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    // Padding adds 1 to 16 bytes when encrypting: 5 bytes become 16, and 16 become 32.
    std::string output(input.size() + 16, '\0');
    int length = 0;
    int rest = 0;
    // The steps depend on each other, and the chain stops at the first that fails. The final step
    // writes the last block behind the `length` bytes that are already there.
    bool good = context && EVP_CipherInit_ex(context.get(), cipher, nullptr, Raw(key), Raw(startVector), encrypt) &&
                EVP_CipherUpdate(context.get(), Raw(output), &length, Raw(input), static_cast<int>(input.size())) &&
                EVP_CipherFinal_ex(context.get(), Raw(output) + length, &rest);
    if (!good) throw std::runtime_error(encrypt ? "AES failed" : "AES: wrong key or damaged bytes");
    output.resize(length + rest);
    return output;
}

}  // namespace

std::string RandomBytes(std::size_t count) {
    std::string bytes(count, '\0');
    if (RAND_bytes(Raw(bytes), static_cast<int>(count)) != 1) throw std::runtime_error("no random bytes available");
    return bytes;
}

std::string Sha256(std::string_view bytes) {
    std::string hash(SHA256_DIGEST_LENGTH, '\0');
    SHA256(Raw(bytes), bytes.size(), Raw(hash));
    return hash;
}

std::uint32_t Crc32(std::string_view bytes) {
    return static_cast<std::uint32_t>(crc32_z(0, Raw(bytes), bytes.size()));
}

std::uint32_t Crc32OfFile(const std::filesystem::path& file) {
    std::unique_ptr<std::FILE, decltype(&std::fclose)> input(std::fopen(file.c_str(), "rb"), std::fclose);
    if (!input) throw std::runtime_error(fmt::format("can't read {}: {}", file.string(), std::strerror(errno)));
    std::vector<unsigned char> buffer(1 << 16);
    uLong sum = 0;
    // fread returns 0 at the end of the file and on an error alike; ferror below tells the two
    // apart. Feeding each sum into the next call gives the same result as one call over the whole
    // file.
    while (std::size_t count = std::fread(buffer.data(), 1, buffer.size(), input.get())) {
        sum = crc32_z(sum, buffer.data(), count);
    }
    if (std::ferror(input.get())) {
        throw std::runtime_error(fmt::format("can't read {}: {}", file.string(), std::strerror(errno)));
    }
    return static_cast<std::uint32_t>(sum);
}

std::string ToHex(std::string_view bytes) {
    std::string text;
    text.reserve(bytes.size() * 2);
    // The byte must be unsigned, or values from 80 hex up would be negative. The width keeps the
    // leading zero: 10 becomes "0a".
    for (unsigned char byte : bytes) fmt::format_to(std::back_inserter(text), "{:02x}", byte);
    return text;
}

std::string ToBase64(std::string_view bytes) {
    // Every started group of three bytes takes four characters, and EVP_EncodeBlock adds a zero
    // byte at the end: 5 bytes need 9, and the resize cuts them to 8.
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
    text.resize(EVP_EncodeBlock(Raw(text), Raw(bytes), static_cast<int>(bytes.size())));
    return text;
}

std::string FromBase64(std::string_view text) {
    // OpenSSL skips spaces at the ends and takes padding for zero bytes anywhere, so the form is checked here.
    auto padding = text.size() - std::min(text.find_last_not_of('=') + 1, text.size());
    auto isDigit = [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '+' || c == '/';
    };
    // An equals sign before the trailing padding fails the digit test, and so do spaces and line
    // breaks. Empty text passes and gives no bytes.
    bool whole = text.size() % 4 == 0 && padding <= 2 && std::all_of(text.begin(), text.end() - padding, isDigit);
    std::string bytes(text.size() / 4 * 3, '\0');
    if (!whole || EVP_DecodeBlock(Raw(bytes), Raw(text), static_cast<int>(text.size())) < 0) {
        throw std::runtime_error("broken Base64 text");
    }
    // OpenSSL counts padding as decoded bytes: "QQ==" fills 3, of which 2 are dropped, leaving
    // "A".
    bytes.resize(bytes.size() - padding);
    return bytes;
}

std::string UrlEncode(std::string_view text) {
    std::string encoded;
    for (unsigned char c : text) {
        // strchr also finds the zero that ends its list, so a zero byte has to be ruled out
        // separately. Bytes from 128 up are coded one by one, so "é" in UTF-8 becomes %C3%A9.
        bool plain = c < 128 && (std::isalnum(c) || std::strchr("-._~", c)) && c != 0;
        if (plain) {
            encoded += static_cast<char>(c);
        } else {
            fmt::format_to(std::back_inserter(encoded), "%{:02X}", c);
        }
    }
    return encoded;
}

std::string UrlDecode(std::string_view text) {
    std::string decoded;
    for (std::size_t i = 0; i < text.size(); i++) {
        // Both digits must be there: "%41" becomes "A", while "100%" and "%4" stay as they are. A
        // plus sign also stays and doesn't become a space.
        bool coded = text[i] == '%' && i + 2 < text.size() && HexDigit(text[i + 1]) >= 0 && HexDigit(text[i + 2]) >= 0;
        if (coded) {
            decoded += static_cast<char>(HexDigit(text[i + 1]) * 16 + HexDigit(text[i + 2]));
            i += 2;
        } else {
            decoded += text[i];
        }
    }
    return decoded;
}

std::string AesEncrypt(AesMode mode, std::string_view key, std::string_view startVector, std::string_view plain) {
    return Aes(true, mode, key, startVector, plain);
}

std::string AesDecrypt(AesMode mode, std::string_view key, std::string_view startVector, std::string_view secret) {
    return Aes(false, mode, key, startVector, secret);
}

// Helpers for raw bytes: random bytes, checksums, ciphers and text encodings. Bytes are held in strings, as in files
// and HTTP bodies.
#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>

// Unpredictable bytes from the system, fit for keys and ids.
std::string RandomBytes(std::size_t count);

// 32 bytes; ToHex makes the usual text of them.
std::string Sha256(std::string_view bytes);

// The checksum of zip and PNG files.
std::uint32_t Crc32(std::string_view bytes);

// Reads the file piece by piece. Throws if it can't be read to its end.
std::uint32_t Crc32OfFile(const std::filesystem::path& file);

// Lower-case digits, two for each byte.
std::string ToHex(std::string_view bytes);

std::string ToBase64(std::string_view bytes);

// Throws on text that isn't whole Base64 with its padding.
std::string FromBase64(std::string_view text);

// Text as one part of a URL: everything but letters, digits and -._~ becomes %XX.
std::string UrlEncode(std::string_view text);

// Turns %XX back into bytes and leaves anything else as it is.
std::string UrlDecode(std::string_view text);

enum class AesMode { Ecb, Cbc };

// AES with PKCS7 padding. The key has 16, 24 or 32 bytes; the initialisation vector has 16 and is used only by Cbc.
std::string AesEncrypt(AesMode mode, std::string_view key, std::string_view startVector, std::string_view plain);

// Throws if the padding shows that the key is wrong or the bytes are damaged.
std::string AesDecrypt(AesMode mode, std::string_view key, std::string_view startVector, std::string_view secret);

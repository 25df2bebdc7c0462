/*
 * Turns the downloaded text of a design table into CSV and back, with one key that the whole
 * program shares. SetPrivateKey has to run first, because Decrypt and Encrypt both read the stored
 * key.
 */
#include "game/tables/TableCipher.h"

#include <simdjson.h>

#include "engine/device/Bytes.h"
#include "engine/draw/Utf8.h"

std::string CryptoMgr::mPrivateKey;

void CryptoMgr::SetPrivateKey(std::string_view keyText) {
    constexpr size_t keySize = 16;
    // Without this check, substr would quietly give a key of fewer than 16 bytes.
    if (keyText.size() < keySize) throw std::invalid_argument("the key text of the design tables is too short");
    mPrivateKey = keyText.substr(0, keySize);
}

std::string CryptoMgr::Decrypt(std::string_view data) {
    std::string base64(data);
    std::erase_if(base64, [](char c) { return c == ' ' || c == '\t' || c == '\r' || c == '\n'; });
    std::string text = AesDecrypt(AesMode::Ecb, mPrivateKey, "", FromBase64(base64));
    return simdjson::validate_utf8(text) ? text : ToUtf8(FromUtf8(text));
}

std::string CryptoMgr::Encrypt(std::string_view data) {
    return ToBase64(AesEncrypt(AesMode::Ecb, mPrivateKey, "", data));
}

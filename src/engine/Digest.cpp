/*
 * Computes checksums with OpenSSL and zlib; Md5 turns its raw digest into text through Hex.
 */
#include "engine/Digest.h"

#include <openssl/evp.h>

#include <zlib.h>

namespace drevan::engine {

std::string Hex(std::string_view bytes)
{
    constexpr const char* kDigits = "0123456789abcdef";
    std::string text;
    // The unsigned type keeps bytes above 127 from becoming negative indices: 0xAF gives 10 and
    // 15, so "af".
    for (const uint8_t byte : bytes) {
        text += kDigits[byte >> 4];
        text += kDigits[byte & 15];
    }
    return text;
}

std::string Md5(std::string_view bytes)
{
    std::string digest(EVP_MD_get_size(EVP_md5()), '\0');
    EVP_Digest(bytes.data(), bytes.size(), reinterpret_cast<unsigned char*>(digest.data()), nullptr, EVP_md5(),
               nullptr);
    return Hex(digest);
}

uint32_t Crc32(std::string_view bytes)
{
    return static_cast<uint32_t>(crc32_z(0, reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()));
}

} // namespace drevan::engine

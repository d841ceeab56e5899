/*
 * Gives scripts hex and base64 conversion, DES, digests and HMACs as static functions of one
 * class. OpenCrypt registers plain C++ functions, which keep no state between calls. Binary data
 * passes as byte strings or Bytes, and input that can't be decoded ends in a thrown Error instead
 * of a partial result.
 */
#include "engine/DesCipher.h"
#include "engine/Digest.h"
#include "script/Class.h"
#include "script/Modules.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>

#include <algorithm>

namespace drevan::script {

namespace {

using Bytes = std::vector<uint8_t>;

// Accepts digits of either case: "4a6F" gives the bytes 0x4A and 0x6F, and empty text gives no
// bytes.
std::string HexDecode(std::string_view text)
{
    std::string bytes;
    for (size_t i = 0; i < text.size(); i += 2) {
        uint8_t byte = 0;
        const char* end = text.data() + i + 2;
        // The length is tested first, so the last digit of "abc" throws (i = 2, 4 > 3) before
        // anything past it is read. from_chars stops at the first character that isn't a digit, so
        // "4g" and "0x" miss `end`.
        if (i + 2 > text.size() || std::from_chars(text.data() + i, end, byte, 16).ptr != end)
            throw Error("invalid hexadecimal text");
        bytes += static_cast<char>(byte);
    }
    return bytes;
}

std::string Base64Encode(const Bytes& bytes)
{
    // Three bytes, or a last group of fewer, become four characters, and EVP_EncodeBlock also
    // writes a final NUL. Five bytes need 7 / 3 * 4 + 1 = 9.
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
    // The returned length leaves out the NUL, so those 9 characters shrink to 8.
    text.resize(EVP_EncodeBlock(reinterpret_cast<uint8_t*>(text.data()), bytes.data(), static_cast<int>(bytes.size())));
    return text;
}

// Stricter than EVP_DecodeBlock, which would skip white space around the text. Line breaks and `=`
// before the padding are rejected here.
std::string Base64Decode(std::string_view text)
{
    const size_t padding = text.ends_with("==") ? 2 : text.ends_with("=");
    const std::string_view digits = text.substr(0, text.size() - padding);
    // isalnum is undefined for negative values, hence the cast.
    const auto isDigit = [](char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '+' || c == '/'; };
    std::string bytes(text.size() / 4 * 3, '\0');
    if (text.size() % 4 || !std::all_of(digits.begin(), digits.end(), isDigit) ||
        EVP_DecodeBlock(reinterpret_cast<uint8_t*>(bytes.data()), reinterpret_cast<const uint8_t*>(text.data()),
                        static_cast<int>(text.size())) < 0)
        throw Error("invalid base64 text");
    // EVP_DecodeBlock counts padding as zero bytes: "TQ==" yields three bytes, of which only "M"
    // remains. Padded text that passed the checks has at least four characters, so this can't
    // underflow.
    bytes.resize(bytes.size() - padding);
    return bytes;
}

// The size must be checked before first(), whose behaviour is undefined on a shorter span.
engine::DesCipher MakeDes(const Bytes& key)
{
    if (key.size() != engine::DesCipher::kKeySize) throw Error("the key must have 8 bytes");
    return engine::DesCipher(std::span<const uint8_t>(key).first<engine::DesCipher::kKeySize>());
}

Bytes DesEncode(const Bytes& key, const Bytes& plain) { return MakeDes(key).Encrypt(plain); }

Bytes DesDecode(const Bytes& key, const Bytes& encrypted)
{
    auto plain = MakeDes(key).Decrypt(encrypted);
    // Decrypt reports failure with an empty result, which must not be dereferenced.
    if (!plain) throw Error("the data wasn't encrypted with this key");
    return *std::move(plain);
}

/// Returns a key of eight secure random bytes.
Bytes RandomKey()
{
    Bytes key(engine::DesCipher::kKeySize);
    // Any result other than 1 means that the buffer can't be used as a key.
    if (RAND_bytes(key.data(), static_cast<int>(key.size())) != 1) throw Error("can't generate random numbers");
    return key;
}

/// Returns a digest as raw bytes, which scripts can convert to text with hexencode.
template <const EVP_MD* (*Algorithm)()>
Bytes Hash(std::string_view bytes)
{
    // The algorithm determines the size: 16 bytes for MD5, 20 for SHA-1, 32 for SHA-256.
    // EVP_Digest therefore needn't report a length.
    Bytes digest(EVP_MD_get_size(Algorithm()));
    EVP_Digest(bytes.data(), bytes.size(), digest.data(), nullptr, Algorithm(), nullptr);
    return digest;
}

// The algorithm is a template argument, so each instance is an ordinary function whose address
// Static can take.
template <const EVP_MD* (*Algorithm)()>
Bytes Hmac(std::string_view key, std::string_view bytes)
{
    Bytes digest(EVP_MD_get_size(Algorithm()));
    HMAC(Algorithm(), key.data(), static_cast<int>(key.size()), reinterpret_cast<const uint8_t*>(bytes.data()),
         bytes.size(), digest.data(), nullptr);
    return digest;
}

// Has no data; it only gives Class a distinct C++ type under which to register the functions.
struct Crypt {};

} // namespace

void OpenCrypt(State& state)
{
    Class<Crypt>(state, "crypt")
        .Static("hexencode", &engine::Hex)
        .Static("hexdecode", &HexDecode)
        .Static("base64encode", &Base64Encode)
        .Static("base64decode", &Base64Decode)
        .Static("randomkey", &RandomKey)
        .Static("desencode", &DesEncode)
        .Static("desdecode", &DesDecode)
        .Static("md5", &Hash<EVP_md5>)
        .Static("sha1", &Hash<EVP_sha1>)
        .Static("sha256", &Hash<EVP_sha256>)
        .Static("hmac_sha1", &Hmac<EVP_sha1>)
        .Static("hmac_sha256", &Hmac<EVP_sha256>);
}

} // namespace drevan::script

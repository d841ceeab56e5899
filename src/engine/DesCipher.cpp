/*
 * Encrypts and decrypts whole messages with OpenSSL. The constructor puts key and direction into
 * two contexts, one for each direction, and Run reuses them for every message. This changes their
 * state although Encrypt and Decrypt are const, so two threads must not use the same direction of
 * one object at once.
 */
#include "engine/DesCipher.h"

#include <openssl/evp.h>

#include <algorithm>
#include <array>

namespace drevan::engine {

namespace {

constexpr size_t kBlockSize = 8;

std::optional<std::vector<uint8_t>> Run(EVP_CIPHER_CTX* context, std::span<const uint8_t> input)
{
    // Padding adds 1 to 8 bytes, so one spare block is enough: 5 bytes encrypt to 8, and 8 bytes
    // to 16.
    std::vector<uint8_t> output(input.size() + kBlockSize);
    int written = 0;
    int rest = 0;
    // The null arguments and -1 keep the cipher, key and direction and only start a new message.
    if (!EVP_CipherInit_ex(context, nullptr, nullptr, nullptr, nullptr, -1) ||
        !EVP_CipherUpdate(context, output.data(), &written, input.data(), static_cast<int>(input.size())) ||
        !EVP_CipherFinal_ex(context, output.data() + written, &rest))
        return {};
    output.resize(written + rest);
    return output;
}

} // namespace

DesCipher::DesCipher(std::span<const uint8_t, kKeySize> key)
    : encryptor(EVP_CIPHER_CTX_new()), decryptor(EVP_CIPHER_CTX_new())
{
    // OpenSSL offers single DES only on request. Triple DES with the same key three times gives the same result.
    std::array<uint8_t, 3 * kKeySize> threeKeys;
    for (size_t i = 0; i < 3; ++i)
        std::copy(key.begin(), key.end(), threeKeys.begin() + i * kKeySize);
    EVP_CipherInit_ex(encryptor.get(), EVP_des_ede3_ecb(), nullptr, threeKeys.data(), nullptr, 1);
    EVP_CipherInit_ex(decryptor.get(), EVP_des_ede3_ecb(), nullptr, threeKeys.data(), nullptr, 0);
}

std::vector<uint8_t> DesCipher::Encrypt(std::span<const uint8_t> plain) const
{
    return Run(encryptor.get(), plain).value();
}

std::optional<std::vector<uint8_t>> DesCipher::Decrypt(std::span<const uint8_t> encrypted) const
{
    return Run(decryptor.get(), encrypted);
}

void DesCipher::Free::operator()(EVP_CIPHER_CTX* context) const { EVP_CIPHER_CTX_free(context); }

} // namespace drevan::engine

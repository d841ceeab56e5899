/*
 * Seals texts with AES-256 in GCM mode, which both hides a text and detects changes to it. Seal
 * creates the key on first use and stores it before encrypting anything; Open only reads it. Both
 * return nothing on failure, so a caller never gets a partial result.
 */
#include "engine/SecretBox.h"

#include "engine/Files.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <memory>

namespace drevan::engine {

namespace {

constexpr size_t kKeySize = 32;
constexpr size_t kNonceSize = 12;
constexpr size_t kTagSize = 16;

unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }
const unsigned char* Bytes(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }

std::optional<std::string> Random(size_t size)
{
    std::string bytes(size, '\0');
    // RAND_bytes reports success only with 1.
    if (RAND_bytes(Bytes(bytes), static_cast<int>(size)) != 1) return {};
    return bytes;
}

} // namespace

std::optional<std::string> SecretBox::Key() const
{
    std::optional<std::string> key = ReadFile(keyFile);
    // The cipher reads 32 bytes from the key whatever the string's size, so a key of another size
    // counts as none.
    if (key && key->size() != kKeySize) key.reset();
    return key;
}

// A sealed text is the nonce, the tag and the encrypted text.

std::optional<std::string> SecretBox::Seal(std::string_view text) const
{
    std::optional<std::string> key = Key();
    if (!key) {
        key = Random(kKeySize);
        // Nothing is sealed unless its key could be stored, or it could never be opened again. The
        // mode lets only the owner read and write the file.
        if (!key || !WriteFile(keyFile, *key, 0600)) return {};
    }
    // GCM needs a new nonce for each text under the same key. It isn't secret and goes in front of
    // the result.
    std::optional<std::string> sealed = Random(kNonceSize);
    if (!sealed) return {};

    std::string tag(kTagSize, '\0');
    std::string encrypted(text.size(), '\0');
    int size = 0;
    const std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    // The tag exists only after the final step. GCM doesn't pad, so the encrypted text is as long
    // as the original: 5 bytes become 12 + 16 + 5 = 33.
    if (EVP_EncryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, Bytes(*key), Bytes(*sealed)) != 1 ||
        EVP_EncryptUpdate(cipher.get(), Bytes(encrypted), &size, Bytes(text), static_cast<int>(text.size())) != 1 ||
        EVP_EncryptFinal_ex(cipher.get(), Bytes(encrypted) + size, &size) != 1 ||
        EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_GET_TAG, kTagSize, tag.data()) != 1)
        return {};
    return *sealed + tag + encrypted;
}

std::optional<std::string> SecretBox::Open(std::string_view sealed) const
{
    std::optional<std::string> key = Key();
    // Anything below 28 bytes can't hold nonce and tag, and the substr calls below could throw.
    // Exactly 28 bytes is a sealed empty text.
    if (!key || sealed.size() < kNonceSize + kTagSize) return {};
    std::string tag(sealed.substr(kNonceSize, kTagSize));
    const std::string_view encrypted = sealed.substr(kNonceSize + kTagSize);

    std::string text(encrypted.size(), '\0');
    int size = 0;
    const std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    // The nonce is read from the first 12 bytes of the sealed text. The tag must be set before the
    // final step, which compares it; until that succeeds, the decrypted bytes must not be used.
    if (EVP_DecryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, Bytes(*key), Bytes(sealed)) != 1 ||
        EVP_DecryptUpdate(cipher.get(), Bytes(text), &size, Bytes(encrypted), static_cast<int>(encrypted.size())) !=
            1 ||
        EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_SET_TAG, kTagSize, tag.data()) != 1 ||
        EVP_DecryptFinal_ex(cipher.get(), Bytes(text) + size, &size) != 1)
        return {};
    return text;
}

} // namespace drevan::engine

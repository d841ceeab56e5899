/*
 * Compares DesCipher with a known pair of DES plaintext and ciphertext, then gives it data that it
 * has to refuse with an empty result.
 */
#include "engine/DesCipher.h"

#include <gtest/gtest.h>

using namespace drevan::engine;
using Bytes = std::vector<uint8_t>;

TEST(DesCipher, MatchesDesAndRejectsInvalidData)
{
    const std::array<uint8_t, 8> key{0x13, 0x34, 0x57, 0x79, 0x9b, 0xbc, 0xdf, 0xf1};
    const Bytes plain{0x01, 0x23, 0x45, 0x67, 0x89, 0xab, 0xcd, 0xef};
    const DesCipher cipher(key);
    Bytes encrypted = cipher.Encrypt(plain);
    ASSERT_EQ(encrypted.size(), 16u); // a whole block of padding follows
    EXPECT_EQ(Bytes(encrypted.begin(), encrypted.begin() + 8), (Bytes{0x85, 0xe8, 0x13, 0x54, 0x0f, 0x0a, 0xb4, 0x05}));
    EXPECT_EQ(cipher.Decrypt(encrypted), plain);

    // One block alone decrypts to the 8 plain bytes, which don't end in valid padding. 15 bytes
    // are no multiple of the block size.
    EXPECT_FALSE(cipher.Decrypt(Bytes(encrypted.begin(), encrypted.begin() + 8))); // no padding
    EXPECT_FALSE(cipher.Decrypt(Bytes(encrypted.begin(), encrypted.begin() + 15)));
    EXPECT_FALSE(cipher.Decrypt({}));
    EXPECT_EQ(cipher.Decrypt(encrypted), plain); // the failures have left no trace
}

#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

struct evp_cipher_ctx_st;

namespace drevan::engine {

/// The cipher for the game servers' messages: DES in ECB mode, padded to whole blocks.
class DesCipher {
public:
    static constexpr size_t kKeySize = 8;

    explicit DesCipher(std::span<const uint8_t, kKeySize> key);

    std::vector<uint8_t> Encrypt(std::span<const uint8_t> plain) const;
    /// Returns nothing if the data can't have been encrypted with this key.
    std::optional<std::vector<uint8_t>> Decrypt(std::span<const uint8_t> encrypted) const;

private:
    struct Free {
        void operator()(evp_cipher_ctx_st* context) const;
    };
    using Context = std::unique_ptr<evp_cipher_ctx_st, Free>;
    Context encryptor;
    Context decryptor;
};

} // namespace drevan::engine

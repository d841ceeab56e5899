#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace drevan::engine {

/// Encrypts texts with a key from a file that only its owner may read.
class SecretBox {
public:
    explicit SecretBox(std::string keyFile) : keyFile(std::move(keyFile)) {}

    /// Encrypts a text. Creates the key file if there is none, and returns nothing if that fails.
    std::optional<std::string> Seal(std::string_view text) const;
    /// Decrypts a text. Returns nothing if it was sealed with another key or has been changed.
    std::optional<std::string> Open(std::string_view sealed) const;

private:
    std::optional<std::string> Key() const;

    std::string keyFile;
};

} // namespace drevan::engine

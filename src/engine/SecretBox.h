#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace drevan::engine {

/// Encrypts texts with a key that lies in a file of its own, which only its owner may read.
class SecretBox {
public:
    explicit SecretBox(std::string keyFile) : keyFile(std::move(keyFile)) {}

    /// Makes the key file when there is none. Nothing when that fails.
    std::optional<std::string> Seal(std::string_view text) const;
    /// Nothing when the text was sealed with another key or changed since.
    std::optional<std::string> Open(std::string_view sealed) const;

private:
    std::optional<std::string> Key() const;

    std::string keyFile;
};

} // namespace drevan::engine

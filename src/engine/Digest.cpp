#include "engine/Digest.h"

#include <fmt/format.h>
#include <openssl/evp.h>

namespace drevan::engine {

std::string Md5(std::string_view bytes)
{
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned int size = 0;
    EVP_Digest(bytes.data(), bytes.size(), digest, &size, EVP_md5(), nullptr);

    std::string text;
    for (unsigned int i = 0; i < size; ++i)
        fmt::format_to(std::back_inserter(text), "{:02x}", digest[i]);
    return text;
}

} // namespace drevan::engine

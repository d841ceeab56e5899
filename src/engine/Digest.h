#pragma once

#include <string>
#include <string_view>

namespace drevan::engine {

/// Two lower-case hexadecimal digits for each byte.
std::string Hex(std::string_view bytes);

/// The MD5 digest of some bytes as 32 hexadecimal digits.
std::string Md5(std::string_view bytes);

} // namespace drevan::engine

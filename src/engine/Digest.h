#pragma once

#include <string>
#include <string_view>

namespace drevan::engine {

/// The MD5 digest of some bytes as 32 lower-case hexadecimal digits.
std::string Md5(std::string_view bytes);

} // namespace drevan::engine

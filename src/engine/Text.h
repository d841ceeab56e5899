#pragma once

#include <string>
#include <string_view>

namespace drevan::engine {

/// Lower-cases the letters a to z and leaves the rest alone.
inline std::string ToLower(std::string_view text)
{
    std::string lower(text);
    for (char& c : lower)
        if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
    return lower;
}

} // namespace drevan::engine

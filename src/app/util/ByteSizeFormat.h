#pragma once

#include <fmt/format.h>

#include <cstdint>
#include <string>

namespace drevan {

/// Formats sizes for users, such as "1.50 MB".
struct ByteSizeFormat {
    static std::string Format(int64_t bytes)
    {
        constexpr int64_t kKB = 1024, kMB = 1024 * kKB;
        if (bytes >= kMB) return fmt::format("{:.2f} MB", double(bytes) / kMB);
        if (bytes >= kKB) return fmt::format("{:.2f} KB", double(bytes) / kKB);
        return fmt::format("{} B", bytes);
    }

    static inline int64_t value = 0; ///< a counter that all parts of the program share
};

} // namespace drevan

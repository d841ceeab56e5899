#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace drevan::engine {

/// A picture in memory: rows from the top, with four bytes per pixel (red, green, blue, opacity).
class Picture {
public:
    static constexpr int kMaxSize = 8192; ///< largest width and height that files and scripts may ask for, in pixels

    Picture(int width, int height) : width(width), height(height), bytes(size_t(width) * height * 4) {}

    /// Reads a PNG picture. If that fails, an error that begins with the name is logged, and the result is empty.
    static std::optional<Picture> FromPng(std::string_view bytes, std::string_view name);

    int Width() const { return width; }
    int Height() const { return height; }
    uint8_t* Pixel(int x, int y) { return &bytes[(size_t(y) * width + x) * 4]; }
    const uint8_t* Pixel(int x, int y) const { return &bytes[(size_t(y) * width + x) * 4]; }

    /// Copies another picture into this one, with its top left corner at (x, y). Whatever lies outside is cut off.
    void Paste(const Picture& other, int x, int y);

    /// Returns false and logs an error if the file can't be written.
    bool SavePng(const std::string& path) const;

private:
    int width;
    int height;
    std::vector<uint8_t> bytes;
};

} // namespace drevan::engine

#pragma once

#include "engine/Files.h"
#include "engine/Picture.h"
#include "Folders.h"

#include <ft2build.h>
#include <gtest/gtest.h>
#include FT_FREETYPE_H

#include <algorithm>
#include <cstdlib>
#include <string>

namespace drevan::stage {

/// Whether letters look exactly as in the stored pictures. Other versions of FreeType draw some edges differently.
constexpr bool kHasSameLetters = FREETYPE_MAJOR == 2 && FREETYPE_MINOR == 12;

inline bool AreClose(const uint8_t* a, const uint8_t* b)
{
    constexpr int kTolerance = kHasSameLetters ? 20 : 40;
    return std::abs(a[0] - b[0]) < kTolerance && std::abs(a[1] - b[1]) < kTolerance &&
           std::abs(a[2] - b[2]) < kTolerance;
}

/// True if the pixel at this place or one of its neighbours looks the same.
inline bool HasSimilarPixel(const engine::Picture& picture, int x, int y, const uint8_t* pixel)
{
    for (int row = std::max(y - 1, 0); row <= std::min(y + 1, picture.Height() - 1); ++row)
        for (int column = std::max(x - 1, 0); column <= std::min(x + 1, picture.Width() - 1); ++column)
            if (AreClose(picture.Pixel(column, row), pixel)) return true;
    return false;
}

/// Returns the folder with the stored pictures of the running test's layer.
inline std::string StoredPictures()
{
    constexpr std::string_view kTests = "tests/";
    const std::string file = testing::UnitTest::GetInstance()->current_test_info()->file();
    const size_t layer = file.rfind(kTests) + kTests.size();
    return DREVAN_SOURCE_DIR "/tests/" + file.substr(layer, file.find('/', layer) - layer) + "/pictures/";
}

/// Compares a picture with the stored one, tests/<layer>/pictures/<name>.png. Shades may differ slightly, and edges by
/// a pixel. If they differ more, the build folder gets the picture and another one that marks the differences.
inline testing::AssertionResult LooksLike(const engine::Picture& picture, const std::string& name)
{
    constexpr int kAllowed = kHasSameLetters ? 5 : 80;
    const std::string stored = StoredPictures() + name + ".png";
    const std::string result = DREVAN_BUILD_DIR "/" + name;
    const auto bytes = engine::ReadFile(stored);
    const auto expected = bytes ? engine::Picture::FromPng(*bytes, stored) : std::nullopt;
    const bool isSameSize = expected && expected->Width() == picture.Width() && expected->Height() == picture.Height();

    int wrong = 0;
    engine::Picture differences(picture.Width(), picture.Height());
    for (int y = 0; isSameSize && y < picture.Height(); ++y)
        for (int x = 0; x < picture.Width(); ++x) {
            const bool isGood = HasSimilarPixel(*expected, x, y, picture.Pixel(x, y)) &&
                                HasSimilarPixel(picture, x, y, expected->Pixel(x, y));
            uint8_t* mark = differences.Pixel(x, y);
            mark[0] = isGood ? picture.Pixel(x, y)[0] / 4 : 255;
            mark[3] = 255;
            wrong += !isGood;
        }
    if (isSameSize && wrong <= kAllowed) return testing::AssertionSuccess();
    picture.SavePng(result + ".png");
    if (!isSameSize) return testing::AssertionFailure() << result << ".png has no stored picture of its size";
    differences.SavePng(result + "-differences.png");
    return testing::AssertionFailure() << wrong << " pixels differ: " << result << ".png and -differences.png";
}

} // namespace drevan::stage

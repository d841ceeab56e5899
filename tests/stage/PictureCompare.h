#pragma once

#include "engine/Picture.h"

#include <gtest/gtest.h>

#include <string>

namespace drevan::stage {

/// Whether a picture looks like the stored one, tests/stage/pictures/<name>.png. Shades may differ slightly, and edges
/// by a pixel. When it doesn't, the build folder gets the picture and one that shows where they differ.
testing::AssertionResult LooksLike(const engine::Picture& picture, const std::string& name);

} // namespace drevan::stage

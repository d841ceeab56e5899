/*
 * Checks that SavePng returns false when the folder doesn't exist.
 */
#include "engine/Picture.h"

#include <gtest/gtest.h>

using namespace drevan::engine;

TEST(Picture, ReportsWriteErrors) { EXPECT_FALSE(Picture(2, 2).SavePng("/no/such/folder/picture.png")); }

/*
 * Combines a GoogleTest fixture with DemoScripts, so each test starts with newly constructed
 * scripts.
 */
#pragma once

#include "data/DemoScripts.h"

#include <gtest/gtest.h>

namespace drevan {

class ScriptedTest : public testing::Test, public DemoScripts {};

} // namespace drevan

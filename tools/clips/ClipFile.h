#pragma once

#include "clips/Motion.h"

#include <string>

namespace drevan::clips {

/// The text of the file from which the game reads the clip.
std::string ClipText(const ClipPlan& plan, const Motion& motion);

} // namespace drevan::clips

#pragma once

#include "clips/Motion.h"

#include <string>

namespace drevan::clips {

/// Returns the text of a clip's file.
std::string ClipText(const ClipPlan& plan, const Motion& motion);

} // namespace drevan::clips

#pragma once

#include "animation/HumanoidAnimation.h"

#include <span>
#include <vector>

namespace drevan {

/// Makes the clips that lead from one way of moving into another: each template blends into each, itself included, at
/// every turn that a body can take at such speeds. The second template lends the properties.
std::vector<HumanoidAnimation> GenerateTransitions(std::span<const HumanoidAnimation> templates);

} // namespace drevan

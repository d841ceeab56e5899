#pragma once

#include "animation/HumanoidAnimation.h"

#include <span>
#include <vector>

namespace drevan {

/// Generates the clips that lead from one movement to another. Each template is blended into each template, including
/// itself, with every turn that a body can make at these speeds. All clips get the properties of templates[1], but a
/// priority of 1.
std::vector<HumanoidAnimation> GenerateTransitions(std::span<const HumanoidAnimation> templates);

} // namespace drevan

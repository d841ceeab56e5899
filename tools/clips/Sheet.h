#pragma once

#include <span>
#include <string>

namespace drevan {
class HumanoidAnimation;
class HumanoidRig;
} // namespace drevan

namespace drevan::clips {

/// Draws clips as rows of poses over time, each seen from the side and below that from behind, with the ball where it
/// is to be played. `content` is the folder with the shaders. Logs an error and returns false if there is no picture.
bool DrawSheet(std::span<const HumanoidAnimation> clips, const HumanoidRig& rig, const std::string& content,
               const std::string& picturePath);

} // namespace drevan::clips

#pragma once

#include <string>
#include <vector>

namespace drevan {

namespace engine {
class SceneObject;
}
class MatchData;

/// Fills the screen with the result: score, scorers, and the figures of both sides, two texts for each.
void FillResult(const engine::SceneObject& screen, const MatchData& data, const std::vector<std::string>& figures);

} // namespace drevan

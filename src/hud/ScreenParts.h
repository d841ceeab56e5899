#pragma once

#include "engine/Colour.h"

#include <string>
#include <string_view>

namespace drevan {

namespace engine {
class SceneObject;
}
class MatchData;
class TeamData;

// What screens do to their parts, which are named by paths below an object. A part that a layout lacks is left out.

void ShowPart(const engine::SceneObject& screen, std::string_view part, bool on = true);
void SetText(const engine::SceneObject& screen, std::string_view part, const std::string& text);
/// The text of that key, in the user's language.
void SetTextOf(const engine::SceneObject& screen, std::string_view part, const std::string& key);
void SetPicture(const engine::SceneObject& screen, std::string_view part, const std::string& address);
void SetWidth(const engine::SceneObject& screen, std::string_view part, float width);
void SetColour(const engine::SceneObject& screen, std::string_view part, engine::Colour colour);

/// Names, crests, colours and score of a match, in "Name0", "Crest0", "Bar0", "Score" and so on.
void ShowTeams(const engine::SceneObject& screen, const MatchData& data);
void ShowScore(const engine::SceneObject& screen, const MatchData& data);

/// When a goal of that team fell, such as "22'".
std::string MinuteOf(const TeamData& team, size_t goal);
/// What the clock shows after so many ms of a match.
std::string FormatMatchTime(uint64_t ms);

} // namespace drevan

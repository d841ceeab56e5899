#pragma once

#include "engine/Colour.h"

#include <array>
#include <string>

namespace drevan {

namespace stage {
class Image;
class Label;
} // namespace stage
namespace engine {
class SceneObject;
}
class MatchData;
class PlayerData;
class TeamData;

// Parts that several screens share

/// Shows the crests of both teams and the score between them. `left` is the side that is shown on the left.
void ShowScore(const std::array<stage::Image*, 2>& crests, stage::Label& score, const MatchData& data,
               int32_t left = 0);
/// Shows a picture from a UI package, given its address, such as "ui://Common/icon-skill".
void SetPicture(stage::Image& image, const std::string& address);
/// Shows the match screen's icon for a skill, or a general one if there is none.
void ShowSkillIcon(stage::Image& image, const std::string& icon);
/// Shows the match screen's icon for a tactic routine or its effect, or a general one if there is none.
void ShowRoutineIcon(stage::Image& image, const std::string& icon);
/// Shows the player's head in an object made from the prefab "Portrait".
void ShowPortrait(const engine::SceneObject& portrait, const PlayerData& player);
/// Returns the colour of the team's shirts, light enough to be seen on a dark background.
engine::Colour ColourOf(const TeamData& team);
/// Returns the minute of one of the team's goals, such as "22'".
std::string MinuteOf(const TeamData& team, size_t goal);
/// Returns the names of the team's scorers with the minutes of their goals.
std::string ScorersOf(const TeamData& team);
/// Returns the text with the given key, with `value` in place of its "{0}".
std::string TextWith(const std::string& key, const std::string& value);

} // namespace drevan

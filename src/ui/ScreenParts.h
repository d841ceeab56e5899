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

// What several screens show alike.

/// The crests of both sides, the left one first, and the score between them.
void ShowScore(const std::array<stage::Image*, 2>& crests, stage::Label& score, const MatchData& data,
               int32_t left = 0);
/// A picture of a UI package.
void SetPicture(stage::Image& image, const std::string& address);
/// The picture of a skill on the match screen, and that of a tactic routine or what it does.
void ShowSkillIcon(stage::Image& image, const std::string& icon);
void ShowRoutineIcon(stage::Image& image, const std::string& icon);
/// His head in an object of the prefab "Portrait".
void ShowPortrait(const engine::SceneObject& portrait, const PlayerData& player);
/// That of a side's shirts, light enough to be seen on a dark plate.
engine::Colour ColourOf(const TeamData& team);
/// When a goal of that team fell, such as "22'".
std::string MinuteOf(const TeamData& team, size_t goal);
/// All who have scored for it, and when.
std::string ScorersOf(const TeamData& team);
/// The text of that key with the value in the place of its "{0}".
std::string TextWith(const std::string& key, const std::string& value);

} // namespace drevan

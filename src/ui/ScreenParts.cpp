/*
 * Fills in pieces of screens from match data: crests and score, icons, portraits, team colours and
 * lines of text. Pictures all go through SetPicture, which loads a sprite by its address; the icon
 * and portrait functions then look at the image's sprite to decide whether a general picture must
 * replace it. The text functions build new strings and leave the team data as it is.
 */
#include "ui/ScreenParts.h"

#include "data/MatchData.h"
#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "services/LTLocalization.h"
#include "stage/Label.h"
#include "stage/motion/Ease.h"
#include "stage/screen/Image.h"
#include "stage/screen/UiPackages.h"

#include <fmt/core.h>

#include <algorithm>
#include <utility>
#include <vector>

namespace drevan {

void ShowScore(const std::array<stage::Image*, 2>& crests, stage::Label& score, const MatchData& data, int32_t left)
{
    // The sides are 0 and 1, so left = 1 gives right = 0, and the goals of side 1 then come first
    // in the score.
    const int32_t right = 1 - left;
    SetPicture(*crests[0], data.GetTeamData(left)->GetTeamLogo());
    SetPicture(*crests[1], data.GetTeamData(right)->GetTeamLogo());
    score.text = fmt::format("{} – {}", data.GetGoalCount(left), data.GetGoalCount(right));
}

void SetPicture(stage::Image& image, const std::string& address)
{
    // Replaces the former sprite with whatever the load gives, so a later test of the sprite tells
    // about this address and not about an earlier picture.
    image.sprite = engine::Engine::Current().Get<stage::UiPackages>().Load<stage::Sprite>(address);
}

namespace {

void ShowIcon(stage::Image& image, const std::string& icon, const char* fallback)
{
    SetPicture(image, "ui://Match/" + icon);
    if (!image.sprite) SetPicture(image, fallback);
}

} // namespace

void ShowSkillIcon(stage::Image& image, const std::string& icon) { ShowIcon(image, icon, "ui://Common/icon-skill"); }

void ShowRoutineIcon(stage::Image& image, const std::string& icon)
{
    ShowIcon(image, icon, "ui://Common/icon-formation");
}

void ShowPortrait(const engine::SceneObject& portrait, const PlayerData& player)
{
    // The object needs children "skin" and "head" with an image each, as both are used without a
    // test.
    auto* skin = portrait.FindComponent<stage::Image>("skin");
    auto* head = portrait.FindComponent<stage::Image>("head");
    skin->colour = player.Skincolor;
    SetPicture(*head, player.GetHeadIcon());
    if (!head->sprite) SetPicture(*head, "ui://Match/head_1");
}

engine::Colour ColourOf(const TeamData& team)
{
    constexpr float kMin = 0.38f;
    const engine::Colour shirt = team.ShirtColor;
    // The perceived lightness, in which green counts most; the three weights add up to 1.
    const float light = 0.21f * shirt.red + 0.72f * shirt.green + 0.07f * shirt.blue;
    // The share solves light + share * (1 - light) = kMin. A black shirt has light 0 and gets a
    // share of 0.38; one with 0.2 gets 0.18 / 0.8 = 0.225. From 0.38 upwards the share would be
    // zero or negative, so max keeps the shirt's own colour.
    return stage::Mix(shirt, engine::Colour(), std::max(0.0f, (kMin - light) / (1 - light)));
}

std::string MinuteOf(const TeamData& team, size_t goal)
{
    std::string text = team.GoalTime[goal]; // ends with a double quote, as scripts expect
    std::ranges::replace(text, '"', '\'');
    return text;
}

std::string ScorersOf(const TeamData& team)
{
    // A vector keeps the scorers in the order of their first goals, which a map would sort by
    // name. Goals of A at 10, B at 22 and A at 80 give "A 10', 80', B 22'". GoalPlayName must have
    // an entry for each one in GoalTime.
    std::vector<std::pair<std::string, std::string>> scorers; // the name, and the line with all minutes
    for (size_t i = 0; i < team.GoalTime.size(); ++i) {
        const std::string& name = team.GoalPlayName[i];
        const auto known = std::ranges::find(scorers, name, &std::pair<std::string, std::string>::first);
        if (known == scorers.end())
            scorers.emplace_back(name, name + " " + MinuteOf(team, i));
        else
            known->second += ", " + MinuteOf(team, i);
    }
    std::string text;
    for (const auto& [name, line] : scorers)
        text += (text.empty() ? "" : ", ") + line;
    return text;
}

std::string TextWith(const std::string& key, const std::string& value)
{
    std::string text = LTLocalization::GetText(key);
    // Replaces the first "{0}" only, 3 being its length. A text without it is returned unchanged.
    if (const size_t place = text.find("{0}"); place != std::string::npos) text.replace(place, 3, value);
    return text;
}

} // namespace drevan

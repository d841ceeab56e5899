/*
 * Helpers that change a part of a screen, found by its path. Most go through Part, which looks up
 * the object and the component wanted, and do nothing if either is absent, so one call can serve
 * layouts that differ. ShowTeams builds on these setters and on ShowScore to fill in a whole
 * match, and the last two functions format times as text.
 */
#include "hud/ScreenParts.h"

#include "data/GameDefines.h"
#include "data/MatchData.h"
#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "hud/LTLocalization.h"
#include "stage/Label.h"
#include "stage/screen/Button.h"
#include "stage/screen/Image.h"
#include "stage/screen/UiPackages.h"
#include "stage/screen/Widget.h"

#include <algorithm>

namespace drevan {

namespace {

template <class T>
T* Part(const engine::SceneObject& screen, std::string_view part)
{
    // An empty path stands for the screen itself, so a caller can also change the object it holds.
    const engine::SceneObject* object = part.empty() ? &screen : screen.Find(part);
    return object ? object->GetComponent<T>() : nullptr;
}

} // namespace

void ShowPart(const engine::SceneObject& screen, std::string_view part, bool on)
{
    engine::SceneObject* object = screen.Find(part);
    // Switches only on a real change, so repeated calls with the same state leave the object
    // alone.
    if (object && object->IsActiveSelf() != on) object->SetActive(on);
}

void SetText(const engine::SceneObject& screen, std::string_view part, const std::string& text)
{
    // The button is tried first; a label is changed only if the object has no button.
    if (auto* button = Part<stage::Button>(screen, part))
        button->title = text;
    else if (auto* label = Part<stage::Label>(screen, part))
        label->text = text;
}

void SetTextOf(const engine::SceneObject& screen, std::string_view part, const std::string& key)
{
    SetText(screen, part, LTLocalization::GetText(key));
}

void SetPicture(const engine::SceneObject& screen, std::string_view part, const std::string& address)
{
    // The sprite is loaded only once the image is known to exist.
    if (auto* image = Part<stage::Image>(screen, part))
        image->sprite = engine::Engine::Current().Get<stage::UiPackages>().Load<stage::Sprite>(address);
}

void SetWidth(const engine::SceneObject& screen, std::string_view part, float width)
{
    if (auto* widget = Part<stage::Widget>(screen, part)) widget->size.x = width;
}

void SetColour(const engine::SceneObject& screen, std::string_view part, engine::Colour colour)
{
    // An image takes precedence over a label on the same object.
    if (auto* image = Part<stage::Image>(screen, part))
        image->colour = colour;
    else if (auto* label = Part<stage::Label>(screen, part))
        label->colour = colour;
}

void ShowTeams(const engine::SceneObject& screen, const MatchData& data)
{
    for (const int32_t side : {0, 1}) {
        const TeamData& team = *data.GetTeamData(side);
        // The side is part of the name: side 1 fills "Name1", "Crest1" and "Bar1".
        SetText(screen, fmt::format("Name{}", side), team.Name);
        SetPicture(screen, fmt::format("Crest{}", side), fmt::format("ui://Match/crest-{}", team.Icon));
        SetColour(screen, fmt::format("Bar{}", side), team.ShirtColor);
    }
    ShowScore(screen, data);
}

void ShowScore(const engine::SceneObject& screen, const MatchData& data)
{
    SetText(screen, "Score", fmt::format("{} – {}", data.GetGoalCount(0), data.GetGoalCount(1)));
}

std::string MinuteOf(const TeamData& team, size_t goal)
{
    // Works on a copy, so the team keeps its text. The index must be below the number of goals, as
    // it isn't checked here.
    std::string text = team.GoalTime[goal]; // the scripts get it with the sign for seconds
    std::ranges::replace(text, '"', '\'');
    return text;
}

std::string FormatMatchTime(uint64_t ms)
{
    const uint64_t shown = ms * GameDefines::kMatchTimeSpeed;
    // Minutes aren't split into hours, and two digits are only the least width: 754000 shown ms
    // give "12:34", and 6000000 give "100:00".
    return fmt::format("{:02}:{:02}", shown / 60000, shown / 1000 % 60);
}

} // namespace drevan

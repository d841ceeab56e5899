#include "hud/MatchResult.h"

#include "data/MatchData.h"
#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "hud/ScreenParts.h"
#include "stage/Prefab.h"
#include "stage/screen/UiPackages.h"
#include "stage/screen/Widget.h"

#include <cstdlib>

namespace drevan {

using engine::SceneObject;

namespace {

constexpr const char* kFigures[] = {"Figure_Possession", "Figure_Shots",     "Figure_Fouls",
                                    "Figure_Corners",    "Figure_FreeKicks", "Figure_Passes"};

std::string Scorers(const TeamData& team)
{
    std::string text;
    for (size_t i = 0; i < team.GoalTime.size(); ++i)
        text += fmt::format("{}{} {}", i > 0 ? ", " : "", team.GoalPlayName[i], MinuteOf(team, i));
    return text;
}

/// The bars show how the leading numbers of both texts compare.
void FillRow(const SceneObject& row, const std::string& own, const std::string& other)
{
    constexpr float kLeast = 8, kGap = 6;
    const float all = row.GetComponent<stage::Widget>()->size.x - kGap;
    const float first = std::strtof(own.c_str(), nullptr), second = std::strtof(other.c_str(), nullptr);
    const float part = first + second > 0 ? first / (first + second) : 0.5f;
    const float width = std::clamp(all * part, kLeast, all - kLeast);
    SetText(row, "Value0", own);
    SetText(row, "Value1", other);
    SetWidth(row, "Bar0", width);
    SetWidth(row, "Bar1", all - width);
}

} // namespace

void FillResult(const SceneObject& screen, const MatchData& data, const std::vector<std::string>& figures)
{
    constexpr float kTop = 28, kRow = 58;
    SetTextOf(screen, "Title", "Result_Title");
    ShowTeams(screen, data);
    for (const int32_t side : {0, 1})
        SetText(screen, fmt::format("Scorers{}", side), Scorers(*data.GetTeamData(side)));

    SceneObject& window = *screen.Find("Figures");
    const auto prefab =
        window.GetScene().GetEngine().Get<stage::UiPackages>().Load<stage::Prefab>("ui://Match/FigureRow");
    for (size_t i = 0; prefab && i < std::size(kFigures) && 2 * i + 1 < figures.size(); ++i) {
        SceneObject& row = prefab->Instantiate(&window);
        row.transform.SetLocalPosition({0, -kTop - kRow * static_cast<float>(i), 0});
        SetTextOf(row, "Text", kFigures[i]);
        for (const int32_t side : {0, 1})
            SetColour(row, fmt::format("Bar{}", side), data.GetTeamData(side)->ShirtColor);
        FillRow(row, figures[2 * i], figures[2 * i + 1]);
    }
}

} // namespace drevan

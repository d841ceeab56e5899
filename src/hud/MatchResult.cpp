#include "hud/MatchResult.h"

#include "data/MatchData.h"
#include "ui/LTLocalization.h"
#include "ui/ScreenParts.h"

#include <cstdlib>

namespace drevan {

using stage::Image;
using stage::Label;
using stage::Widget;

namespace {

constexpr const char* kFigures[] = {"Figure_Possession", "Figure_Shots",     "Figure_Fouls",
                                    "Figure_Corners",    "Figure_FreeKicks", "Figure_Passes"};

/// How much of a row belongs to the first of two figures, by their leading numbers.
float PartOf(const std::string& own, const std::string& other)
{
    const float first = std::strtof(own.c_str(), nullptr), second = std::strtof(other.c_str(), nullptr);
    return first + second > 0 ? first / (first + second) : 0.5f;
}

} // namespace

void MatchResult::Fill(const MatchData& data, const std::vector<std::string>& texts)
{
    constexpr float kTop = 28, kRow = 58, kLeast = 8, kGap = 6;
    title.text = LTLocalization::GetText("Result_Title");
    ShowScore(crests, score, data);
    for (const int32_t side : {0, 1}) {
        names[side]->text = data.GetTeamData(side)->Name;
        scorers[side]->text = ScorersOf(*data.GetTeamData(side));
    }
    for (size_t i = 0; i < std::size(kFigures) && 2 * i + 1 < texts.size(); ++i) {
        Layout row(figures.Object(), "ui://Match/FigureRow");
        row.Object().transform.SetLocalPosition({0, -kTop - kRow * static_cast<float>(i), 0});
        row.Get<Label>("Text").text = LTLocalization::GetText(kFigures[i]);
        const float all = row.Get<Widget>().size.x - kGap;
        for (const int32_t side : {0, 1}) {
            const std::string &own = texts[2 * i + side], &other = texts[2 * i + 1 - side];
            const std::string bar = fmt::format("Bar{}", side);
            row.Get<Label>(fmt::format("Value{}", side)).text = own;
            row.Get<Widget>(bar).size.x = std::clamp(all * PartOf(own, other), kLeast, all - kLeast);
            row.Get<Image>(bar).colour = data.GetTeamData(side)->ShirtColor;
        }
    }
}

} // namespace drevan

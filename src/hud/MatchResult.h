#pragma once

#include "stage/Label.h"
#include "stage/screen/Button.h"
#include "stage/screen/Image.h"
#include "stage/screen/Widget.h"
#include "ui/Layout.h"

namespace drevan {

class MatchData;

/// The screen with the result: score, scorers, and the figures of both sides.
struct MatchResult : Layout {
    explicit MatchResult(engine::SceneObject& screen) : Layout(screen, "ui://Match/MatchResult") {}

    /// Two texts for each figure.
    void Fill(const MatchData& data, const std::vector<std::string>& texts);

    stage::Label &title = Get<stage::Label>("Title"), &score = Get<stage::Label>("Score");
    std::array<stage::Image*, 2> crests = GetRow<stage::Image, 2>("Crest");
    std::array<stage::Label*, 2> names = GetRow<stage::Label, 2>("Name");
    std::array<stage::Label*, 2> scorers = GetRow<stage::Label, 2>("Scorers");
    stage::Widget& figures = Get<stage::Widget>("Figures");
    stage::Button &newMatch = Get<stage::Button>("NewMatch"), &leave = Get<stage::Button>("Leave");
};

} // namespace drevan

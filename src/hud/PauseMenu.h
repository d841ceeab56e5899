#pragma once

#include "hud/MatchPanelView.h"
#include "stage/Label.h"
#include "stage/screen/Button.h"
#include "stage/screen/Image.h"
#include "stage/screen/Widget.h"
#include "ui/Layout.h"

namespace drevan {

class Match;

/// The menu that takes the place of the match screen.
struct PauseMenu : Layout {
    explicit PauseMenu(MatchPanelView& view);
    void Open(const std::string& titleKey);
    void Fill(const Match& match);

    stage::Widget& window = Get<stage::Widget>("Window");
    stage::Label &title = Get<stage::Label>("Window/Title"), &score = Get<stage::Label>("Window/Score"),
                 &clock = Get<stage::Label>("Window/Clock");
    std::array<stage::Image*, 2> crests = GetRow<stage::Image, 2>("Window/Crest");
    stage::Button &goOn = Get<stage::Button>("Window/GoOn"), &newMatch = Get<stage::Button>("Window/NewMatch"),
                  &leave = Get<stage::Button>("Window/Leave");
};

} // namespace drevan

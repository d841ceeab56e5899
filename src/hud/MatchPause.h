#pragma once

#include "hud/MatchRegion.h"
#include "stage/Label.h"
#include "stage/screen/Button.h"
#include "stage/screen/Image.h"
#include "stage/screen/Widget.h"

namespace drevan {

/// The menu that holds the match.
class MatchPause : public MatchRegion {
public:
    explicit MatchPause(MatchPanelView& view);
    void OnFrame() override;

private:
    void OnHandOver(Match& match) override;
    void Open();
    void Close();

    stage::Widget& window = Get<stage::Widget>("Window");
    stage::Label &title = Get<stage::Label>("Window/Title"), &score = Get<stage::Label>("Window/Score"),
                 &clock = Get<stage::Label>("Window/Clock");
    std::array<stage::Image*, 2> crests = GetRow<stage::Image, 2>("Window/Crest");
    stage::Button &goOn = Get<stage::Button>("Window/GoOn"), &newMatch = Get<stage::Button>("Window/NewMatch"),
                  &leave = Get<stage::Button>("Window/Leave");
    bool hadFocus = true;
};

} // namespace drevan

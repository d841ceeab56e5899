#pragma once

#include "hud/MatchRegion.h"
#include "stage/Label.h"
#include "stage/screen/Image.h"
#include "stage/screen/Widget.h"

namespace drevan {

/// Whom the user has, and what strength is left to him.
class PlayerCard : public MatchRegion {
public:
    explicit PlayerCard(MatchPanelView& view) : MatchRegion(view, MatchRoot::Play, "ui://Match/PlayerCard") { Watch(); }

private:
    void OnHandOver(Match& match) override;

    engine::SceneObject& card = Get<stage::Widget>("Player").Object();
    stage::Label &number = Get<stage::Label>("Player/Number"), &name = Get<stage::Label>("Player/Name");
    stage::Widget& stamina = Get<stage::Widget>("Player/Stamina");
    engine::SceneObject& skill = Get<stage::Image>("Player/skill").Object(); ///< his own is at work
};

} // namespace drevan

#pragma once

#include "hud/MatchRegion.h"
#include "stage/Label.h"
#include "stage/motion/Animation.h"
#include "stage/screen/Image.h"
#include "stage/screen/Widget.h"

namespace drevan {

class MatchPlayer;

/// The card of the user's current player, with his strength, skill and stamina.
class PlayerCard : public MatchRegion {
public:
    explicit PlayerCard(MatchPanelView& view);

private:
    void OnMatch(Match& match) override;
    void OnHandOver(Match& match) override;
    void ShowPlayer(const MatchPlayer& player);

    stage::Widget& card = Get<stage::Widget>("Player");
    stage::Widget& stamina = Get<stage::Widget>("Player/Stamina");
    engine::SceneObject& skill = GetObject("Player/Skill");
    stage::Image& skillIcon = Get<stage::Image>("Player/Skill/icon");
    stage::Label& skillName = Get<stage::Label>("Player/Skill/title");
    const float usualHeight = card.size.y;
    PlayerIndex shownPlayer = kNobody;
};

} // namespace drevan

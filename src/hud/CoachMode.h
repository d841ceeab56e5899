#pragma once

#include "engine/Timers.h"
#include "hud/MatchRegion.h"
#include "hud/TouchButton.h"
#include "stage/screen/Button.h"
#include "stage/screen/Pages.h"

#include <array>
#include <memory>

namespace drevan {

enum class ControlType;
class MatchTeam;

/// Lets the computer play while the user coaches the team with three orders and five tactics. A bar shows what the team
/// focuses on, and a card shows the player that the user has selected.
class CoachMode : public MatchRegion {
public:
    explicit CoachMode(MatchPanelView& view);

private:
    void OnMatch(Match& match) override;
    void OnHandOver(Match& match) override;

    void ShowJoyStickAuto(const Match& match);
    void ShowOrders();
    void UpdateNewCoachInfo(const MatchTeam& team);
    void ShowBar(const MatchTeam& team);
    void UpdateCoachModeSelectPlayer(const MatchTeam& team);
    void ShowTactic(const MatchTeam& team);
    /// Shows one of the tactics' arrows on the grass for three seconds, or none for -1.
    void ShowArea(int arrow, bool attacksRight);

    stage::Button& modeButton = Get<stage::Button>("AutoPlay");
    engine::SceneObject& page = GetObject("Page");
    bool IsAuto = false, takesOrders = true;

    stage::Animation& orders = Get<stage::Animation>("Page/Orders");
    std::array<std::unique_ptr<TouchButton>, 3> CoachModeBtn;
    std::array<stage::Pages*, 3> effects{};   ///< light up the button of the order that the team follows
    std::array<stage::Animation*, 3> hints{}; ///< remind an idle user of the orders
    ControlType type{};
    float idleTime = 0; ///< seconds without a team focus since the last hint

    stage::Widget &bar = Get<stage::Widget>("CoachBar"), &barLevel = Get<stage::Widget>("CoachBar/Level");
    stage::Image &barIcon = Get<stage::Image>("CoachBar/type"), &barLevelImage = Get<stage::Image>("CoachBar/Level");
    stage::Label& barTitle = Get<stage::Label>("CoachBar/title");
    enum BarPage { Hidden, Idle, Building, Full } barPage = Hidden;
    float flashTime = 0; ///< seconds for which a bar that has just filled stays full

    std::array<stage::Button*, 5> tactics{}; ///< indexed by TeamTacticFocus
    TeamTacticFocus chosenTactic = TeamTacticFocus::balance, shownTactic = TeamTacticFocus::balance;
    engine::SceneObject& areaArrows;
    engine::Timer hideArrows;

    stage::Widget& card = Get<stage::Widget>("Page/PlayerInfo");
    PlayerIndex shownPlayer = kNobody;
};

} // namespace drevan

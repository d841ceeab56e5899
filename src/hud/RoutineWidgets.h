#pragma once

#include "engine/Timers.h"
#include "hud/MatchRegion.h"
#include "stage/Label.h"
#include "stage/motion/Animation.h"
#include "stage/screen/Image.h"
#include "stage/screen/Widget.h"

#include <array>
#include <memory>
#include <vector>

namespace drevan {

namespace Config {
struct TeamTacticRoutineGroupDefine;
}
class MatchTeam;

/// The tactic routines of the user's team: which are available, which players have done a part of one, and for a moment
/// the routine that has just succeeded.
class RoutineWidgets : public MatchRegion {
public:
    explicit RoutineWidgets(MatchPanelView& view);

    /// Converts ms to whole seconds.
    static int32_t GetTacticDes(uint64_t ms) { return static_cast<int32_t>(ms / 1000); }

private:
    /// The place for one of the team's routines; empty if `group` is null.
    struct Slot {
        explicit Slot(Layout& parts, const std::string& path);
        stage::Widget& plate;
        stage::Image& icon;
        stage::Label &name, &coolDown;
        const Config::TeamTacticRoutineGroupDefine* group = nullptr;
    };
    /// A player who took part in the routine that is shown.
    struct Participant {
        explicit Participant(Layout& parts, int number);
        stage::Widget& place;
        engine::SceneObject& ring; ///< around the user's player
        stage::Label &value, &property;
    };

    void OnMatch(Match& match) override;
    void OnHandOver(Match& match) override;
    void UpdateTeamTickCD(const Match& match);
    void UpdateTacticsCom(const MatchTeam& team);
    void ShowRoutine(const RoutineShown& routine, const Match& match);
    void HideRoutineLater();
    void HideRoutine();

    std::array<Slot, 3> slots{Slot(*this, "tactic1"), Slot(*this, "tactic2"), Slot(*this, "tactic3")};
    stage::Widget& players = Get<stage::Widget>("Players");
    std::array<stage::Animation*, 4> heads = GetRow<stage::Animation, 4>("Players/p");
    std::array<PlayerIndex, 4> shownHeads{kNobody, kNobody, kNobody, kNobody};

    stage::Animation& display = Get<stage::Animation>("n74");
    stage::Widget& displayArea = Get<stage::Widget>("n74");
    std::array<Participant, 4> participants{Participant(*this, 0), Participant(*this, 1), Participant(*this, 2),
                                            Participant(*this, 3)};
    engine::Timer hideRoutine;
};

} // namespace drevan

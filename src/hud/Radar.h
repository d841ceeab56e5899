#pragma once

#include "engine/Timers.h"
#include "hud/MatchRegion.h"
#include "stage/screen/Pages.h"
#include "stage/screen/Shape.h"

#include <vector>

namespace drevan {

class MatchTeam;
struct FormationEntry;

/// The radar: the pitch from above, with the ball and all players. After a tactic routine in coach mode, it briefly
/// shows the user's formation and the course of the routine instead.
class Radar : public MatchRegion {
public:
    explicit Radar(MatchPanelView& view);

    /// Converts a position on the pitch in metres to units from the radar's top left corner.
    static constexpr engine::Vector3 RevertPos(engine::Vector3 metres)
    {
        return {kUnit * metres.x + 107, 67.5f - kUnit * metres.y, kUnit * metres.z};
    }
    /// Returns where the marker for a place in the formation lies, in units from the top left corner.
    static engine::Vector3 MarkerPlace(const FormationEntry& entry, bool attacksRight);

private:
    static constexpr float kUnit = 2.045f; ///< units per metre

    void OnMatch(Match& match) override;
    void OnHandOver(Match& match) override;
    void MakeLines();
    void MakeDots(const MatchTeam& team, engine::SceneObject& group, const char* picture);
    void MakeMarkers(const MatchTeam& team);
    void PlaceMarkers(const MatchTeam& team);
    void ShowRoutine(const RoutineShown& routine, const MatchTeam& team);
    void HideRoutine();

    engine::SceneObject &lines = GetObject("Lines"), &ball = GetObject("ball"), &own = GetObject("T1"),
                        &others = GetObject("T2"), &userMark = GetObject("You");
    std::vector<engine::SceneObject*> dots;    ///< of all players, the user's team first
    std::vector<engine::SceneObject*> markers; ///< one for each player of the user's team
    bool showsTactic = false;
    stage::Pages& area = GetPages("AD", "AD"); ///< highlights the half in which a routine took place
    stage::Shape& routineLine = Get<stage::Shape>("T1/way");
    engine::Timer hideRoutine;
};

} // namespace drevan

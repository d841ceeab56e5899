#pragma once

#include "engine/Timers.h"
#include "hud/MatchRegion.h"
#include "stage/screen/Pages.h"
#include "stage/screen/Shape.h"

#include <vector>

namespace drevan {

class MatchTeam;
struct FormationEntry;

/// The pitch from above, with the ball and everybody on it, and the user's formation when a routine is shown there.
class Radar : public MatchRegion {
public:
    explicit Radar(MatchPanelView& view);

    /// Where a point of the pitch lies, in units from the top left.
    static constexpr engine::Vector3 RevertPos(engine::Vector3 metres)
    {
        return {kUnit * metres.x + 107, 67.5f - kUnit * metres.y, kUnit * metres.z};
    }
    /// Where the marker of a formation's place lies, in units from the top left.
    static engine::Vector3 MarkerPlace(const FormationEntry& entry, bool attacksRight);

private:
    static constexpr float kUnit = 2.045f; ///< for a metre

    void OnMatch(Match& match) override;
    void OnHandOver(Match& match) override;
    void MakeLines();
    void MakeDots(const MatchTeam& team, engine::SceneObject& group, const char* picture);
    void MakeMarkers(const MatchTeam& team);
    void PlaceMarkers(const MatchTeam& team);
    void ShowRoutine(const RoutineShown& routine, const MatchTeam& team);
    void HideRoutine();

    engine::SceneObject &lines = GetObject("Lines"), &ball = GetObject("ball"), &own = GetObject("T1"),
                        &others = GetObject("T2"), &you = GetObject("You");
    std::vector<engine::SceneObject*> dots;    ///< by players
    std::vector<engine::SceneObject*> markers; ///< of the user's side
    bool showsTactic = false;
    stage::Pages& area = GetPages("AD", "AD"); ///< the half where a routine plays
    stage::Shape& way = Get<stage::Shape>("T1/way");
    engine::Timer hideRoutine;
};

} // namespace drevan

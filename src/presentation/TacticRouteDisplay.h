#pragma once

#include "engine/Handle.h"
#include "match/Outbox.h"
#include "presentation/MatchEffects.h"

#include <vector>

namespace drevan {

/// Shows for a moment which players have carried out a tactic routine: lines from each to the next, and a mark under
/// the player who touched the ball last. Times are in ms of playing time.
class TacticRouteDisplay {
public:
    TacticRouteDisplay(EffectHelper& helper, MatchEffects::FindModel findModel)
        : helper(helper), findModel(std::move(findModel))
    {
    }

    void Show(const RoutineShown& routine, PlayerIndex lastToucher, bool isOwnTeam, uint64_t now);
    /// Moves the lines along with the players. To be called in each frame.
    void Put2D(uint64_t now);
    void Hide2D();

private:
    struct Link {
        engine::Handle<engine::SceneObject> effect;
        PlayerIndex target; ///< kNobody for a mark without a line
    };
    void Add(PlayerIndex from, PlayerIndex to, const char* animation);

    EffectHelper& helper;
    const MatchEffects::FindModel findModel;
    std::vector<Link> links;
    uint64_t hideAt = 0;
};

} // namespace drevan

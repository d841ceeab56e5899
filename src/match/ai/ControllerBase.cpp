/*
 * Ties a controller to its person through an index in the rollback state, and derives from that
 * person's stats how late he reacts.
 */
#include "match/ai/ControllerBase.h"

#include "match/Match.h"
#include "math/FixMath.h"

namespace drevan {

void ControllerBase::Attach(MatchPlayerBase& person) { state.person = person.GetPlayerIndex(); }

MatchPlayerBase* ControllerBase::Person() const { return match.PersonByIndex(state.person); }

// A person must be attached, since the result of Person() is used unchecked.
int32_t ControllerBase::ReactionDelayMs() const
{
    const MatchPlayerBase& person = *Person();
    const MatchPlayer* player = match.PlayerByIndex(state.person);
    const auto percent = [&](PlayerStat stat) { return person.GetStat(stat) * 100; };

    int32_t delay = 400, bonus = 0;
    if (player && player->IsGoalkeeper()) {
        delay = 300;
        bonus = std::clamp(5 * SFix::ToInt((percent(PlayerStat::KeeperSave) - 80) / 5), 0, 30);
    } else {
        const int32_t marking = SFix::ToInt(percent(PlayerStat::TechMarking)) - 30;
        const int32_t agility = SFix::ToInt(person.GetStat(PlayerStat::PhyAgility) * 20);
        bonus = std::clamp(agility + (marking / 10) * (marking / 5), 0, 120);
    }
    // For an outfield player with all three stats at 0.5, this gives 400 - 100 - 18 = 282 ms.
    return std::max(SFix::ToInt(SFix::Round(delay - percent(PlayerStat::PhyReaction) * 2)) - bonus, 0);
}

} // namespace drevan

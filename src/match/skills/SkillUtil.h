#pragma once

#include "data/ConfigMgr.h"
#include "match/ai/PlayersNear.h"
#include "match/MatchTypes.h"
#include "match/skills/SkillEvent.h"
#include "math/IntVector3.h"
#include "math/SFix.h"

#include <algorithm>
#include <array>
#include <span>

namespace drevan {

/// Calculations for abilities: whom they reach, how strong they are, and how long they last.
namespace SkillUtil {

/// The numbers of a rule or an area in the ability files. Missing ones are 0.
using Parameters = std::span<const int32_t>;
inline int32_t At(Parameters p, size_t i) { return i < p.size() ? p[i] : 0; }
inline Parameters From(const std::vector<int32_t>& list, size_t first)
{
    return Parameters(list).subspan(std::min(first, list.size()));
}

/// Returns whether each number is the ID of a row. Also true if the table is empty, as in the tool that packs the
/// files.
template <class Rows>
bool AreIds(const std::vector<int32_t>& numbers, Rows Config::Table::*member)
{
    const auto table = ConfigMgr::Instance().Table();
    const Rows& rows = table.get()->*member;
    return rows.empty() || std::ranges::all_of(numbers, [&](int32_t number) {
               return std::ranges::find(rows, number, &Rows::value_type::ID) != rows.end();
           });
}

// Formulas. Results are percentage points of stamina; losses are negative.
/// Returns how an action changes the target's stamina. Sets `critical` for a critical hit.
SFix GetValueByFunctype(int32_t skill, const SkillActionRecord& action, const MatchPlayer& caster, bool& critical,
                        const MatchPlayer& target);
/// Adjusts a change of stamina by the attributes of both players, and a loss also by the power of their teams.
SFix ApplyMatchModifier(SFix value, const MatchPlayer& caster, const MatchPlayer& target);
/// Returns how an action changes the target's stamina by the power of a tactic routine.
SFix RoutineValue(SFix power, const SkillActionRecord& action, const MatchPlayer& caster, const MatchPlayer& target);
/// Adjusts a tactic routine's change of stamina by the attributes of both players.
SFix RoutineAdjust(SFix value, const MatchPlayer& caster, const MatchPlayer& target);
/// Returns by how much an action changes an attribute of its caster.
SFix SpecialPropertyChange(const SkillActionRecord& action, const MatchPlayer& caster);

// Stamina
/// Changes stamina by whole points, and shows the number. Returns the change that was applied.
SFix ChangeStamina(MatchPlayer& player, SFix points, FloatingTextStyle style);
bool IsWeak(const MatchPlayer& player);
void ShowNumber(const MatchPlayer& player, SFix points, FloatingTextStyle style, const MatchPlayer& source,
                bool critical = false);
/// Applies a hard hit in a duel for the ball. Returns whether the victim is too weak now to play the ball.
bool ApplyStunDamage(MatchPlayer& attacker, SFix power, MatchPlayer& victim);
/// Shows that the ball goes through a player who is too weak to play it.
void ShowPiercing(const MatchPlayer& victim);

// Targets. A rule may name a player more than once.
void FindTargets(const MatchPlayer& caster, PlayerList& list, SkillTargetSide side, int32_t rule, Parameters p);
/// Adds the players whom a buff targets.
void GetEffectedPlayers(const MatchPlayer& caster, PlayerList& list, int32_t buff);
/// Rule 1 finds a team-mate near the opponent with the ball, rule 2 one who can cover the team's goal.
MatchPlayer* FindTeammateByRule(const MatchPlayer& caster, int32_t rule);
/// Returns the player's lane across the pitch: 0 in the middle, -1 or 1 on the sides.
int32_t LaneOf(const MatchPlayer& player);

// Areas. Half widths are in 0.1 mm.
/// Finds the centre line of a rectangle that begins at the caster. Returns false if there is none. `p` holds 1, a
/// number from 1 to 6 for where the rectangle points, its width, and its greatest length. Both are in cm.
bool GetRectPointsByAreaParam(const MatchPlayer& caster, Parameters p, IntVector3& start, IntVector3& end);
/// Returns whether the point is in the rectangle with the centre line from `a` to `b`.
bool PointInArea(IntVector3 point, IntVector3 a, IntVector3 b, SFix halfWidth);
/// Adds the players in a sector in front of or behind the caster. Mode 2 is his own team, 3 the opponents, and 4 the
/// opponent with the ball. `p` holds a radius in metres and an angle in degrees.
void CollectTargetsByRule(const MatchPlayer& caster, PlayerList& list, int32_t mode, Parameters p, bool behind = false);
/// Works like CollectTargetsByRule(), but `p` begins with a flag: 1 looks behind the caster.
void CollectAreaTargets(const MatchPlayer& caster, PlayerList& list, int32_t mode, Parameters p);
/// Adds the players in one half of the pitch. Half 1 is the one that the caster's team attacks.
void GetPlayerInArea(const MatchPlayer& caster, PlayerList& list, int32_t half, SkillTargetSide side);
bool IsWithinDistance(const MatchPlayer& a, const MatchPlayer& b, int32_t metres);
/// Returns whether the player is in the area from x1, y1 to x2, y2, or in its mirror image across the long axis of the
/// pitch. His team attacks towards +x. All zeros mean the whole pitch.
bool IsInArea(const MatchPlayer& player, const std::array<int64_t, 4>& area);

// Times in ms
/// Returns how long an effect lasts for a player. `p` holds a duration, an attribute and its weight.
int32_t GetKeepTime(const MatchPlayer& player, Parameters p);
/// Returns the energy that is recorded when the player uses an ability during a tactic routine. It has no effect yet.
SFix GetStrategyEnergy(const MatchPlayer& player, Parameters factors);
/// Returns the new end of a cooldown. The amount is in ms in mode 1, otherwise in percent of the cooldown.
uint64_t ChangeCooldown(uint64_t cooldownEnd, uint64_t cooldownLength, int32_t mode, int32_t amount);
/// Returns the special move that has this number in the ability files, where the first move is 1.
constexpr SpecialMove AnimationCommandBit(int32_t command) { return SpecialMove(1u << ((command - 1) & 31)); }

} // namespace SkillUtil

} // namespace drevan

#pragma once

#include "data/ConfigMgr.h"
#include "match/ai/PlayersNear.h"
#include "match/skills/SkillEvent.h"
#include "match/Words.h"
#include "math/IntVector3.h"
#include "math/SFix.h"

#include <algorithm>
#include <array>
#include <span>

namespace drevan {

/// What abilities reckon with: whom they reach, how much they do and for how long.
namespace SkillUtil {

/// Numbers of a rule or an area, as the files give them; missing ones are 0.
using Parameters = std::span<const int32_t>;
inline int32_t At(Parameters p, size_t i) { return i < p.size() ? p[i] : 0; }
inline Parameters From(const std::vector<int32_t>& list, size_t first)
{
    return Parameters(list).subspan(std::min(first, list.size()));
}

/// Whether each of the numbers is that of a row. Who has no tables, as the tool that packs the files, can't tell.
template <class Rows>
bool AreIds(const std::vector<int32_t>& numbers, Rows Config::Table::*member)
{
    const auto table = ConfigMgr::Instance().Table();
    const Rows& rows = table.get()->*member;
    return rows.empty() || std::ranges::all_of(numbers, [&](int32_t number) {
               return std::ranges::find(rows, number, &Rows::value_type::ID) != rows.end();
           });
}

// Formulas. Losses are negative; all in percent points of stamina.
/// What an action does to a player; also whether it hits him critically.
SFix GetValueByFunctype(int32_t skill, const SkillActionRecord& action, const MatchPlayer& caster, bool& critical,
                        const MatchPlayer& target);
SFix ApplyMatchModifier(SFix value, const MatchPlayer& caster, const MatchPlayer& target);
/// The same for the power of a tactic routine.
SFix RoutineValue(SFix power, const SkillActionRecord& action, const MatchPlayer& caster, const MatchPlayer& target);
SFix RoutineAdjust(SFix value, const MatchPlayer& caster, const MatchPlayer& target);
/// By how much an action changes an attribute of its caster.
SFix SpecialPropertyChange(const SkillActionRecord& action, const MatchPlayer& caster);

// Stamina
/// Changes it in whole points, and has that shown. Gives the change that was applied.
SFix ChangeStamina(MatchPlayer& player, SFix points, FloatingTextStyle style);
bool IsWeak(const MatchPlayer& player);
void ShowNumber(const MatchPlayer& player, SFix points, FloatingTextStyle style, const MatchPlayer& source,
                bool critical = false);
/// A hard hit in a duel for the ball. Whether he is too weak now to play it.
bool ApplyStunDamage(MatchPlayer& attacker, SFix power, MatchPlayer& victim);
/// The ball goes through somebody who is too weak to play it.
void ShowPiercing(const MatchPlayer& victim);

// Targets. A rule may name a player more than once.
void FindTargets(const MatchPlayer& caster, PlayerList& list, SkillTargetSide side, int32_t rule, Parameters p);
/// Those whom a buff is for.
void GetEffectedPlayers(const MatchPlayer& caster, PlayerList& list, int32_t buff);
MatchPlayer* FindTeammateByRule(const MatchPlayer& caster, int32_t rule);
/// Across the pitch: -1, 0 or 1.
int32_t LaneOf(const MatchPlayer& player);

// Areas. Half widths are in 0.1 mm.
/// The middle line of a rectangle; false when there is none.
bool GetRectPointsByAreaParam(const MatchPlayer& caster, Parameters p, IntVector3& start, IntVector3& end);
bool PointInArea(IntVector3 point, IntVector3 a, IntVector3 b, SFix halfWidth);
/// Mode 2 is his own side, 3 the other and 4 the opponent with the ball; p is a radius and an angle in degrees.
void CollectTargetsByRule(const MatchPlayer& caster, PlayerList& list, int32_t mode, Parameters p, bool behind = false);
/// The same, with a flag in front: 1 looks behind him.
void CollectAreaTargets(const MatchPlayer& caster, PlayerList& list, int32_t mode, Parameters p);
/// Half 1 is the one that his side attacks.
void GetPlayerInArea(const MatchPlayer& caster, PlayerList& list, int32_t half, SkillTargetSide side);
bool IsWithinDistance(const MatchPlayer& a, const MatchPlayer& b, int32_t metres);
/// Whether he is in a part of the pitch from x1, y1 to x2, y2, or in its mirror image across the long axis. His own goal
/// lies toward +x there. Nothing but zeros means everywhere.
bool IsInArea(const MatchPlayer& player, const std::array<int64_t, 4>& area);

// Times in ms
/// How long something lasts for a player, from a duration, an attribute and its weight.
int32_t GetKeepTime(const MatchPlayer& player, Parameters p);
SFix GetStrategyEnergy(const MatchPlayer& player, Parameters factors);
uint64_t ChangeCooldown(uint64_t cooldownEnd, uint64_t cooldownLength, int32_t mode, int32_t amount);
constexpr SpecialMove AnimationCommandBit(int32_t command) { return SpecialMove(1u << ((command - 1) & 31)); }

} // namespace SkillUtil

} // namespace drevan

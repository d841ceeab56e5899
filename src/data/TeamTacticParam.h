#pragma once

#include <string_view>

namespace drevan {

#define TEAM_TACTIC_PARAMS(PARAM)                                                                                      \
    PARAM(DribbleCenterMagnet)                                                                                         \
    PARAM(DribbleOffensiveness)                                                                                        \
    PARAM(OffenseOwnHalfFactor)                                                                                        \
    PARAM(DefenseOwnHalfFactor)                                                                                        \
    PARAM(OffenseSideFocusStrength)                                                                                    \
    PARAM(DefenseSideFocusStrength)                                                                                    \
    PARAM(OffenseDepthFactor)                                                                                          \
    PARAM(DefenseDepthFactor)                                                                                          \
    PARAM(OffenseWidthFactor)                                                                                          \
    PARAM(DefenseWidthFactor)                                                                                          \
    PARAM(OffenseMidfieldFocus)                                                                                        \
    PARAM(DefenseMidfieldFocus)                                                                                        \
    PARAM(OffenseMidfieldFocusStrength)                                                                                \
    PARAM(DefenseMidfieldFocusStrength)                                                                                \
    PARAM(OffenseMicroFocusStrength)                                                                                   \
    PARAM(DefenseMicroFocusStrength)

/// The parameters of a team's tactic, in the order of their values in the configuration. All range from 0 to 1:
/// - DribbleCenterMagnet: how far dribblers turn to the middle of the goal
/// - DribbleOffensiveness: how much players like to run with the ball
/// The others describe the block in which the team moves, in attack (Offense) and in defence (Defense):
/// - OwnHalfFactor: how far back it lies
/// - SideFocusStrength: how much it stays where play has been for a while, instead of following the ball
/// - DepthFactor, WidthFactor: its size along and across the pitch
/// - MidfieldFocus, MidfieldFocusStrength: where in it midfielders gather, and how closely
/// - MicroFocusStrength: how much the ball attracts the players around it
enum class TeamTacticParam {
#define PARAM(name) name,
    TEAM_TACTIC_PARAMS(PARAM)
#undef PARAM
        Count
};

/// The parameters' keys in a ParamTable.
inline constexpr std::string_view kTeamTacticParamNames[] = {
#define PARAM(name) #name,
    TEAM_TACTIC_PARAMS(PARAM)
#undef PARAM
};

#undef TEAM_TACTIC_PARAMS

} // namespace drevan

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

/// The parameters of a team's tactic, in the order of their values in the configuration.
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

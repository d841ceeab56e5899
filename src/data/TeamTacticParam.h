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

/// What makes up the tactic of a side, in the order in which the configuration lists the values.
enum class TeamTacticParam {
#define PARAM(name) name,
    TEAM_TACTIC_PARAMS(PARAM)
#undef PARAM
        Count
};

/// Under these names the values stand in a ParamTable.
inline constexpr std::string_view kTeamTacticParamNames[] = {
#define PARAM(name) #name,
    TEAM_TACTIC_PARAMS(PARAM)
#undef PARAM
};

#undef TEAM_TACTIC_PARAMS

} // namespace drevan

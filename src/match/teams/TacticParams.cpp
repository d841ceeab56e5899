// The sixteen values that define how a team plays.

#include "data/ConfigTable.h"
#include "data/MatchData.h"
#include "match/Match.h"
#include "math/FixLiteral.h"

namespace drevan {

namespace {

// For example, 2500 becomes 0.25.
SFix PerTenThousand(int32_t value) { return SFix::FromRatio(value, 10000); }

} // namespace

void TeamAi::LoadTactic()
{
    const Config::Table& table = *match.skillConstants.table;
    for (size_t i = 0; i < baseTactic.size(); ++i) {
        const auto* row = table.GetTeamTacticValueByValueName(kTeamTacticParamNames[i]);
        if (!row) GameLog::Error("TeamTacticValue has no {}", kTeamTacticParamNames[i]);
        // Without a row, the value is a neutral 0.5 and the factor 0, so the team's own choice has
        // no effect on it.
        baseTactic[i] = row ? PerTenThousand(row->BaseValue) : 0.5_fix;
        tacticFactors[i] = row ? PerTenThousand(row->FactorValue) : 0;
    }
    for (const auto& row : table.TeamTacticRoleValue) {
        if (row.TacticID != team.GetTeamData().TacticsType()) continue;
        const bool isRole =
            row.RoleID >= static_cast<int32_t>(PlayerRole::GK) && row.RoleID < static_cast<int32_t>(PlayerRole::Count);
        // The check keeps both indices below in range. A row that fails it is skipped and leaves
        // the offsets as they were; surplus values are ignored.
        if (!isRole || row.TacticValue.size() < baseTactic.size()) {
            GameLog::Error("TeamTacticRoleValue {} has {}", row.ID, isRole ? "too few values" : "no role");
            continue;
        }
        for (size_t i = 0; i < baseTactic.size(); ++i)
            roleOffsets[row.RoleID][i] = PerTenThousand(row.TacticValue[i]);
    }
}

void TeamAi::RefreshTacticParams()
{
    const ParamTable& choice = team.GetTeamData().GetTactics().Params;
    for (size_t i = 0; i < baseTactic.size(); ++i) {
        // How far the choice is from neutral. For example, a choice of 0.8 with a base of 0.5 and
        // a factor of 0.2 gives 0.5 + 0.3 * 2 * 0.2 = 0.62.
        const SFix lean = choice.GetFix(kTeamTacticParamNames[i], 0.5_fix) - 0.5_fix;
        state.tactic[i] = SFix::Clamp(baseTactic[i] + lean * 2 * tacticFactors[i], 0, 1);
    }

    // A team attacks more if it is well behind, above all late in the match, and if it has had most of the ball.
    const int32_t index = team.TeamIndex();
    const int32_t behind = match.data.GetGoalCount(1 - index) - match.data.GetGoalCount(index);
    SFix urgency = SFix::Clamp(0.5_fix + SFix(behind / 4), 0, 1); // whole numbers: only four goals make a difference
    if (match.inputs.recorder != RecorderState::None) urgency = 0.5_fix;
    const SFix played = SFix(match.ShownClock()) / SFix(GameDefines::kSecondExtraTime);
    // Rises from 0.5 to 1 during the match. Four goals behind, the drive is 0.75 at the start and
    // 1 at the end.
    const SFix lateness = 0.5_fix + 0.5_fix * SFix::Clamp(played, 0, 1);
    const SFix drive = SFix::Clamp(0.5_fix + (urgency - 0.5_fix) * lateness, 0, 1);
    // The factor is read as the share of team 1: at 0.7, team 0 gets 0.3 and team 1 gets 0.7.
    const SFix possession = 1 - SFix::Abs(match.data.GetPossessionFactor_60seconds() - index);
    state.teamMood = drive / 2 + possession / 2;
}

SFix TeamAi::TacticParam(PlayerRole role, TeamTacticParam param) const
{
    const auto i = static_cast<size_t>(param);
    // The role's offset is added after the clamping in RefreshTacticParams, so the result can lie
    // outside 0 to 1.
    return state.tactic[i] + roleOffsets[static_cast<size_t>(role)][i];
}

} // namespace drevan

/*
 * Computes the integers that scripts read from a routine's lists of steps, and resets its list of
 * players. Value and Total count an absent list as 0, so the getters need no checks of their own.
 */
#include "data/CoachTacticRoutineInfo.h"

#include "data/GameDefines.h"
#include "math/GameLog.h"

#include <numeric>

namespace drevan {

namespace {

int32_t Value(const CoachTacticRoutineInfo::Steps<SFix>& values, int32_t step)
{
    // The order matters: the list is indexed only once it is known to exist and to have the step.
    // With four steps, step 3 is the last and step 4 gives 0.
    return values && step >= 0 && step < std::ssize(*values) ? SFix::ToInt((*values)[step]) : 0;
}

template <class T>
int32_t Total(const CoachTacticRoutineInfo::Steps<T>& values)
{
    // Fractions aren't carried over: 1.5 and 1.5 add up to 2, because the first sum is cut to 1.
    const auto add = [](int32_t total, T value) { return SFix::ToInt(total + SFix(value)); };
    return values ? std::accumulate(values->begin(), values->end(), 0, add) : 0;
}

} // namespace

const std::vector<int32_t>& CoachTacticRoutineInfo::InitPlayerIDsArray(int32_t count)
{
    // A count of 0 is valid and empties the list. A count out of range leaves the old list, which
    // is then returned.
    if (count >= 0 && count <= GameDefines::kPlayerNum)
        PlayerIDs.assign(count, 0);
    else
        GameLog::Error("A tactic routine can't have {} players", count);
    return PlayerIDs;
}

int32_t CoachTacticRoutineInfo::GetAddPerkValue(int32_t step) const { return Value(AddPerkValue, step); }
int32_t CoachTacticRoutineInfo::GetAddGreenPropValue(int32_t step) const { return Value(AddGreenPropValue, step); }
int32_t CoachTacticRoutineInfo::GetTotalAddPerkValue() const { return Total(AddPerkValue); }
int32_t CoachTacticRoutineInfo::GetTotalAddGreenPropValue() const { return Total(AddGreenPropValue); }
int32_t CoachTacticRoutineInfo::GetTotalSkillAddPerkValue() const { return Total(SkillAddPerkPower); }
int32_t CoachTacticRoutineInfo::GetTotalSkillAddGreenPropValue() const { return Total(SkillAddGreenPropPower); }

} // namespace drevan

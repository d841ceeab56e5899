/*
 * Makes CoachTacticRoutineInfo available to scripts under its own name. Scripts can create an
 * object without arguments, fill its fields and call the getters on it. Functions and fields are
 * bound as pointers to members, so they work on whichever object the script holds.
 */
#include "data/CoachTacticRoutineInfo.h"
#include "script/Class.h"

namespace drevan {

void RegisterCoachTacticRoutineInfo(script::State& state)
{
    using Info = CoachTacticRoutineInfo;
    // The lists of steps are optional, and a script may set them to nil; the getters then return
    // 0. The constructor gives each list four steps, all false or zero.
    script::Class<Info>(state, "CoachTacticRoutineInfo")
        .Constructor<>()
        .Function("ReInit", &Info::ReInit)
        .Function("InitPlayerIDsArray", &Info::InitPlayerIDsArray)
        .Function("GetAddPerkValue", &Info::GetAddPerkValue)
        .Function("GetAddGreenPropValue", &Info::GetAddGreenPropValue)
        .Function("GetTotalAddPerkValue", &Info::GetTotalAddPerkValue)
        .Function("GetTotalAddGreenPropValue", &Info::GetTotalAddGreenPropValue)
        .Function("GetTotalSkillAddPerkValue", &Info::GetTotalSkillAddPerkValue)
        .Function("GetTotalSkillAddGreenPropValue", &Info::GetTotalSkillAddGreenPropValue)
        .Field("PlayerIDs", &Info::PlayerIDs)
        .Field("isActived", &Info::isActived)
        .Field("IsPerfectActived", &Info::IsPerfectActived)
        .Field("AddPropID", &Info::AddPropID)
        .Field("SkillAddPropID", &Info::SkillAddPropID)
        .Field("SkillActived", &Info::SkillActived)
        .Field("AddPerkValue", &Info::AddPerkValue)
        .Field("SkillAddPerkPower", &Info::SkillAddPerkPower)
        .Field("AddGreenPropValue", &Info::AddGreenPropValue)
        .Field("SkillAddGreenPropPower", &Info::SkillAddGreenPropPower);
}

} // namespace drevan

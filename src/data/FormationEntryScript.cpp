/*
 * Makes the formation slot available to scripts, which can create an entry, empty or as a copy of
 * another, call its functions and reach its fields through the member pointers.
 */
#include "data/FormationEntry.h"
#include "script/Class.h"

namespace drevan {

void RegisterFormationEntry(script::State& state)
{
    // The strings are the names that scripts use, so renaming one breaks the scripts that refer to
    // it.
    script::Class<FormationEntry>(state, "FormationEntry")
        .Constructor<>()
        .Constructor<const FormationEntry&>()
        .Function("Clone", &FormationEntry::Clone)
        .Function("InitProp", &FormationEntry::InitProp)
        .Function("InitFxName", &FormationEntry::InitFxName)
        .Function("InitTechID", &FormationEntry::InitTechID)
        .Field("role", &FormationEntry::role)
        .Field("databasePosition", &FormationEntry::databasePosition)
        .Field("position", &FormationEntry::position)
        .Field("roleId", &FormationEntry::roleId)
        .Field("roleDefine", &FormationEntry::roleDefine)
        .Field("skillID", &FormationEntry::skillID)
        .Field("addPropID", &FormationEntry::addPropID)
        .Field("addPropValue", &FormationEntry::addPropValue)
        .Field("addFxName", &FormationEntry::addFxName)
        .Field("addTechIDs", &FormationEntry::addTechIDs);
}

} // namespace drevan

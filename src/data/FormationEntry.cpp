/*
 * Copies formation entries and creates their optional parts on demand; the Init functions leave
 * existing parts untouched.
 */
#include "data/FormationEntry.h"

namespace drevan {

void FormationEntry::Clone(const FormationEntry& source)
{
    role = source.role;
    databasePosition = source.databasePosition;
    position = source.position;
    roleId = source.roleId;
    roleDefine = source.roleDefine;
    skillID = source.skillID;
    // A part that the source lacks keeps its current value here, whereas `addFxName` is
    // overwritten even if the source has none.
    if (source.addPropID) addPropID = source.addPropID;
    if (source.addPropValue) addPropValue = source.addPropValue;
    addFxName = source.addFxName;
    if (source.addTechIDs) addTechIDs = source.addTechIDs;
}

void FormationEntry::InitProp()
{
    if (addPropID) return;
    addPropID.emplace();
    addPropValue.emplace();
}

void FormationEntry::InitFxName()
{
    if (!addFxName) addFxName.emplace();
}

void FormationEntry::InitTechID()
{
    if (!addTechIDs) addTechIDs.emplace();
}

} // namespace drevan

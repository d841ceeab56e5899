/*
 * Makes IsDirtyClass available to scripts, which can create one, access its field and reset it.
 */
#include "math/RecyclePool.h"
#include "script/Class.h"

namespace drevan {

void RegisterIsDirtyClass(script::State& state)
{
    script::Class<IsDirtyClass>(state, "IsDirtyClass")
        .Constructor<>()
        .Field("IsDirty", &IsDirtyClass::IsDirty)
        .Function("Reset", &IsDirtyClass::Reset);
}

} // namespace drevan

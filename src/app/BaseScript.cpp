/*
 * Registers Base before Manager, because Manager names it as its base class.
 */
#include "app/Base.h"
#include "script/Class.h"

namespace drevan {

void RegisterBase(script::State& state)
{
    script::Class<Base>(state, "Quorvel.Base").Base<engine::Component>();
    script::Class<Manager>(state, "Quorvel.Manager").Base<Base>();
}

} // namespace drevan

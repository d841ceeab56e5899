/*
 * Registers Base and Manager for scripts in the order of inheritance, without methods of their
 * own.
 */
#include "script/Class.h"
#include "services/Base.h"

namespace drevan {

void RegisterBase(script::State& state)
{
    script::Class<Base>(state, "Quorvel.Base").Base<engine::Component>();
    script::Class<Manager>(state, "Quorvel.Manager").Base<Base>();
}

} // namespace drevan

#include "app/GameManager.h"
#include "script/Class.h"

namespace drevan {

void RegisterGameManager(script::State& state)
{
    script::Class<GameManager>(state, "Quorvel.GameManager").Base<Manager>();
}

} // namespace drevan

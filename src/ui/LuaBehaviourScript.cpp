#include "script/Class.h"
#include "ui/LuaBehaviour.h"

namespace drevan {

void RegisterLuaBehaviour(script::State& state)
{
    script::Class<LuaBehaviour>(state, "LuaBehaviour")
        .Base<Base>()
        .Static("AddTo", [](engine::SceneObject& object) { return &object.AddComponent<LuaBehaviour>(); })
        .Function("Init", &LuaBehaviour::Init)
        .Function("CallFunc", [](LuaBehaviour& behaviour, const script::Value&) { behaviour.CallFunc(); })
        .Field("L_table", &LuaBehaviour::L_table)
        .Field("args", &LuaBehaviour::args);
}

} // namespace drevan

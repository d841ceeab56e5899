/*
 * Makes LuaBehaviour available to scripts, with View as its base, so that they can add it to an
 * object, give it a table and reach its two fields. CallFunc accepts one argument and ignores it.
 */
#include "script/Class.h"
#include "ui/LuaBehaviour.h"

namespace drevan {

void RegisterLuaBehaviour(script::State& state)
{
    script::Class<LuaBehaviour>(state, "LuaBehaviour")
        .Base<View>()
        .Static("AddTo", [](engine::SceneObject& object) { return &object.AddComponent<LuaBehaviour>(); })
        .Function("Init", [](LuaBehaviour& behaviour, script::Table table, int type,
                             script::Value args) { behaviour.Init(std::move(table), type, std::move(args)); })
        .Function("CallFunc", [](LuaBehaviour& behaviour, const script::Value&) { behaviour.CallFunc(); })
        .Field("L_table", &LuaBehaviour::L_table)
        .Field("args", &LuaBehaviour::args);
}

} // namespace drevan

/*
 * Lets scripts call the methods of LuaManager named here; RegisterScriptClasses runs this
 * registration through its list of classes.
 */
#include "app/scripts/LuaManager.h"
#include "script/Class.h"

namespace drevan {

void RegisterLuaManager(script::State& state)
{
    script::Class<LuaManager>(state, "LuaManager")
        .Base<Manager>()
        .Function("InitStart", &LuaManager::InitStart)
        .Function("DoFile", &LuaManager::DoFile)
        .Function("CallFunction",
                  [](LuaManager& scripts, const std::string& name, const std::vector<script::Value>& arguments) {
                      // CallFunction is inherited; the lambda fixes its parameters to a name and a
                      // list of values.
                      return scripts.CallFunction(name, arguments);
                  })
        .Function("LuaGC", &LuaManager::LuaGC)
        .Function("Close", &LuaManager::Close);
}

} // namespace drevan

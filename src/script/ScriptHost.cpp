#include "script/ScriptHost.h"

#include "engine/Facade.h"
#include "script/State.h"

namespace drevan::script {

ScriptHost* ScriptHost::Current() { return engine::Facade::Instance().GetManager<ScriptHost>("LuaManager"); }

std::vector<Value> ScriptHost::CallFunction(std::string_view name, const std::vector<Value>& arguments)
{
    State* state = GetState();
    if (!state) return {};
    return state->Call<std::vector<Value>>(name, arguments).value_or(std::vector<Value>());
}

std::vector<Value> ScriptHost::Call(std::string_view name, const std::vector<Value>& arguments)
{
    ScriptHost* host = Current();
    return host ? host->CallFunction(name, arguments) : std::vector<Value>();
}

} // namespace drevan::script

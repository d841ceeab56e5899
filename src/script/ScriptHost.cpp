#include "script/ScriptHost.h"

#include "engine/Facade.h"

namespace drevan::script {

ScriptHost* ScriptHost::Current() { return engine::Facade::Instance().GetManager<ScriptHost>("LuaManager"); }

} // namespace drevan::script

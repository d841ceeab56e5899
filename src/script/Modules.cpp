#include "script/Modules.h"

#include "engine/Log.h"

#include <lua.hpp>

namespace drevan::script {

void OpenModules(lua_State* L)
{
    for (const char* name : {"cjson", "cjson.safe", "lpeg", "socket.core"}) {
        lua_getglobal(L, "require");
        lua_pushstring(L, name);
        if (lua_pcall(L, 1, 0, 0) == 0) continue;
        engine::Log::Error("the script library {} is missing: {}", name, lua_tostring(L, -1));
        lua_pop(L, 1);
    }
}

} // namespace drevan::script

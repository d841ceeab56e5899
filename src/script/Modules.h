#pragma once

struct lua_State;

namespace drevan::script {

/// Opens the libraries that scripts find under `require "cjson"` and so on.
void OpenModules(lua_State* L);

} // namespace drevan::script

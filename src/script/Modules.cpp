/*
 * Loads the external script libraries, then moves our own from global tables to package.loaded,
 * where `require` finds them.
 */
#include "script/Modules.h"

#include "engine/Log.h"
#include "script/State.h"

namespace drevan::script {

void OpenModules(State& state)
{
    const Table globals = state.Globals();
    // A missing library is only logged, so the others still load.
    for (const char* name : {"cjson", "cjson.safe", "lpeg", "socket.core"})
        if (!globals.Get<Function>("require").Call(name)) engine::Log::Error("the script library {} is missing", name);

    // These must come first: the lines below read the globals that they create.
    OpenProtobuf(state);
    OpenSproto(state);
    OpenCrypt(state);
    const Table loaded = globals.Get<Table>("package").Get<Table>("loaded");
    loaded.Set("pb", globals.Get<Table>("pb"));
    // Both names share one table.
    loaded.Set("protobuf.c", globals.Get<Table>("pb"));
    loaded.Set("sproto.core", globals.Get<Table>("sproto").Get<Table>("core"));
    loaded.Set("crypt", globals.Get<Table>("crypt"));
    // Sets the globals to nil; package.loaded still holds the tables.
    for (const char* name : {"pb", "sproto", "crypt"})
        globals.Set(name, Value());
}

} // namespace drevan::script

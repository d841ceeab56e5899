#include "script/State.h"

#include "engine/Component.h"
#include "engine/Log.h"
#include "engine/Routine.h"
#include "script/Class.h"
#include "script/Machine.h"
#include "script/Modules.h"
#include "script/Prelude.h"

#include <algorithm>

namespace drevan::script {

using detail::Machine;

namespace {

// Functions that scripts call without script::Class. When one of them raises an error, no C++ object may be left in it,
// because its destructor might not run.

/// Adds a traceback to an error. The second argument, if any, is the coroutine in which the error occurred. An error
/// can be any value; if it can't be converted to a text, its type is named instead. Never fails.
int Traceback(lua_State* L)
{
    lua_State* thread = lua_tothread(L, 2);
    lua_settop(L, 1);
    if (!lua_isstring(L, 1) && luaL_getmetafield(L, 1, "__tostring")) {
        lua_pushvalue(L, 1);
        lua_pcall(L, 1, 1, 0);
    }
    if (!lua_isstring(L, -1)) lua_pushfstring(L, "an error object of type %s", luaL_typename(L, 1));
    luaL_traceback(L, thread ? thread : L, lua_tostring(L, -1), thread ? 0 : 1);
    return 1;
}

int LogError(lua_State* L)
{
    detail::NativeScope scope(Machine::Of(L), L);
    engine::Log::Error("{}", detail::ReadText(L, 1));
    return 0;
}

int CheckStack(lua_State* L) { return Machine::Of(L).HasStack() ? 0 : luaL_error(L, "stack overflow"); }

/// Tells scripts whether a value is nil or stands for a C++ object that no longer exists.
int IsNull(lua_State* L)
{
    const detail::Object* object = detail::ToObject(L, 1);
    lua_pushboolean(L, lua_isnoneornil(L, 1) || (object && !object->IsAlive()));
    return 1;
}

/// Pushes the compiled script, or an error message. Precompiled scripts are rejected, since they could do anything.
bool Load(lua_State* L, std::string_view text, const std::string& name)
{
    return luaL_loadbufferx(L, text.data(), text.size(), ("@" + name).c_str(), "t") == 0;
}

int Panic(lua_State* L)
{
    engine::Log::Error("an uncaught script error ends the program: {}", detail::ReadText(L, lua_gettop(L)));
    return 0;
}

} // namespace

State::State() : machine(std::make_shared<Machine>())
{
    machine->Open();
    lua_State* L = machine->main;
    lua_atpanic(L, Panic);
    luaL_openlibs(L);
    lua_register(L, "IsNull", IsNull);
    lua_pushcfunction(L, Traceback); // stays at the bottom of the stack
    lua_pushvalue(L, -1);
    machine->traceback = luaL_ref(L, LUA_REGISTRYINDEX);

    luaL_loadbuffer(L, detail::kPrelude, std::strlen(detail::kPrelude), "=prelude");
    lua_pushcfunction(L, LogError);
    lua_pushcfunction(L, Traceback);
    lua_pushcfunction(L, CheckStack);
    lua_call(L, 3, 1);
    const Table prelude{Reference(L)};
    const auto keep = [&](const char* name) {
        Convert<Function>::Push(L, prelude.Get<Function>(name));
        return luaL_ref(L, LUA_REGISTRYINDEX);
    };
    machine->get = keep("get");
    machine->set = keep("set");
    machine->accessors = keep("accessors");
    machine->staticAccessors = keep("staticAccessors");
    frame = prelude.Get<Function>("frame");
    lateFrame = prelude.Get<Function>("lateFrame");
    fixedStep = prelude.Get<Function>("fixedStep");

    OpenModules(*this);
    prelude.Get<Function>("guardMatch").Call(Globals().Get<Table>("package").Get<Table>("loaded").Get<Table>("lpeg"));

    TakeModulesFromLoader();
}

void State::TakeModulesFromLoader()
{
    const Table package = Globals().Get<Table>("package");
    const Table loaders = package.Get<Table>("loaders");
    for (int i = loaders.Length(); i > 2; --i)
        loaders.Set(i, Value());
    struct Finder {};
    Class<Finder>(*this, "Finder").Static("Find", [machine = machine.get()](std::string name) -> Value {
        std::replace(name.begin(), name.end(), '.', '/');
        const auto text = machine->loader ? machine->loader(name) : std::nullopt;
        if (!text) return "\n\tno script '" + name + "'";
        lua_State* L = machine->current;
        if (!Load(L, *text, name)) throw Error(std::string(detail::ReadText(L, lua_gettop(L))));
        return Function(Reference(L));
    });
    loaders.Set(2, Globals().Get<Table>("Finder").Get<Function>("Find"));
    Globals().Set("Finder", Value());
}

State::~State() { machine->Close(); }

void State::SetLoader(Loader loader) { machine->loader = std::move(loader); }

bool State::Run(std::string_view text, const std::string& name)
{
    detail::ScriptCall call(*machine);
    if (!call) return false;
    if (Load(call.L, text, name)) return call.Run<void>();
    engine::Log::Error("{}", detail::ReadText(call.L, lua_gettop(call.L)));
    return false;
}

bool State::RunFile(const std::string& name)
{
    const auto text = machine->loader ? machine->loader(name) : std::nullopt;
    if (text) return Run(*text, name);
    engine::Log::Error("there is no script '{}'", name);
    return false;
}

Table State::Globals() const
{
    lua_State* L = machine->current;
    lua_pushvalue(L, LUA_GLOBALSINDEX);
    return Table(Reference(L));
}

bool State::PushFunction(std::string_view name) const
{
    lua_State* L = machine->current;
    lua_pushvalue(L, LUA_GLOBALSINDEX);
    for (std::string_view rest = name;;) {
        const size_t dot = rest.find('.');
        detail::ReplaceWithEntry(L, rest.substr(0, dot));
        if (dot == rest.npos) break;
        rest.remove_prefix(dot + 1);
    }
    if (lua_isfunction(L, -1)) return true;
    lua_pop(L, 1);
    engine::Log::Error("Lua function {} not exists", name);
    return false;
}

Function State::FindFunction(std::string_view name) const
{
    const detail::StackScope scope(*machine);
    return scope && PushFunction(name) ? Function(Reference(scope.L)) : Function();
}

void State::Frame(double seconds)
{
    machine->FreeReleased(machine->current);
    const Function next = frame; // copied, because a task may destroy this object
    for (const auto& task : machine->TakeTasks())
        task();
    next.Call(seconds);
}

void State::LateFrame() { lateFrame.Call(); }
void State::FixedStep(double seconds) { fixedStep.Call(seconds); }

void State::RunRoutinesOn(engine::Component& host) { machine->routineHost = &host; }

void State::CollectGarbage()
{
    const detail::StackScope scope(*machine);
    if (!scope) return;
    machine->FreeReleased(scope.L);
    lua_gc(scope.L, LUA_GCCOLLECT, 0);
}

void State::LimitMemory(size_t bytes) { machine->memoryLimit = bytes; }

namespace {

/// Runs a routine, and sets the field `ended` of `followed` when it ends or is stopped.
engine::Routine Follow(engine::Routine routine, Table followed)
{
    struct End {
        const Table& followed;
        ~End() { followed.Set("ended", true); }
    } end{followed};
    co_await std::move(routine);
}

} // namespace

void Convert<engine::Routine>::Push(lua_State* L, engine::Routine&& routine)
{
    lua_newtable(L);
    lua_pushvalue(L, -1);
    const Table followed{Reference(L)};
    followed.Set("ended", false);
    if (engine::Component* host = Machine::Of(L).routineHost.Get()) {
        host->StartRoutine(Follow(std::move(routine), followed));
    } else {
        engine::Log::Error("no component has been set to run routines for scripts");
        followed.Set("ended", true);
    }
}

} // namespace drevan::script

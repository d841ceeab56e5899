/*
 * Prepares a Lua state in which the same two types exist twice, once bound through script::Class
 * and once through raw Lua calls, so that a pair of benchmarks can run the same script on either.
 * Scripts sets up the globals and the script functions before timing starts. ScriptToCpp times
 * loops in a script that call into C++, and the two CppToScript functions time single calls in the
 * other direction.
 */
#include "script/Class.h"
#include "script/Machine.h"
#include "script/State.h"

#include <benchmark/benchmark.h>

using namespace drevan;

// Measures calls through the binding beside the same calls written by hand against the interpreter's C interface.
namespace {

struct Player {
    int power = 3;
    int Add(int n) { return power += n; }
};

// The userdata holds a pointer to the player rather than the player itself, hence the double
// indirection. luaL_checkudata raises a Lua error unless the value has the metatable registered as
// "Player".
int AddByHand(lua_State* L)
{
    auto* player = *static_cast<Player**>(luaL_checkudata(L, 1, "Player"));
    lua_pushinteger(L, player->Add(static_cast<int>(luaL_checkinteger(L, 2))));
    return 1;
}

/// A small value; each result is a script value of its own.
struct Number {
    int64_t raw = 0;
};

int AddNumbersByHand(lua_State* L)
{
    const auto* a = static_cast<Number*>(luaL_checkudata(L, 1, "Number"));
    const auto* b = static_cast<Number*>(luaL_checkudata(L, 2, "Number"));
    *static_cast<Number*>(lua_newuserdata(L, sizeof(Number))) = {a->raw + b->raw};
    luaL_getmetatable(L, "Number");
    // The metatable is on top of the stack and the new value below it, at -2. This call pops the
    // metatable, so the value is on top again as the one result.
    lua_setmetatable(L, -2);
    return 1;
}

struct Scripts {
    Scripts()
    {
        script::Class<Player>(state, "Player").Function("Add", &Player::Add).Field("power", &Player::power);
        state.Globals().Set("bound", player);

        lua_State* L = state.GetMachine().main;
        *static_cast<Player**>(lua_newuserdata(L, sizeof(Player*))) = player.get();
        luaL_newmetatable(L, "Player");
        // The stack now holds the userdata, its metatable and this table of methods. Each call
        // below pops what it stores, until lua_setglobal takes the userdata and leaves the stack
        // as it was.
        lua_newtable(L);
        lua_pushcfunction(L, AddByHand);
        lua_setfield(L, -2, "Add");
        lua_setfield(L, -2, "__index");
        lua_setmetatable(L, -2);
        lua_setglobal(L, "byHand");

        // Lua passes both operands of + as plain arguments, so the operator is bound as a static
        // function with two parameters.
        script::Class<Number>(state, "Number").Static("__add", [](Number a, Number b) {
            return Number{a.raw + b.raw};
        });
        state.Globals().Set("boundNumber", Number{1});
        *static_cast<Number*>(lua_newuserdata(L, sizeof(Number))) = {1};
        luaL_newmetatable(L, "Number");
        lua_pushcfunction(L, AddNumbersByHand);
        lua_setfield(L, -2, "__add");
        lua_setmetatable(L, -2);
        lua_setglobal(L, "numberByHand");

        // Add makes a new value in each step: with a number of 1 and a count of 1000, the sum ends
        // at 1001.
        state.Run("function Add(number, count) local sum = number for i = 1, count do sum = sum + number end end "
                  "function Call(object, count) for i = 1, count do object:Add(i) end end "
                  "function Double(n) return n * 2 end",
                  "bench");
    }

    // Declared before the state and so destroyed after it: "byHand" holds a bare pointer that
    // doesn't keep the player alive.
    std::shared_ptr<Player> player = std::make_shared<Player>();
    script::State state;
};

void ScriptToCpp(benchmark::State& run, const char* function, const char* object)
{
    Scripts scripts;
    const script::Function call = scripts.state.FindFunction(function);
    const script::Value target = scripts.state.Globals().Get<script::Value>(object);
    constexpr int kCalls = 1000;
    for (auto _ : run)
        call.Call(target, kCalls);
    // One iteration makes 1000 calls inside the script, so the rate is given per call, not per run
    // of the loop.
    run.SetItemsProcessed(run.iterations() * kCalls);
}
BENCHMARK_CAPTURE(ScriptToCpp, Bound, "Call", "bound");
BENCHMARK_CAPTURE(ScriptToCpp, ByHand, "Call", "byHand");
BENCHMARK_CAPTURE(ScriptToCpp, ValuesBound, "Add", "boundNumber");
BENCHMARK_CAPTURE(ScriptToCpp, ValuesByHand, "Add", "numberByHand");

void CppToScript_Bound(benchmark::State& run)
{
    Scripts scripts;
    const script::Function twice = scripts.state.FindFunction("Double");
    for (auto _ : run)
        benchmark::DoNotOptimize(twice.Call<int>(21));
}
BENCHMARK(CppToScript_Bound);

void CppToScript_ByHand(benchmark::State& run)
{
    Scripts scripts;
    lua_State* L = scripts.state.GetMachine().main;
    lua_getglobal(L, "Double");
    // luaL_ref pops the function and keeps it in the registry, where the loop finds it by number
    // instead of by name.
    const int twice = luaL_ref(L, LUA_REGISTRYINDEX);
    for (auto _ : run) {
        // The error handler goes below the function and its argument, which puts it at -3 for
        // lua_pcall. Afterwards the handler and either the result or the error message remain, so
        // popping two values is right in both cases.
        lua_rawgeti(L, LUA_REGISTRYINDEX, scripts.state.GetMachine().traceback);
        lua_rawgeti(L, LUA_REGISTRYINDEX, twice);
        lua_pushinteger(L, 21);
        if (lua_pcall(L, 1, 1, -3) == 0) benchmark::DoNotOptimize(lua_tointeger(L, -1));
        lua_pop(L, 2);
    }
}
BENCHMARK(CppToScript_ByHand);

} // namespace

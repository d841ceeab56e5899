/*
 * Checks how C++ code uses a script state: calling functions by their paths, converting values,
 * loading scripts, and what is left after errors or after the state is gone. Script errors don't
 * reach the caller as exceptions. A call returns something that tests as false, a read returns a
 * default value, and the reason goes to the log, which is why many tests look at a LogCapture.
 */
#include "script/State.h"
#include "engine/Log.h"
#include "script/Class.h"
#include "script/Machine.h"

#include <gtest/gtest.h>

using namespace drevan;
using engine::LogCapture;
using script::Function;
using script::State;
using script::Table;
using script::Value;

TEST(State, CallsScriptFunctionsByTheirNames)
{
    State state;
    state.Run("Game = {Add = function(a, b) return a + b end, Deep = {Name = function() return 'x', nil, 3 end}}",
              "test");
    // The sum 5.5 becomes 6, while the 2.5 in the next test becomes 2: halves go to the even
    // neighbour.
    EXPECT_EQ(state.Call<int>("Game.Add", 2, 3.5), 6);
    EXPECT_EQ(state.Call<std::string>("Game.Deep.Name"), "x");
    // A vector of values takes all results, including the nil in the middle, where the call above
    // takes the first.
    EXPECT_EQ(state.Call<std::vector<Value>>("Game.Deep.Name"), (std::vector<Value>{"x", {}, 3}));
    // As an argument, such a vector is spread out, so Add gets 1 and 2 rather than one list.
    EXPECT_EQ(state.Call<int>("Game.Add", std::vector<Value>{1, 2}), 3);
    EXPECT_EQ(state.Call<Table>("Game.Deep.Name"), std::nullopt);

    LogCapture log;
    // A missing member, a missing global, a path that leads through a function and an empty name
    // are all reported alike.
    for (const char* name : {"Game.Missing", "None.At.All", "Game.Add.x", ""}) {
        EXPECT_FALSE(state.Call(name)) << name;
        EXPECT_TRUE(log.Contains("Lua function " + std::string(name) + " not exists"));
    }
    EXPECT_FALSE(state.Call("Game.Add", "x"));
    EXPECT_TRUE(log.Contains("attempt to perform arithmetic"));
    EXPECT_TRUE(log.Contains("stack traceback"));
}

TEST(State, ReadsAndWritesTables)
{
    State state;
    state.Run("t = setmetatable({id = 2.5, name = 'Ann', list = {3, 4}, on = true, f = print}, "
              "{__index = {inherited = 5}})",
              "test");
    const Table t = state.Globals().Get<Table>("t");
    EXPECT_EQ(t.Get<int>("id"), 2);
    EXPECT_EQ(t.Get<std::string>("id"), "2.5");
    EXPECT_EQ(t.Get<int>("none"), 0);
    EXPECT_EQ(t.Get<std::string>("none"), "");
    EXPECT_EQ(t.Get<int>("inherited"), 5);
    EXPECT_EQ(t.Get("none", 7), 7);
    EXPECT_TRUE(t.Get<bool>("on"));
    EXPECT_EQ(t.Get<std::vector<int>>("list"), (std::vector{3, 4}));
    EXPECT_EQ(t.Get<Table>("list").Length(), 2);
    EXPECT_EQ(t.Get<Table>("list").Get<int>(2), 4);
    EXPECT_FALSE(t.Has("none"));
    // A missing table reads as an empty one, so lookups can be chained without a check.
    EXPECT_EQ(t.Get<Table>("none").Get<int>("x"), 0);

    t.Set("map", std::map<int, std::string>{{5, "five"}});
    // A Table refers to the script's own table, so the script sees this change, as the assert
    // shows.
    t.Get<Table>("list").Set(3, 9);
    EXPECT_TRUE(state.Run("assert(t.map[5] == 'five' and t.list[3] == 9)", "test"));

    LogCapture log;
    EXPECT_EQ(t.Get<int>("name"), 0);
    EXPECT_TRUE(log.Contains("a script table contains a string instead of a 32-bit number: name"));
}

TEST(State, TakesScriptsFromItsLoader)
{
    State state;
    // RunFile passes the name on as it is, while require turns the dots into slashes:
    // 'logic.league' arrives as "logic/league".
    state.SetLoader([](const std::string& name) -> std::optional<std::string> {
        if (name == "Main.lua") return "local league = require 'logic.league' answer = league.x";
        if (name == "logic/league") return "return {x = 42}";
        if (name == "broken") return "this is no script";
        if (name == "compiled") return "\x1bLJ\x02";
        return std::nullopt;
    });
    EXPECT_TRUE(state.RunFile("Main.lua"));
    EXPECT_EQ(state.Globals().Get<int>("answer"), 42);
    LogCapture log;
    for (const char* name : {"none", "broken", "compiled"}) {
        EXPECT_FALSE(state.RunFile(name));
        EXPECT_FALSE(state.Run("require '" + std::string(name) + "'", "test"));
    }
    EXPECT_TRUE(log.Contains("there is no script 'none'"));
    EXPECT_TRUE(log.Contains("broken:1:"));
}

TEST(State, SurvivesScriptErrors)
{
    struct Host {};
    State state;
    script::Class<Host>(state, "Host")
        .Static("Echo", [](std::vector<std::string> list) { return list; })
        .Static("Read", [](const Table& table) { return table.Get<int>("x"); })
        .Static("Big", [] { return std::string(1 << 20, 'x'); });
    state.LimitMemory(32 << 20);
    LogCapture log;
    // The recursions avoid plain tail calls, which would run forever without using up a stack.
    // They go through Lua, new coroutines, library callbacks and a bound C++ function. The loops
    // after them exceed the memory limit of 32 MiB.
    const char* scripts[] = {
        "error({})",
        "error(nil)",
        "local function f() return 1 + f() end f()",
        "local function f() return coroutine.wrap(f)() end f()",
        "local function f() return select(2, assert(coroutine.resume(coroutine.create(f)))) end f()",
        "local function f() return (('x'):gsub('x', f)) end f()",
        "local lpeg = require 'lpeg' local function f() return lpeg.match(lpeg.P(1) / f, 'x') + 1 end f()",
        "local function f() return 1 + #Host.Echo({'x', 'y'}) + f() end f()",
        "local t = {} while true do t[#t + 1] = Host.Big() .. #t end",
        "local s = 'x' while true do s = s .. s end",
        "local t = {} while true do t[#t + 1] = {} end",
        "error(setmetatable({}, {__tostring = error}))",
        "assert(loadstring(string.dump(function() end)))",
        "local x = 1LL require 'ffi'",
        "os.exit()",
        "debug.setupvalue(Host.Echo, 1, nil)",
    };
    for (const char* text : scripts)
        EXPECT_FALSE(state.Run(text, "test")) << text;
    // Every script leaves exactly one error, and the state can still run others afterwards.
    EXPECT_EQ(log.Count(engine::LogLevel::Error), std::size(scripts));
    EXPECT_TRUE(state.Run("return {}", "test"));

    // Here the recursion passes through a table read in C++. The read that fails logs its error
    // and returns 0, so the calls around it go on and the script itself succeeds.
    EXPECT_TRUE(
        state.Run("local t t = setmetatable({}, {__index = function() return Host.Read(t) end}) Host.Read(t)", "test"));
    EXPECT_GT(log.Count(engine::LogLevel::Error), std::size(scripts));
}

TEST(State, ReportsWhereAnEndlessScriptRuns)
{
    struct Host {};
    State state;
    // With a limit of zero, a call counts as too long from its start.
    state.GetMachine().maxCallTime = {};
    const std::jthread busy([](const std::stop_token& end) { // the profiling signal can arrive on this thread, too
        while (!end.stop_requested()) {
        }
    });
    LogCapture log;
    const auto isReported = [&] { return log.Contains("\n\tendless:2"); };
    script::Class<Host>(state, "Host").Static("IsReported", isReported);
    state.Run(R"(for _ = 1, 1000 do
            for i = 1, 1e7 do x = i end
            if Host.IsReported() then break end
        end)",
              "endless");
    EXPECT_TRUE(isReported());
}

TEST(State, ValuesOutliveIt)
{
    auto state = std::make_unique<State>();
    state->Run("function f() return 1 end t = {1}", "test");
    const Function f = state->FindFunction("f");
    const Table t = state->Globals().Get<Table>("t");
    state.reset();
    // Values of a state that is gone act as empty: a call fails, a read gives the default and a
    // write does nothing.
    EXPECT_FALSE(f.Call());
    EXPECT_EQ(t.Get<int>(1), 0);
    t.Set(1, 5);
}

TEST(State, CanBeClosedDuringACall)
{
    struct Host {};
    // Each use enters a script in another way: by a call, by the lookup of a path and by a table
    // read, the last two through __index. The script destroys the State and then still collects
    // garbage, calls the host and returns 5, so the Lua state must last until the outermost call
    // ends. A use must not touch its State after that.
    const std::function<void(State&)> uses[] = {
        [](State& state) { state.Call("Close"); },
        [](State& state) { state.FindFunction("t.x"); },
        [](State& state) { EXPECT_EQ(state.Globals().Get<Table>("t").Get<int>("x"), 5); },
    };
    LogCapture log;
    for (const auto& use : uses) {
        auto state = std::make_unique<State>();
        bool hasContinued = false;
        script::Class<Host>(*state, "Host")
            .Static("Close", [&state] { state.reset(); })
            .Static("Continue", [&hasContinued] { hasContinued = true; });
        state->Run("function Close() Host.Close() collectgarbage() Host.Continue() return 5 end "
                   "t = setmetatable({}, {__index = Close})",
                   "test");
        use(*state);
        EXPECT_TRUE(hasContinued);
    }
}

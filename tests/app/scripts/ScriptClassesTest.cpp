/*
 * Checks classes and helpers of the program from the side of the scripts. The larger test wraps
 * the functions of all classes to note their calls, runs members.lua, then reads and writes the
 * properties and asks which functions nobody has called. The order matters: Watch has to come
 * before members.lua, and Use after it, because it looks up an object of each class in the table
 * samples.
 */
#include "app/scripts/LuaManager.h"
#include "app/TestApplication.h"
#include "engine/Log.h"
#include "Folders.h"
#include "script/Convert.h"
#include "script/Machine.h"
#include "script/State.h"

#include <gtest/gtest.h>

using namespace drevan;
using script::Reference;
using script::Table;

namespace {

/// Records which functions of a class are called, and reads and writes its other members.
const char* const kChecks = R"(
    uncalled, used = {}, {}

    function Watch(class, members)
        for name, member in pairs(members) do
            if type(member) == "function" and not name:find("^__") then
                local full = class .. "." .. name
                local _, message = pcall(name == "New" and member or type)
                if not tostring(message):find("can't create objects of this class") then
                    uncalled[full] = true
                    members[name] = function(...)
                        uncalled[full] = nil
                        return member(...)
                    end
                end
            end
        end
    end

    function Use(class, getters, setters, static)
        if not samples[class] then return end
        local target = static and LuaHelper.GetType(class) or samples[class]
        for name in pairs(getters) do
            local value = target[name]
            if rawget(setters, name) then target[name] = value end
        end
    end

    function LeftOut()
        local left = {}
        for name in pairs(uncalled) do
            if samples[name:match("(.*)%.")] then left[#left + 1] = name end
        end
        table.sort(left)
        return table.concat(left, " ")
    end
)";

} // namespace

/// The name is 120 wide, but its place only 100. Within three seconds the name moves from 5 to -25.
TEST(ScriptClasses, LongNamesScrollBackAndForth)
{
    TestApplication application("Game = {SetDefaultGraphics = type} function Main() end");
    ASSERT_TRUE(application.Start());
    ASSERT_TRUE(application.root->LuaManager()->GetState()->Run(
        "LuaHelper.CheckPlayerNameCanTween(100, 120, SceneObject.Create('Name'))", "test"));
    const engine::SceneObject& name = *application.engine.scene.Find("Name");
    application.engine.Frame(0.1);
    // The name covers 30 units in 3 seconds, so 15 frames of 0.1 seconds move it by 15: from 5 to
    // -10 and -25, and back the same way. One frame is worth 1 unit, and the tolerance of 1.1
    // allows for being one frame early or late.
    for (const float x : {-10.0f, -25.0f, -10.0f, 5.0f}) {
        for (int i = 0; i < 15; ++i)
            application.engine.Frame(0.1);
        EXPECT_NEAR(name.transform.LocalPosition().x, x, 1.1f);
    }
}

// A function that is added to a class without a call in members.lua makes this test fail, with its
// name in the message, if samples has an object of the class.
TEST(ScriptClasses, ScriptsCanUseEachMember)
{
    TestApplication application("Game = {SetDefaultGraphics = function() end} function Main() end");
    TestApplication::SaveScript("lua_misc", "Extra", "ExtraHasRun = true");
    // Each of these objects carries many components at once, so a few resources give the scripts
    // objects of many classes.
    application.engine.resources.Add(
        "Widgets",
        "<Object><Widget/><CanvasSelectorGroup/><Label/><Image/><Shape/><Button/><Slider/><Selector/><TextField/>"
        "<ScrollView/><Pages/><TouchArea/><Director/><Clip name='in' length='1'/></Object>");
    application.engine.resources.Add("Others", "<Object><MapView/><LeagueBattle/><LeagueBattleCity/><LeagueMap/"
                                               "><FilmPlayer/><GuideVideo/><DrawCardVideo/><TvVideo/>"
                                               "</Object>");
    application.engine.resources.Add(
        "Stage", "<Object tag='DialogueRoot'><DialogueHelper/><TimeLineBindings/><CardView playableAssets='Film'/>"
                 "<ActorAnimatorController/>"
                 "<Director starts='false'/><Object name='ActorPlayer'><Object name='Ann'/></Object></Object>");
    application.engine.resources.Add("Film", "<Timeline/>");
    application.engine.resources.Add("Chart", "<Object><Object name='n1'><Shape/></Object></Object>");
    ASSERT_TRUE(application.Start());
    script::State& state = *application.root->LuaManager()->GetState();
    // Watch puts a wrapper in place of each function, which strikes the name from uncalled and
    // passes the call on. It skips names that begin with two underscores. It also tries New
    // without arguments, and leaves it out where the class can't create objects. Use writes back
    // only the value it has just read, so the setters run without changing the objects on purpose.
    ASSERT_TRUE(state.Run(kChecks, "checks"));

    const script::detail::Machine& machine = state.GetMachine();
    // The members are kept in Lua's registry under a number. The table is pushed first, because
    // Reference takes its value from the stack.
    const auto table = [&](int reference) {
        lua_rawgeti(machine.main, LUA_REGISTRYINDEX, reference);
        return Table(Reference(machine.main));
    };
    // The wrappers go into the very tables in which the scripts look up members, so later calls
    // pass through them. Some places in the list of classes are empty.
    for (const auto& info : machine.classes)
        if (info) state.Call("Watch", info->name, table(info->members));

    engine::LogCapture log;
    // The message of a failed script is in the log, so its last line explains a failed check.
    const auto text = [&] { return log.Lines().empty() ? "" : log.Lines().back().text; };
    ASSERT_TRUE(state.Run(*engine::ReadFile(DREVAN_SOURCE_DIR "/tests/app/scripts/members.lua"), "members.lua"))
        << text();
    for (const auto& info : machine.classes) {
        if (!info) continue;
        // With false as the last argument, the properties are tried on the object in samples. With
        // true, below, they are tried on the class itself.
        EXPECT_TRUE(state.Call("Use", info->name, table(info->getters), table(info->setters), false)) << text();
        if (!info->staticGetters) continue;
        EXPECT_TRUE(state.Call("Use", info->name, table(info->staticGetters), table(info->staticSetters), true))
            << text();
    }
    // A failing call counts as finished, so that an error in the script doesn't prolong the wait.
    application.RunUntil([&] { return state.Call<bool>("Finished").value_or(true); });
    EXPECT_TRUE(state.Call("Finish")) << text();
    application.engine.Frame(0.01);
    // The names come sorted and separated by spaces, so exactly one function may be left.
    EXPECT_EQ(state.Call<std::string>("LeftOut"), "LuaManager.Close"); // called at the end
    EXPECT_TRUE(state.Call("End")) << text();
}

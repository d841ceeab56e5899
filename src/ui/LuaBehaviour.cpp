/*
 * Passes a component's life cycle on to the functions of a script table, which Init stores and
 * OnDestroy lets go.
 */
#include "ui/LuaBehaviour.h"

#include "engine/SceneObject.h"
#include "script/ScriptHost.h"

namespace drevan {

void LuaBehaviour::Init(script::Table table, int, script::Value startArguments)
{
    args = std::move(startArguments);
    L_table = std::move(table);
    // Reads the member, because `table` has been moved from.
    functions = {L_table, Object()};
}

void LuaBehaviour::CallFunc() { L_table.Get<script::Function>("").Call(); }

void LuaBehaviour::OnStart()
{
    if (UIPanel && args.IsNil())
        functions.L_Start.Call(L_table, std::vector<int>());
    else
        functions.Start(L_table, args);
}

void LuaBehaviour::OnDestroy()
{
    // The script's function runs while the table is still held. The references are dropped before
    // the garbage collection is requested, so they don't keep the table alive.
    functions.L_OnDestroy.Call(L_table);
    functions = {};
    L_table = {};
    const bool wasLarge = Object().name == "StoryPanel" || Object().name == "HallClubPlanPanel"; // leaves many assets
    if (auto* scripts = script::ScriptHost::Current()) scripts->RequestGarbageCollection(wasLarge);
}

} // namespace drevan

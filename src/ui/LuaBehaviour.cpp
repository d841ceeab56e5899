#include "ui/LuaBehaviour.h"

#include "engine/Engine.h"
#include "script/ScriptHost.h"

namespace drevan {

void LuaBehaviour::Init(script::Table table, int, script::Value startArguments)
{
    args = std::move(startArguments);
    L_table = std::move(table);
    L_table.Set("gameObject", &Object());
    L_Start = L_table.Get<script::Function>("Start");
    L_Update = L_table.Get<script::Function>("Update");
    L_LateUpdate = L_table.Get<script::Function>("LateUpdate");
    L_OnDestroy = L_table.Get<script::Function>("OnDestroy");
}

void LuaBehaviour::CallFunc() { L_table.Get<script::Function>("").Call(); }

void LuaBehaviour::OnStart()
{
    if (args.IsNil())
        L_Start.Call(L_table);
    else
        L_Start.Call(L_table, args);
}

void LuaBehaviour::OnDestroy()
{
    L_OnDestroy.Call(L_table);
    L_Start = L_Update = L_LateUpdate = L_OnDestroy = {};
    L_table = {};
    if (auto* scripts = script::ScriptHost::Current()) scripts->CollectSoon();
    const bool hadMuch = Object().name == "StoryPanel" || Object().name == "HallClubPlanPanel";
    if (hadMuch) GetEngine().resources.ClearUnused();
}

} // namespace drevan

#pragma once

#include "engine/SceneObject.h"
#include "script/Value.h"

namespace drevan {

/// What a script's table does that lives with an object. Functions that it lacks do nothing.
struct TableFunctions {
    TableFunctions() = default;
    /// The table gets the object as its "gameObject".
    TableFunctions(const script::Table& table, engine::SceneObject& object)
    {
        table.Set("gameObject", &object);
        L_Start = table.Get<script::Function>("Start");
        L_Update = table.Get<script::Function>("Update");
        L_LateUpdate = table.Get<script::Function>("LateUpdate");
        L_OnDestroy = table.Get<script::Function>("OnDestroy");
    }
    /// The arguments are left out when they are nil.
    void Start(const script::Table& table, const script::Value& args) const
    {
        if (args.IsNil())
            L_Start.Call(table);
        else
            L_Start.Call(table, args);
    }

    script::Function L_Start, L_Update, L_LateUpdate, L_OnDestroy;
};

} // namespace drevan

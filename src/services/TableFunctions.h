#pragma once

#include "engine/SceneObject.h"
#include "script/Value.h"

namespace drevan {

/// The functions of a script's table that belongs to a scene object. Those that the table lacks do nothing.
struct TableFunctions {
    TableFunctions() = default;
    /// Also stores the object in the table, as "gameObject".
    TableFunctions(const script::Table& table, engine::SceneObject& object)
    {
        table.Set("gameObject", &object);
        L_Start = table.Get<script::Function>("Start");
        L_Update = table.Get<script::Function>("Update");
        L_LateUpdate = table.Get<script::Function>("LateUpdate");
        L_OnDestroy = table.Get<script::Function>("OnDestroy");
    }
    /// Calls the table's "Start", without arguments if they are nil.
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

#pragma once

#include "engine/Component.h"
#include "script/ScriptHost.h"
#include "script/State.h"

namespace drevan {

/// Hosts the scripts of a test. Add it to the facade with the key "LuaManager".
struct TestScripts : engine::Component, script::ScriptHost {
    script::State* GetState() override { return &state; }

    script::State state;
};

} // namespace drevan

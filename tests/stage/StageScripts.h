#pragma once

#include "script/State.h"

namespace drevan {

void RegisterVector3(script::State& state);
void RegisterColour(script::State& state);
void RegisterTransform(script::State& state);
void RegisterSceneObject(script::State& state);
void RegisterComponent(script::State& state);
void RegisterWidgets(script::State& state);
void RegisterTween(script::State& state);

namespace stage {

/// A script state with the classes of scene objects and of the stage.
struct StageScripts : script::State {
    StageScripts()
    {
        for (const auto add : {RegisterVector3, RegisterColour, RegisterTransform, RegisterSceneObject,
                               RegisterComponent, RegisterWidgets, RegisterTween})
            add(*this);
    }
};

} // namespace stage
} // namespace drevan

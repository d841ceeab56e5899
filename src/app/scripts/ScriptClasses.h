#pragma once

namespace drevan {

namespace script {
class State;
}

/// Registers all classes that scripts can use.
void RegisterScriptClasses(script::State& state);

} // namespace drevan

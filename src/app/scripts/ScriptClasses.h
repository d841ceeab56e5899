#pragma once

namespace drevan {

namespace script {
class State;
}

/// Shows the scripts every class that they know.
void RegisterScriptClasses(script::State& state);

} // namespace drevan

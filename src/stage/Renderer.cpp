/*
 * Enters a component in the renderer list of Graphics while it is enabled.
 */
#include "stage/Renderer.h"

#include "engine/Engine.h"
#include "stage/Graphics.h"

namespace drevan::stage {

void Renderer::OnEnable() { GetEngine().Get<Graphics>().renderers.push_back(this); }
void Renderer::OnDisable() { std::erase(GetEngine().Get<Graphics>().renderers, this); }

} // namespace drevan::stage

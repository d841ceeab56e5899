/*
 * Keeps enabled lights listed in Graphics, in the order in which they were enabled.
 */
#include "stage/Light.h"

#include "engine/Engine.h"
#include "stage/Graphics.h"

namespace drevan::stage {

void Light::OnEnable() { GetEngine().Get<Graphics>().lights.push_back(this); }
void Light::OnDisable() { std::erase(GetEngine().Get<Graphics>().lights, this); }

} // namespace drevan::stage

#pragma once

#include "engine/Component.h"

namespace drevan::engine {

/// The sound of a scene object; silent while it is disabled.
class AudioSource : public Component {};

} // namespace drevan::engine

#pragma once

#include "engine/Component.h"

namespace drevan {

/// Marks a scene object for experiments. Does nothing by itself.
class DebugMgr : public engine::Component {
public:
    /// Never set by the game, so experimental code can use it for anything.
    static inline engine::Handle<DebugMgr> Instance;
};

} // namespace drevan

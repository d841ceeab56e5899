#pragma once

#include "engine/Component.h"

namespace drevan {

/// Marks an object of a scene for what a developer is trying out. It does nothing by itself.
class DebugMgr : public engine::Component {
public:
    /// Nobody sets it: code that is tried out gives it a meaning.
    static inline engine::Handle<DebugMgr> Instance;
};

} // namespace drevan

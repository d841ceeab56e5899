#pragma once

#include "engine/Handle.h"
#include "stage/Light.h"

namespace drevan {

/// Holds the light for replays, and is called when they begin and end. Both calls do nothing, because replays are lit
/// like the match.
class LightMgr : public engine::Component {
public:
    /// Returns the scene's first instance, or null if there is none.
    static LightMgr* Instance() { return instance.Get(); }

    engine::Handle<stage::Light> playBackLight;

    void SetPlayBackScene() {}
    void SetPlayScene() {}

protected:
    void OnCreate() override
    {
        if (!instance) instance = this;
    }

private:
    static inline engine::Handle<LightMgr> instance;
};

} // namespace drevan

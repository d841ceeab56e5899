#pragma once

#include "engine/Handle.h"
#include "stage/Light.h"

namespace drevan {

/// Knows the light of replays, and when they begin and end. They are lit like the match.
class LightMgr : public engine::Component {
public:
    /// The first one that there was, or null.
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

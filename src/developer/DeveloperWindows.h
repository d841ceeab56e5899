#pragma once

#include "engine/Component.h"

namespace drevan {

/// Shows the current memory use and frame rate.
class MemoryProfile : public engine::Component {
public:
    float itsFPSUpdateInterval = 1; ///< in seconds
    float ItsCurrentFPS() const { return currentFps; }

    static void Describe(auto& fields) { fields.Field("itsFPSUpdateInterval", &MemoryProfile::itsFPSUpdateInterval); }

protected:
    void OnFrame() override;

private:
    void CountFrame();

    float fpsAccumulated = 0, fpsTimeLeft = 0, currentFps = 0;
    int fpsFrames = 0;
};

/// Shows the names of the object under the finger or the mouse, and of its parents.
class UiTouchTarget : public engine::Component {
protected:
    void OnFrame() override;
};

/// Holds a frame rate that other code can set and read.
class FPS : public engine::Component {
public:
    static FPS* Instance() { return instance.Get(); }

    float itsFPSUpdateInterval = 1; ///< in seconds
    float ItsCurrentFPS = 0;

    static void Describe(auto& fields) { fields.Field("itsFPSUpdateInterval", &FPS::itsFPSUpdateInterval); }

protected:
    void OnStart() override { instance = this; }

private:
    static inline engine::Handle<FPS> instance;
};

} // namespace drevan

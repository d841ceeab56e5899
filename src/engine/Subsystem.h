#pragma once

namespace drevan::engine {

/// A part of the application that takes part in each frame without being in the scene, such as drawing. Engine::Get
/// creates it when it is first asked for, and it lives as long as the engine. The hooks below are called in this order.
class Subsystem {
public:
    virtual ~Subsystem() = default;
    Subsystem(const Subsystem&) = delete;
    Subsystem& operator=(const Subsystem&) = delete;

protected:
    Subsystem() = default;

private:
    friend class Engine;
    virtual void OnInput() {} ///< before everything else
    virtual void OnTween() {} ///< after the frames of components and the timers
    virtual void OnPlay() {}  ///< after routines; for playing clips
    virtual void OnDraw() {}  ///< after everything has moved
};

} // namespace drevan::engine

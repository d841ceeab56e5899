#pragma once

namespace drevan::engine {

/// A part of the application that the engine itself knows nothing of, such as drawing. Engine::Get makes it when it is
/// first asked for; it lives as long as the engine and is called in each frame, at these moments in this order.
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
    virtual void OnPlay() {}  ///< after routines, for what plays clips
    virtual void OnDraw() {}  ///< after everything has moved
};

} // namespace drevan::engine

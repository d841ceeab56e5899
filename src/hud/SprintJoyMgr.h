#pragma once

#include "engine/Component.h"
#include "engine/Vector2.h"

namespace drevan {

/// Turns the stick "SprintJoy" into four buttons, one for each direction. It is a component of that stick, whose
/// children "Controller" and "Image" are visible while it is held.
class SprintJoyMgr : public engine::Component {
public:
    static SprintJoyMgr* Instance() { return instance.Get(); }

    /// Shows or hides "Controller".
    void setControStatus(bool on);
    void OnTouchStart();
    void OnMove(engine::Vector2 stick);
    void OnTouchEnd();

    // The buttons that the stick presses now
    bool Through = false, Pass = false, LongPass = false, Shot = false;
    bool OnTouch = false;

protected:
    void OnStart() override;

private:
    void ClearButtons() { Through = Pass = LongPass = Shot = false; }
    void ShowPressed(bool on);

    static inline engine::Handle<SprintJoyMgr> instance;
    float magnitude = 0; ///< how far the stick was pushed last
};

} // namespace drevan

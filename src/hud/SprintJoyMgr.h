#pragma once

#include "engine/Component.h"
#include "engine/Vector2.h"

namespace drevan {

/// Turns the stick "SprintJoy" into four buttons, one for each way in which it is pushed. It lies on that stick; its
/// child "Controller" is there while the stick is held, and "Image" shows that.
class SprintJoyMgr : public engine::Component {
public:
    static SprintJoyMgr* Instance() { return instance.Get(); }

    void setControStatus(bool on);
    void OnTouchStart();
    void OnMove(engine::Vector2 stick);
    void OnTouchEnd();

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

#pragma once

#include "engine/SceneObject.h"

namespace drevan::engine {

/// Hides a scene object by moving it far down. Unlike an inactive object it keeps working, and showing it again costs
/// nothing. For objects whose local height lies between -3000 and 2000.
class CachedObject {
public:
    explicit CachedObject(SceneObject& object) : object(&object) {}

    /// The object, or null once it has been destroyed.
    SceneObject* Object() const { return object.Get(); }
    bool IsShown() const { return shown; }

    void Show() { Move(true); }
    void Hide() { Move(false); }

private:
    void Move(bool show)
    {
        constexpr float kDepth = 5000, kHiddenBelow = -3000;
        shown = show;
        if (!object) return;
        Vector3 place = object->transform.LocalPosition();
        if (show ? place.y < kHiddenBelow : place.y > kHiddenBelow) place.y += show ? kDepth : -kDepth;
        object->transform.SetLocalPosition(place);
    }

    Handle<SceneObject> object;
    bool shown = true;
};

} // namespace drevan::engine

#pragma once

#include "stage/Label.h"
#include "stage/motion/Animation.h"

namespace drevan {

/// A small part of a screen that is used again and again. It may lack a label or an animation.
class CanvasPanelBase {
public:
    virtual ~CanvasPanelBase() = default;
    /// Nothing of its last use is left.
    virtual void Reset()
    {
        if (label) label->text.clear();
        if (animation) animation->Stop();
    }

    engine::SceneObject* root = nullptr;
    stage::Label* label = nullptr;
    stage::Animation* animation = nullptr;
};

} // namespace drevan

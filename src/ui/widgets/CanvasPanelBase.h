#pragma once

#include "stage/Label.h"
#include "stage/motion/Animation.h"

namespace drevan {

/// A small part of a screen that is used again and again. The label and the animation are optional.
class CanvasPanelBase {
public:
    virtual ~CanvasPanelBase() = default;
    /// Removes the traces of the last use.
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

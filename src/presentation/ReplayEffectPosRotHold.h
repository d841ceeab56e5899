#pragma once

#include "engine/Quaternion.h"
#include "presentation/EffectPosHold.h"

namespace drevan {

namespace engine {
class SceneObject;
}

/// The turn of what points with its x to where somebody faces, by his bone "body".
engine::Quaternion HeadingOf(const engine::SceneObject& body);

/// Does for the effects that a replay shows what its base does for others, and turns them as the body turns.
class ReplayEffectPosRotHold : public EffectPosHold {
public:
    using EffectPosHold::EffectPosHold;

    void Show(bool on);

protected:
    void OnLateFrame() override;

private:
    const engine::SceneObject* body = nullptr; ///< found when it is first shown
};

} // namespace drevan

#pragma once

#include "engine/Quaternion.h"
#include "presentation/EffectPosHold.h"

namespace drevan {

namespace engine {
class SceneObject;
}

/// Returns the rotation that points the x axis to where a person faces, by his bone "body".
engine::Quaternion HeadingOf(const engine::SceneObject& body);

/// Keeps a player's effects in replays at a fixed height above the ground, and turns them with his body.
class ReplayEffectPosRotHold : public EffectPosHold {
public:
    using EffectPosHold::EffectPosHold;

    void Show(bool on);

protected:
    void OnLateFrame() override;

private:
    const engine::SceneObject* body = nullptr; ///< found when effects are first shown
};

} // namespace drevan

#pragma once

#include "engine/Component.h"

namespace drevan {

/// Keeps the place of a player's effects at one height above the ground while it goes where he goes, so that effects
/// don't bob with him.
class EffectPosHold : public engine::Component {
public:
    bool isActive = true;

    explicit EffectPosHold(float height) : height(height) {}

protected:
    void OnLateFrame() override;

private:
    float height;
};

} // namespace drevan

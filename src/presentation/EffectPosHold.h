#pragma once

#include "engine/Component.h"

namespace drevan {

/// Keeps a player's effects at a fixed height above the ground while they move with him, so that they don't bob.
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

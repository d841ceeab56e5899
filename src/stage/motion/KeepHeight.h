#pragma once

#include "engine/Component.h"

namespace drevan::stage {

/// Keeps its object at a fixed height in the world.
class KeepHeight : public engine::Component {
public:
    float height = 0.05f;

    static void Describe(auto& fields) { fields.Field("height", &KeepHeight::height); }

protected:
    void OnLateFrame() override;
};

} // namespace drevan::stage

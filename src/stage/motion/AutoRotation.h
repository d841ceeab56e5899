#pragma once

#include "engine/Component.h"

namespace drevan::stage {

/// Spins its object about the vertical axis.
class AutoRotation : public engine::Component {
public:
    float degreesPerSecond = 180;

    static void Describe(auto& fields) { fields.Field("degreesPerSecond", &AutoRotation::degreesPerSecond); }

protected:
    void OnFrame() override;

private:
    float spinAngle = 0;
};

} // namespace drevan::stage

#pragma once

#include "engine/Asset.h"
#include "engine/Colour.h"
#include "engine/Component.h"
#include "engine/Matrix.h"
#include "stage/Material.h"
#include "stage/Mesh.h"

#include <vector>

namespace drevan {

/// A fading after-image of an object.
struct GhostSnapshot {
    engine::Asset<stage::Mesh> mesh;
    engine::Asset<stage::Material> material;
    engine::Matrix matrix;
    float alpha = 1;
    double spawnTime = 0;
    float lifeTime = 0;
};

/// Draws a short trail of after-images behind its object.
class GhostEffect : public engine::Component {
public:
    bool OpenAfterImage = false; ///< the trail is on
    engine::Colour AfterImageColor{0, 0, 0};
    float SurvivalTime = 0.1f, IntervalTime = 0.06f; ///< seconds: life of an after-image, and time between two
    float InitialAlpha = 1;

protected:
    void OnFrame() override;

private:
    void SpawnSnapshot();
    void DrawSnapshots();

    std::vector<GhostSnapshot> snapshots; ///< the oldest first
    float elapsed = 0;                    ///< seconds since the last after-image
};

} // namespace drevan

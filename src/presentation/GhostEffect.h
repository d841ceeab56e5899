#pragma once

#include "engine/Asset.h"
#include "engine/Colour.h"
#include "engine/Component.h"
#include "engine/Matrix.h"
#include "stage/Material.h"
#include "stage/Mesh.h"

#include <vector>

namespace drevan {

/// How something looked at a moment, fading.
struct GhostSnapshot {
    engine::Asset<stage::Mesh> mesh;
    engine::Asset<stage::Material> material;
    engine::Matrix matrix;
    float alpha = 1;
    double spawnTime = 0;
    float lifeTime = 0;
};

/// Draws a short trail of after-images of what its object shows.
class GhostEffect : public engine::Component {
public:
    bool OpenAfterImage = false; ///< the trail is on
    engine::Colour AfterImageColor{0, 0, 0};
    float SurvivalTime = 0.1f, IntervalTime = 0.06f; ///< in seconds: how long each lasts, and from one to the next
    float InitialAlpha = 1;

protected:
    void OnFrame() override;

private:
    void SpawnSnapshot();
    void DrawSnapshots();

    std::vector<GhostSnapshot> snapshots; ///< the oldest first
    float elapsed = 0;                    ///< seconds since the last one
};

} // namespace drevan

#pragma once

#include "engine/Component.h"
#include "engine/SceneObject.h"
#include "engine/Vector3.h"
#include "math/IntVector3.h"
#include "math/SVector3.h"

#include <array>

namespace drevan {

/// Marks places in a match with six dots, five lines and two circles. Meant for temporary code that looks into the
/// simulation. A mark stays until it's moved or removed.
class DebugTools : public engine::Component {
public:
    /// Returns the current instance, or null if there is none.
    static DebugTools* Instance() { return instance.Get(); }

    /// A position, converted from the coordinates of the scene or of the match.
    struct Place : engine::Vector3 {
        Place(engine::Vector3 place) : Vector3(place) {}
        Place(const SVector3& place) : Vector3(place.RevertToVec3()) {}
        Place(IntVector3 place) : Vector3(place.ToEngineVector()) {}
    };

    // These move a dot to a place. `size` is its diameter in metres.
    void SetRedPosition(Place place, float size) { Put(Red, place, size); }
    void SetBluePosition(Place place, float size) { Put(Blue, place, size); }
    void SetGreenPosition(Place place, float size) { Put(Green, place, size); }
    void SetYellowPosition(Place place, float size) { Put(Yellow, place, size); }
    void SetWhitePosition(Place place, float size) { Put(White, place, size); }
    void SetCyanPosition(Place place, float size) { Put(Cyan, place, size); }
    void SetBlueScale(float size) { dots[Blue]->transform.SetLocalScale({size, size, size}); }

    void DrawRedLine(IntVector3 from, IntVector3 to) { DrawLine(Red, from, to); }
    void DrawBlueLine(IntVector3 from, IntVector3 to) { DrawLine(Blue, from, to); }
    void DrawWhiteLine(IntVector3 from, IntVector3 to) { DrawLine(White, from, to); }
    void DrawCyanLine(IntVector3 from, IntVector3 to) { DrawLine(Cyan, from, to); }
    void DrawYellowLine(IntVector3 from, IntVector3 to) { DrawLine(Yellow, from, to); }

    // The radius is in 0.1 mm. The exclusive functions also remove the other circle.
    void DrawRedCircle(IntVector3 centre, int64_t radius) { DrawCircle(Red, centre, radius); }
    void DrawBlueCircle(IntVector3 centre, int64_t radius) { DrawCircle(Blue, centre, radius); }
    void ExclusiveDrawRedCircle(IntVector3 centre, int64_t radius);
    void ExclusiveDrawBlueCircle(IntVector3 centre, int64_t radius);
    void ClearRedCircle() { circles[Red]->SetActive(false); }
    void ClearBlueCircle() { circles[Blue]->SetActive(false); }

protected:
    void OnCreate() override;

private:
    enum Colour { Red, Blue, White, Cyan, Yellow, Green };

    void Put(Colour colour, Place place, float size);
    void DrawLine(Colour colour, IntVector3 from, IntVector3 to);
    void DrawCircle(Colour colour, IntVector3 centre, int64_t radius);

    static inline engine::Handle<DebugTools> instance;
    // Child objects by colour, hidden until they're used
    std::array<engine::SceneObject*, 6> dots{};
    std::array<engine::SceneObject*, 5> lines{};
    std::array<engine::SceneObject*, 2> circles{};
};

} // namespace drevan

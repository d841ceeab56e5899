#pragma once

#include "engine/Colour.h"
#include "engine/Vector3.h"

#include <vector>

namespace drevan::engine {

/// Where a picture is taken from. The height of the view is that at the distance of the target.
struct View {
    Vector3 position;
    Vector3 target;
    float height = 2;
};

/// A rounded solid from one point to another, elliptical in section: limbs, heads, posts and balls are all made of it.
/// A solid whose ends are the same point is an ellipsoid.
struct Solid {
    Vector3 from;
    Vector3 to;
    Vector3 side;    // half its width at `from`, square to its length
    Vector3 depth;   // half its depth there, square to both
    float taper = 1; // its size at `to` against that at `from`
    Colour colour;

    static Solid Ball(Vector3 centre, float radius, Colour colour);
    /// Round in section.
    static Solid Rod(Vector3 from, Vector3 to, float radius, float taper, Colour colour);
};

/// Draws a scene of flat strips on the ground and lit solids above it, which throw shadows on the ground.
/// Shapes are collected and drawn together, so that a whole match takes a handful of calls.
class Painter {
public:
    /// Needs a current OpenGL ES 3 context, as every call of it does.
    Painter();
    ~Painter();
    Painter(const Painter&) = delete;
    Painter& operator=(const Painter&) = delete;

    /// A strip on the ground (height 0). Later ones cover earlier ones.
    void AddStrip(Vector3 from, Vector3 to, float width, Colour colour);
    void AddSolid(const Solid& solid) { solids.push_back(solid); }

    /// Draws what was added into the current frame, over the background, and forgets it.
    void Draw(const View& view, int width, int height);

private:
    struct Corner {
        Vector3 place;
        Colour colour;
    };
    void DrawGround();
    void DrawSolids();

    std::vector<Corner> ground;
    std::vector<Solid> solids;
    unsigned groundProgram = 0;
    unsigned solidProgram = 0;
    unsigned groundShape = 0; // vertex arrays
    unsigned solidShape = 0;
    unsigned buffers[4] = {};
    int indexCount = 0;
};

} // namespace drevan::engine

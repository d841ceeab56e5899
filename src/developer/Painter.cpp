/*
 * Collects strips and solids and renders them into a picture without a window. AddStrip appends
 * vertices and triangles, callers fill `solids` directly, and Draw takes both, draws them in one
 * pass and reads the result back. Without an OpenGL context the collecting still works, but Draw
 * returns nothing.
 */
#include "developer/Painter.h"

#include "engine/OffscreenGl.h"
#include "stage/Drawing.h"

#include <utility>

namespace drevan {

using engine::Vector3;
using stage::DrawList, stage::Drawing, stage::Material, stage::Mesh, stage::Vertex;

namespace {

const Material kStrip("GroundLine"), kSolid("Lit"), kShadow("GroundShadow");
constexpr engine::Colour kSky{0.62f, 0.70f, 0.78f};

/// Returns a daylight that leaves the colours of the ground unchanged.
stage::Daylight Noon()
{
    stage::Daylight noon;
    noon.toSun = Vector3{-0.45f, 0.8f, -0.4f}.Normalized();
    // On level ground the sun counts with the factor toSun.y, about 0.8. It therefore gets 0.35 /
    // 0.8, about 0.44, so that sky and sun add up to 1 there.
    const float sky = 0.65f, sun = (1 - sky) / noon.toSun.y;
    noon.sky = {sky, sky, sky};
    noon.sun = {sun, sun, sun};
    noon.shadow = 0.35f;
    return noon;
}

stage::View ToStageView(const Painter::View& from, int width, int height)
{
    // The position must differ from the target, because the distance is used as a divisor below.
    const Vector3 ahead = from.target - from.position;
    const float distance = ahead.Length();
    const bool isFromAbove = std::abs(ahead.y) > 0.999f * distance;
    // When looking almost straight down, the usual up vector would be nearly parallel to the view
    // and couldn't fix its rotation. Then +z points up in the picture.
    const Vector3 up = isFromAbove ? Vector3{0, 0, 1} : Vector3{0, 1, 0};
    stage::View view;
    view.fromWorld = engine::Matrix::From(from.position, engine::Quaternion::LookRotation(ahead, up)).Inverse();
    // Half the visible height at a distance of 1. A height of 2 seen from 10 m gives 0.1, and a
    // picture twice as wide as high gets a half width of 0.2.
    view.halfHeight = from.height / 2 / distance;
    view.halfWidth = view.halfHeight * float(width) / float(height);
    view.near = distance / 10;
    view.far = distance * 20;
    view.pixelWidth = width;
    view.pixelHeight = height;
    return view;
}

} // namespace

Painter::Painter(const std::string& content) : gl(engine::OffscreenGl::Create())
{
    resources.AddFolder(content);
    if (gl) drawing = std::make_unique<Drawing>(resources);
}

Painter::~Painter()
{
    // `drawing` is destroyed after this body and before `gl`, as it is declared later. Its
    // clean-up needs this context to be the current one.
    if (gl) gl->MakeCurrent();
}

void Painter::AddStrip(Vector3 from, Vector3 to, float width, engine::Colour colour)
{
    // The strip runs flat on the ground, so its side is at right angles to both its direction and
    // the vertical.
    const Vector3 side = Cross(to - from, {0, 1, 0}).Normalized();
    const float reach = width / 2 + 0.5f; // room for soft edges: from far away, a pixel covers half a metre
    const auto first = uint32_t(vertices.size());
    // Instead of a place in a texture, the shader gets the distance from the middle of the strip and half its width.
    for (const Vector3 end : {from, to})
        for (const float across : {-reach, reach})
            vertices.push_back({end + side * across, {}, across, width / 2, stage::ToBytes(colour)});
    // The vertices are two at `from`, then two at `to`. The two triangles share the diagonal from
    // 1 to 2.
    for (const uint32_t vertex : {0, 2, 1, 1, 2, 3})
        triangles.push_back(first + vertex);
}

std::optional<engine::Picture> Painter::Draw(const View& view, int width, int height)
{
    const engine::Asset<Mesh> mesh = solids.Build();
    // Both lists are emptied before the check for `gl`, so that strips don't pile up where nothing
    // can be drawn.
    const std::vector<Vertex> strips = std::exchange(vertices, {});
    const std::vector<uint32_t> stripTriangles = std::exchange(triangles, {});
    if (!gl) return {};
    gl->MakeCurrent();
    DrawList list(ToStageView(view, width, height));
    // The solids are already in world coordinates, so one identity matrix places them. The same
    // mesh is added twice, once lit and once as its shadow.
    const engine::Matrix identity;
    list.Add(kStrip, strips, stripTriangles, {});
    list.Add(*mesh, kSolid, std::span(&identity, 1));
    list.Add(*mesh, kShadow, std::span(&identity, 1));
    drawing->Begin(width, height, 4);
    drawing->Clear(kSky);
    drawing->Draw(list, Noon(), 0);
    return drawing->Read();
}

} // namespace drevan

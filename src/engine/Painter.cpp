/*
 * Draws a frame in two passes: flat coloured triangles for the ground, then one ball mesh,
 * instanced and stretched by the vertex shader into each solid. The constructor links both
 * programs and records the buffer layouts in two vertex arrays, so drawing only has to refill the
 * buffers for ground corners and solids. The same solids are drawn twice, flattened into shadows
 * and then lit. Draw sets the matrix for both programs, clears, runs the passes and empties the
 * lists, so shapes have to be added again for each frame. The passes share depth state, so the
 * ground has to come first.
 */
#include "engine/Painter.h"

#include "engine/Log.h"

#include <array>
#include <cmath>
#include <cstddef>
#include <GLES3/gl3.h>
#include <numbers>

namespace drevan::engine {

namespace {

constexpr Colour kSky{0.62f, 0.70f, 0.78f};

constexpr const char* kGroundVertex = R"(#version 300 es
layout(location = 0) in vec3 place;
layout(location = 1) in vec3 colour;
uniform mat4 view;
out vec3 shade;
void main() { gl_Position = view * vec4(place, 1.0); shade = colour; }
)";

// Each corner of the mesh is a direction on the unit ball; its upper half belongs to the far end of the solid.
constexpr const char* kSolidVertex = R"(#version 300 es
layout(location = 0) in vec4 corner;
layout(location = 1) in vec3 from;
layout(location = 2) in vec3 to;
layout(location = 3) in vec3 side;
layout(location = 4) in vec3 depth;
layout(location = 5) in float taper;
layout(location = 6) in vec3 colour;
uniform mat4 view;
uniform bool shadow;
out vec3 shade;
const vec3 light = vec3(0.36, 0.85, -0.39);
void main()
{
    float width = length(side), thickness = length(depth);
    vec3 cap = normalize(cross(side, depth));
    vec3 along = to - from;
    if (dot(cap, along) < 0.0) cap = -cap;
    float scale = mix(1.0, taper, corner.w);
    vec3 place = mix(from, to, corner.w)
        + (corner.x * side + corner.z * depth + corner.y * min(width, thickness) * cap) * scale;
    vec3 normal = normalize(corner.x * side / (width * width) + corner.z * depth / (thickness * thickness)
        + corner.y * cap / min(width, thickness));
    if (shadow) place -= light * (place.y / light.y);
    gl_Position = view * vec4(place, 1.0);
    shade = colour * (0.55 + 0.45 * dot(normal, light) + 0.12 * normal.y);
}
)";

constexpr const char* kFragment = R"(#version 300 es
precision mediump float;
in vec3 shade;
uniform float opacity;
out vec4 result;
void main() { result = vec4(shade, opacity); }
)";

GLuint Compile(GLenum kind, const char* source)
{
    const GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    GLint done = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &done);
    if (!done) {
        char text[512] = "";
        glGetShaderInfoLog(shader, sizeof text, nullptr, text);
        Log::Error("Shader not compiled: {}", text);
    }
    return shader;
}

// Both programs share the one fragment shader, so each vertex shader has to write `shade`, and
// `opacity` has to be set for both.
GLuint Link(const char* vertexSource)
{
    const GLuint program = glCreateProgram();
    for (const GLuint shader : {Compile(GL_VERTEX_SHADER, vertexSource), Compile(GL_FRAGMENT_SHADER, kFragment)}) {
        glAttachShader(program, shader);
        // This only marks the shader: it lives on while it is attached and goes when the program
        // is deleted.
        glDeleteShader(shader);
    }
    glLinkProgram(program);
    return program;
}

/// Any direction square to v.
Vector3 SquareTo(Vector3 v)
{
    // Crossing v with a nearly parallel axis would give almost 0, so a v within about 26 degrees
    // of the vertical (cosine 0.9) is crossed with x instead of y.
    return Cross(v, std::abs(v.y) < 0.9f * v.Length() ? Vector3{0, 1, 0} : Vector3{1, 0, 0}).Normalized();
}

/// From the world to the screen, column by column.
std::array<float, 16> ViewMatrix(const View& view, float aspect)
{
    // Position and target have to differ, because the distance between them is a divisor here.
    const Vector3 ahead = view.target - view.position;
    const float distance = ahead.Length();
    const Vector3 z = ahead * (1 / distance);
    // x points right, y up and z ahead. Within about 2.6 degrees of straight up or down the cross
    // product nearly vanishes, so the world's x is taken for the right.
    const Vector3 x = std::abs(z.y) > 0.999f ? Vector3{1, 0, 0} : Cross({0, 1, 0}, z).Normalized();
    const Vector3 y = Cross(z, x);
    // Scales so that view.height fills the screen at the target. With a height of 2 at distance
    // 10, sy is 10; a point 1 above the axis there lands at 1 * 10 / 10 = 1, the top edge.
    const float sy = 2 * distance / view.height;
    const float sx = sy / aspect;
    // Both limits grow with the distance: at 10 they are 0.5 and 400. Anything nearer to the
    // camera than a twentieth of the way to the target is cut off.
    const float near = distance * 0.05f;
    const float far = distance * 20 + 200;
    // After the division by w, which is the depth ahead of the camera, a * depth + b becomes -1 at
    // near and 1 at far.
    const float a = (far + near) / (far - near);
    const float b = -2 * far * near / (far - near);
    const Vector3 p = view.position;
    return {x.x * sx,
            y.x * sy,
            z.x * a,
            z.x,
            x.y * sx,
            y.y * sy,
            z.y * a,
            z.y,
            x.z * sx,
            y.z * sy,
            z.z * a,
            z.z,
            -Dot(x, p) * sx,
            -Dot(y, p) * sy,
            -Dot(z, p) * a + b,
            -Dot(z, p)};
}

struct Mesh {
    std::vector<float> corners; // x, y, z of a unit ball, and 0 or 1 for the end it belongs to
    std::vector<uint16_t> indexes;
};

// Builds 10 rings of 17 corners from the lower pole to the upper one. The last corner of a ring
// repeats the place of the first to close it. The 170 corners fit 16-bit indexes, and 9 bands of
// 16 quads give 864 of them.
Mesh UnitBall()
{
    constexpr int kAround = 16;
    constexpr int kRings = 8; // the equator counts twice: once for each end
    Mesh mesh;
    for (int ring = 0; ring <= kRings + 1; ++ring) {
        const bool upper = ring > kRings / 2;
        // Rings 4 and 5 both get height 0, but belong to different ends. The band between them has
        // no height in the ball; it becomes the wall of the solid when the shader moves the upper
        // half to the far end.
        const float height = std::numbers::pi_v<float> * ((upper ? ring - 1 : ring) / float(kRings) - 0.5f);
        for (int i = 0; i <= kAround; ++i) {
            const float turn = 2 * std::numbers::pi_v<float> * i / kAround;
            mesh.corners.insert(mesh.corners.end(), {std::cos(height) * std::cos(turn), std::sin(height),
                                                     std::cos(height) * std::sin(turn), upper ? 1.0f : 0.0f});
            // The last ring and the last corner of each ring only close quads that begin before
            // them.
            if (ring == kRings + 1 || i == kAround) continue;
            const auto at = uint16_t(ring * (kAround + 1) + i);
            const auto above = uint16_t(at + kAround + 1);
            mesh.indexes.insert(mesh.indexes.end(),
                                {at, above, uint16_t(at + 1), uint16_t(at + 1), above, uint16_t(above + 1)});
        }
    }
    return mesh;
}

// Records the layout in the bound vertex array and ties it to the buffer bound as GL_ARRAY_BUFFER,
// so both have to be bound before. With perInstance 0 the value advances per corner, with 1 per
// solid.
void Attribute(GLuint index, int size, size_t stride, size_t offset, int perInstance)
{
    glEnableVertexAttribArray(index);
    glVertexAttribPointer(index, size, GL_FLOAT, GL_FALSE, GLsizei(stride), reinterpret_cast<const void*>(offset));
    glVertexAttribDivisor(index, perInstance);
}

} // namespace

// With equal ends the shader can't orient the cap by the length, but its sign doesn't matter here:
// the taper is 1 and both halves are alike.
Solid Solid::Ball(Vector3 centre, float radius, Colour colour)
{
    return {centre, centre, {radius, 0, 0}, {0, 0, radius}, 1, colour};
}

Solid Solid::Rod(Vector3 from, Vector3 to, float radius, float taper, Colour colour)
{
    const Vector3 side = SquareTo(to - from);
    const Vector3 depth = Cross(to - from, side).Normalized();
    return {from, to, side * radius, depth * radius, taper, colour};
}

Painter::Painter()
{
    groundProgram = Link(kGroundVertex);
    solidProgram = Link(kSolidVertex);
    // In order: ground corners, ball corners, ball indexes, solids. The later bindings rely on
    // these places.
    glGenBuffers(4, buffers);
    glGenVertexArrays(1, &groundShape);
    glBindVertexArray(groundShape);
    glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
    Attribute(0, 3, sizeof(Corner), offsetof(Corner, place), 0);
    Attribute(1, 3, sizeof(Corner), offsetof(Corner, colour), 0);

    const Mesh mesh = UnitBall();
    indexCount = int(mesh.indexes.size());
    glGenVertexArrays(1, &solidShape);
    glBindVertexArray(solidShape);
    glBindBuffer(GL_ARRAY_BUFFER, buffers[1]);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(mesh.corners.size() * sizeof(float)), mesh.corners.data(), GL_STATIC_DRAW);
    Attribute(0, 4, 4 * sizeof(float), 0, 0);
    // The index buffer's binding is kept in the vertex array, so solidShape has to be bound here,
    // and DrawSolids needn't bind it again.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[2]);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(mesh.indexes.size() * sizeof(uint16_t)), mesh.indexes.data(),
                 GL_STATIC_DRAW);
    glBindBuffer(GL_ARRAY_BUFFER, buffers[3]);
    // Solids are uploaded as they lie in memory; the locations have to match those in
    // kSolidVertex.
    Attribute(1, 3, sizeof(Solid), offsetof(Solid, from), 1);
    Attribute(2, 3, sizeof(Solid), offsetof(Solid, to), 1);
    Attribute(3, 3, sizeof(Solid), offsetof(Solid, side), 1);
    Attribute(4, 3, sizeof(Solid), offsetof(Solid, depth), 1);
    Attribute(5, 1, sizeof(Solid), offsetof(Solid, taper), 1);
    Attribute(6, 3, sizeof(Solid), offsetof(Solid, colour), 1);
}

Painter::~Painter()
{
    glDeleteProgram(groundProgram);
    glDeleteProgram(solidProgram);
    glDeleteVertexArrays(1, &groundShape);
    glDeleteVertexArrays(1, &solidShape);
    glDeleteBuffers(4, buffers);
}

void Painter::AddStrip(Vector3 from, Vector3 to, float width, Colour colour)
{
    const Vector3 side = Cross({0, 1, 0}, to - from).Normalized() * (width / 2);
    // Two triangles that share the edge from `from + side` to `to - side`.
    for (const Vector3 corner : {from - side, from + side, to - side, to - side, from + side, to + side})
        ground.push_back({corner, colour});
}

void Painter::Draw(const View& view, int width, int height)
{
    // The height has to be above 0, as it is a divisor.
    const auto matrix = ViewMatrix(view, float(width) / float(height));
    for (const GLuint program : {groundProgram, solidProgram}) {
        glUseProgram(program);
        glUniformMatrix4fv(glGetUniformLocation(program, "view"), 1, GL_FALSE, matrix.data());
    }
    glViewport(0, 0, width, height);
    glClearColor(kSky.red, kSky.green, kSky.blue, 1);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
    // The ground needs the depth test too, though its comparison always passes: without the test
    // no depth is written, and solids would show through from below.
    glEnable(GL_DEPTH_TEST);
    DrawGround();
    DrawSolids();
    ground.clear();
    solids.clear();
}

void Painter::DrawGround()
{
    glUseProgram(groundProgram);
    glUniform1f(glGetUniformLocation(groundProgram, "opacity"), 1);
    glBindVertexArray(groundShape);
    glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(ground.size() * sizeof(Corner)), ground.data(), GL_STREAM_DRAW);
    glDepthFunc(GL_ALWAYS); // strips lie in one plane: the order decides
    glDrawArrays(GL_TRIANGLES, 0, GLsizei(ground.size()));
}

void Painter::DrawSolids()
{
    glUseProgram(solidProgram);
    glBindVertexArray(solidShape);
    glBindBuffer(GL_ARRAY_BUFFER, buffers[3]);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(solids.size() * sizeof(Solid)), solids.data(), GL_STREAM_DRAW);
    const auto draw = [&](bool shadow, float opacity) {
        glUniform1i(glGetUniformLocation(solidProgram, "shadow"), shadow);
        glUniform1f(glGetUniformLocation(solidProgram, "opacity"), opacity);
        glDrawElementsInstanced(GL_TRIANGLES, indexCount, GL_UNSIGNED_SHORT, nullptr, GLsizei(solids.size()));
    };

    // Shadows darken each point of the ground once, however many limbs throw them.
    glEnable(GL_BLEND);
    // Multiplies the ground's colour by 1 - 0.35 = 0.65 and leaves the frame's own opacity as it
    // is.
    glBlendFuncSeparate(GL_ZERO, GL_ONE_MINUS_SRC_ALPHA, GL_ZERO, GL_ONE);
    glEnable(GL_STENCIL_TEST);
    // Passes only where the count is still 0; the first shadow raises it to 1, which turns later
    // ones away. Draw clears the counts in each frame.
    glStencilFunc(GL_EQUAL, 0, 0xff);
    glStencilOp(GL_KEEP, GL_KEEP, GL_INCR);
    // Shadows lie in the ground's plane. GL_ALWAYS still holds from DrawGround, so they don't
    // compete with its depth, and they leave that depth unchanged for the solids.
    glDepthMask(GL_FALSE);
    // The shader slides each point along the light to height 0: one at height 1.7 moves by twice
    // the light vector, -0.72 in x and 0.78 in z.
    draw(true, 0.35f);
    glDepthMask(GL_TRUE);
    glDisable(GL_STENCIL_TEST);
    glDisable(GL_BLEND);

    glDepthFunc(GL_LEQUAL);
    draw(false, 1);
}

} // namespace drevan::engine

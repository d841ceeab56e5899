// This file is put in front of every shader. A shader is one file for both stages: with VERTICES defined it is the
// vertex shader, without it the fragment shader. VARYING variables pass values from the first to the second. A shader
// without a part for VERTICES gets the vertex shader below (PLAIN), which passes on the colour in `tint` and the
// texture coordinates in `at`.
precision highp float;
precision highp int;

/// The camera, and the light of the scene. `Light.h` explains the fields of the light.
layout(std140) uniform View {
    mat4 toClip;   // from world to clip space
    vec3 eye;      // position of the camera
    float seconds;
    vec3 toSun;
    float hazePerMetre;
    vec3 sun;
    float shadow;
    vec3 sky;
    float buildings;
    vec3 haze;
    float clouds;
    vec3 zenith;
    float wetness;
    vec3 grass;
    float lamps;
};
uniform vec4 colour;
uniform sampler2D picture;
uniform float inSun; // 0 for objects that the sun doesn't light

/// The light that falls on a surface. `openness` is 1 in the open, and less where other surfaces are near.
vec3 Lit(vec3 normal, float openness)
{
    return sky * (0.78 + 0.22 * normal.y) * openness +
           sun * inSun * max(dot(normal, toSun), 0.0) * (0.4 + 0.6 * openness);
}

#ifdef VERTICES
#define VARYING out
layout(location = 0) in vec3 vertexPosition;
layout(location = 1) in vec3 vertexNormal;
layout(location = 2) in vec2 meshTexCoord;
uniform vec4 textureAt; // scale and offset of the texture
#define vertexTexCoord (meshTexCoord * textureAt.xy + textureAt.zw)
layout(location = 3) in vec4 vertexColour;
layout(location = 4) in uvec4 vertexBones;
layout(location = 5) in vec4 vertexWeights;

layout(std140) uniform Transforms { vec4 rows[1020]; }; // matrices of three rows; those of one instance lie together
uniform int transformsPerInstance;                      // 0 if vertices are in world space already

/// The rows of a matrix from object to world space.
struct ModelMatrix { vec4 x, y, z; };
/// The matrix for this vertex, mixed from those of its bones if the mesh is skinned.
ModelMatrix VertexMatrix()
{
    if (transformsPerInstance == 0) return ModelMatrix(vec4(1, 0, 0, 0), vec4(0, 1, 0, 0), vec4(0, 0, 1, 0));
    int first = gl_InstanceID * transformsPerInstance * 3;
    if (transformsPerInstance == 1) return ModelMatrix(rows[first], rows[first + 1], rows[first + 2]);
    ModelMatrix matrix = ModelMatrix(vec4(0), vec4(0), vec4(0));
    for (int i = 0; i < 4; ++i) {
        int row = first + int(vertexBones[i]) * 3;
        matrix.x += vertexWeights[i] * rows[row];
        matrix.y += vertexWeights[i] * rows[row + 1];
        matrix.z += vertexWeights[i] * rows[row + 2];
    }
    return matrix;
}
vec3 Transform(ModelMatrix m, vec4 v) { return vec3(dot(m.x, v), dot(m.y, v), dot(m.z, v)); }
#else
#define VARYING in
out vec4 pixel;

/// A colour as it looks through the haze.
vec3 Hazy(vec3 seen) { return mix(haze, seen, exp2(-1.44 * hazePerMetre / gl_FragCoord.w)); }
/// The texture in the light `tint`, without its transparent parts.
vec4 CutPicture(vec2 at, vec3 tint)
{
    vec4 seen = texture(picture, at);
    if (seen.a < 0.5) discard;
    return vec4(Hazy(seen.rgb * tint), 1);
}
#endif

#ifdef PLAIN
VARYING vec4 tint;
VARYING vec2 at;
#ifdef VERTICES
void main()
{
    gl_Position = toClip * vec4(Transform(VertexMatrix(), vec4(vertexPosition, 1)), 1);
    at = vertexTexCoord;
    tint = colour * vertexColour;
}
#endif
#endif

// Spectators in groups. Each group is a flat card that turns to the camera about the vertical axis and bobs in its own
// rhythm. A vertex's normal is its offset from the seat, to the right and up. The group looks along z. Its scale says
// how far it has stood up (y) and whether it cheers (above 1.1 in z). The texture has four groups, each one sitting and
// cheering.
VARYING vec3 tint;
VARYING vec2 at;

#ifdef VERTICES
void main()
{
    ModelMatrix group = VertexMatrix();
    vec3 seat = Transform(group, vec4(vertexPosition, 1)), middle = Transform(group, vec4(0, 0, 0, 1));
    vec3 up = Transform(group, vec4(0, 1, 0, 0)), ahead = Transform(group, vec4(0, 0, 1, 0)), toEye = eye - seat;
    float cheers = step(1.1, length(ahead)), chance = fract(middle.x * 0.37 + middle.z * 0.73 + middle.y * 1.9);
    at = vec2(vertexTexCoord.x, (vertexTexCoord.y + cheers + 2.0 * floor(chance * 4.0)) / 8.0);
    float openness = 1.04 - 0.06 * middle.y; // less light under the roof
    tint = vertexColour.rgb * openness * Lit(normalize(ahead + vec3(0, 0.5, 0)), 1.0) * buildings;
    gl_Position = vec4(2);
    if (dot(ahead.xz, toEye.xz) < 0.0) return; // nobody sees a stand from behind
    vec2 right = normalize(vec2(-toEye.z, toEye.x));
    float time = vertexColour.a + chance;
    float wave = sin(seconds * (5.0 + 3.0 * vertexColour.a) + time * 40.0);
    vec3 position = seat + vec3(right.x, 0, right.y) * vertexNormal.x;
    position.y += vertexNormal.y + up.y - 1.0 + 0.03 * wave + 0.14 * cheers * max(wave, 0.0);
    gl_Position = toClip * vec4(position, 1);
}
#else
void main() { pixel = CutPicture(at, tint); }
#endif

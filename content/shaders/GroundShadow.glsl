// The shadow of a body on the ground, at height 0. Overlapping shadows of its parts don't darken the ground twice.
#pragma queue 1200
#pragma blend alpha
#pragma depth off
#pragma overlap once

uniform vec4 turn; // x: rotates the light by so many quarter turns, as floodlights shine from four sides

#ifdef VERTICES
void main()
{
    vec3 position = Transform(VertexMatrix(), vec4(vertexPosition, 1)), from = toSun;
    for (float i = 0.0; i < turn.x; ++i)
        from.xz = vec2(-from.z, from.x);
    position -= from * (max(position.y, 0.0) / from.y);
    gl_Position = toClip * vec4(position, 1);
}
#else
void main() { pixel = vec4(0, 0.02, 0.05, shadow * colour.a); }
#endif

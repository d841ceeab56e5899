// A line on the ground that has its exact width and smooth edges at any distance. It is drawn on a wider strip:
// `across` is the distance from the middle of the strip, and the line ends at `halfWidth`.
#pragma queue 1100
#pragma blend alpha
#pragma depth off
VARYING float across;
VARYING float halfWidth;
VARYING vec4 tint;

#ifdef VERTICES
void main()
{
    gl_Position = toClip * vec4(vertexPosition, 1);
    across = vertexTexCoord.x;
    halfWidth = vertexTexCoord.y;
    tint = vertexColour;
}
#else
void main()
{
    float size = max(fwidth(across), 1e-5); // of a pixel on the ground
    float covered = (min(across + size * 0.5, halfWidth) - max(across - size * 0.5, -halfWidth)) / size;
    vec3 light = min(Lit(vec3(0, 1, 0), 1.0), vec3(1.05));
    pixel = vec4(Hazy(tint.rgb * light), tint.a * clamp(covered, 0.0, 1.0));
}
#endif

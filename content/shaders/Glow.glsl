// The light around lamps. The texture's coordinates run from -1 to 1 across it.
#pragma queue 3100
#pragma blend add
PASSED vec2 at;

#ifdef CORNERS
void main()
{
    gl_Position = toPicture * vec4(Put(PlaceOfCorner(), vec4(cornerPlace, 1)), 1);
    at = cornerTexture;
}
#else
void main()
{
    float near = max(1.0 - length(at), 0.0);
    pixel = vec4(vec3(0.85, 0.93, 1), near * near * near * 0.9 * lamps);
}
#endif

// The cords of a goal's net.
#pragma queue 2900
#pragma blend alpha
#pragma sides both
PASSED vec2 at;

#ifdef CORNERS
void main()
{
    gl_Position = toPicture * vec4(Put(PlaceOfCorner(), vec4(cornerPlace, 1)), 1);
    at = cornerTexture;
}
#else
void main() { pixel = vec4(vec3(0.92) * min(Lit(vec3(0, 1, 0), 1.0), vec3(1)), texture(picture, at).a * 0.8); }
#endif

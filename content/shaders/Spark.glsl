// Small round lights.
#pragma queue 3100
#pragma blend add
#pragma sides both
PASSED vec4 tint;
PASSED vec2 at;

#ifdef CORNERS
void main()
{
    gl_Position = toPicture * vec4(Put(PlaceOfCorner(), vec4(cornerPlace, 1)), 1);
    at = cornerTexture * 2.0 - 1.0;
    tint = colour * cornerColour;
}
#else
void main()
{
    float near = max(1.0 - length(at), 0.0);
    pixel = vec4(tint.rgb, tint.a * near * (2.0 - near));
}
#endif

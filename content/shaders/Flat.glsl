// Pictures and letters as they are, whatever the light.
#pragma queue 3000
#pragma blend alpha
#pragma sides both
PASSED vec4 tint;
PASSED vec2 at;

#ifdef CORNERS
void main()
{
    gl_Position = toPicture * vec4(Put(PlaceOfCorner(), vec4(cornerPlace, 1)), 1);
    at = cornerTexture;
    tint = colour * cornerColour;
}
#else
uniform float mipBias;
void main() { pixel = texture(picture, at, mipBias) * tint; }
#endif

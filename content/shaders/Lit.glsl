// Lit bodies and buildings. The alpha of a vertex is how open its surroundings are: less in folds and hollows.
PASSED vec3 light;
PASSED vec2 at;

#ifdef CORNERS
void main()
{
    Place place = PlaceOfCorner();
    gl_Position = toPicture * vec4(Put(place, vec4(cornerPlace, 1)), 1);
    at = cornerTexture;
    light = colour.rgb * cornerColour.rgb * Lit(normalize(Put(place, vec4(cornerNormal, 0))), cornerColour.a);
}
#else
void main() { pixel = vec4(Hazy(texture(picture, at).rgb * light), colour.a); }
#endif

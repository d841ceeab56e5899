// Stands, boards and trees, which are flat faces with textures. Vertices with an alpha of 0 are always bright.
// Transparent parts of the texture are cut out.
PASSED vec3 tint;
PASSED vec2 at;

#ifdef CORNERS
void main()
{
    Place place = PlaceOfCorner();
    gl_Position = toPicture * vec4(Put(place, vec4(cornerPlace, 1)), 1);
    at = cornerTexture;
    vec3 light = Lit(normalize(Put(place, vec4(cornerNormal, 0))), 1.0) * buildings;
    tint = colour.rgb * cornerColour.rgb * mix(vec3(1), light, cornerColour.a);
}
#else
void main() { pixel = CutPicture(at, tint); }
#endif

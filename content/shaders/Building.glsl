// Stands, boards and trees, which are flat faces with textures. Vertices with an alpha of 0 are always bright.
// Transparent parts of the texture are cut out.
PASSED vec3 tint;
PASSED vec2 at;

#ifdef VERTICES
void main()
{
    Place place = PlaceOfVertex();
    gl_Position = toClip * vec4(Transform(place, vec4(vertexPlace, 1)), 1);
    at = vertexTexture;
    vec3 light = Lit(normalize(Transform(place, vec4(vertexNormal, 0))), 1.0) * buildings;
    tint = colour.rgb * vertexColour.rgb * mix(vec3(1), light, vertexColour.a);
}
#else
void main() { pixel = CutPicture(at, tint); }
#endif

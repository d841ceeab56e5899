// Stands, boards and trees, which are flat faces with textures. Vertices with an alpha of 0 are always bright.
// Transparent parts of the texture are cut out.
VARYING vec3 tint;
VARYING vec2 at;

#ifdef VERTICES
void main()
{
    ModelMatrix toWorld = VertexMatrix();
    gl_Position = toClip * vec4(Transform(toWorld, vec4(vertexPosition, 1)), 1);
    at = vertexTexCoord;
    vec3 light = Lit(normalize(Transform(toWorld, vec4(vertexNormal, 0))), 1.0) * buildings;
    tint = colour.rgb * vertexColour.rgb * mix(vec3(1), light, vertexColour.a);
}
#else
void main() { pixel = CutPicture(at, tint); }
#endif

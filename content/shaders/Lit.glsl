// Lit bodies and buildings. The alpha of a vertex is how open its surroundings are: less in folds and hollows.
VARYING vec3 light;
VARYING vec2 at;

#ifdef VERTICES
void main()
{
    ModelMatrix toWorld = VertexMatrix();
    gl_Position = toClip * vec4(Transform(toWorld, vec4(vertexPosition, 1)), 1);
    at = vertexTexCoord;
    light = colour.rgb * vertexColour.rgb * Lit(normalize(Transform(toWorld, vec4(vertexNormal, 0))), vertexColour.a);
}
#else
void main() { pixel = vec4(Hazy(texture(picture, at).rgb * light), colour.a); }
#endif

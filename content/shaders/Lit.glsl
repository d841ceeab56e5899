// Lit bodies and buildings. The alpha of a vertex is how open its surroundings are: less in folds and hollows.
PASSED vec3 light;
PASSED vec2 at;

#ifdef VERTICES
void main()
{
    Place place = PlaceOfVertex();
    gl_Position = toClip * vec4(Transform(place, vec4(vertexPlace, 1)), 1);
    at = vertexTexture;
    light = colour.rgb * vertexColour.rgb * Lit(normalize(Transform(place, vec4(vertexNormal, 0))), vertexColour.a);
}
#else
void main() { pixel = vec4(Hazy(texture(picture, at).rgb * light), colour.a); }
#endif

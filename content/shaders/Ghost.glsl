// An after-image of a person, brightest at its edges. `fade` is how far it has faded, up to 1; `size` above 1 swells
// the body.
#pragma queue 3000
#pragma blend alpha
VARYING vec3 normal;
VARYING vec3 toEye;
uniform vec4 fade;
uniform vec4 size;

#ifdef VERTICES
void main()
{
    ModelMatrix toWorld = VertexMatrix();
    normal = normalize(Transform(toWorld, vec4(vertexNormal, 0)));
    vec3 swollen = Transform(toWorld, vec4(vertexPosition, 1)) + normal * max(size.x - 1.0, 0.0);
    toEye = normalize(eye - swollen);
    gl_Position = toClip * vec4(swollen, 1);
}
#else
void main()
{
    float edge = 1.0 - abs(dot(normalize(normal), normalize(toEye)));
    pixel = vec4(colour.rgb, colour.a * (0.35 + 0.65 * edge) * max(1.0 - fade.x, 0.0));
}
#endif

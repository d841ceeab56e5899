// Flames that run up a body, on top of its skin and clothes
#pragma queue 3000
#pragma blend add
VARYING vec3 normal;
VARYING vec3 toEye;
VARYING vec3 position;

#ifdef VERTICES
void main()
{
    ModelMatrix bones = VertexMatrix();
    normal = normalize(Transform(bones, vec4(vertexNormal, 0)));
    position = Transform(bones, vec4(vertexPosition, 1)) + normal * 0.01;
    toEye = eye - position;
    gl_Position = toClip * vec4(position, 1);
}
#else
void main()
{
    float edge = 1.0 - abs(dot(normalize(normal), normalize(toEye)));
    float wave = sin(position.x * 17.0 + seconds * 2.0) + sin(position.z * 19.0 - seconds * 3.0);
    float flame = 0.5 + 0.5 * sin(position.y * 14.0 - seconds * 11.0 + wave * 1.5);
    pixel = vec4(colour.rgb * (0.25 + edge * edge) * (0.5 + flame), colour.a);
}
#endif

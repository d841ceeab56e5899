// Flames that run up a body, on top of its skin and clothes
#pragma queue 3000
#pragma blend add
PASSED vec3 normal;
PASSED vec3 toEye;
PASSED vec3 place;

#ifdef VERTICES
void main()
{
    Place bones = PlaceOfVertex();
    normal = normalize(Transform(bones, vec4(vertexNormal, 0)));
    place = Transform(bones, vec4(vertexPlace, 1)) + normal * 0.01;
    toEye = eye - place;
    gl_Position = toClip * vec4(place, 1);
}
#else
void main()
{
    float edge = 1.0 - abs(dot(normalize(normal), normalize(toEye)));
    float wave = sin(place.x * 17.0 + seconds * 2.0) + sin(place.z * 19.0 - seconds * 3.0);
    float flame = 0.5 + 0.5 * sin(place.y * 14.0 - seconds * 11.0 + wave * 1.5);
    pixel = vec4(colour.rgb * (0.25 + edge * edge) * (0.5 + flame), colour.a);
}
#endif

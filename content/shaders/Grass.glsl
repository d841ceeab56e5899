// The ground of a stadium. The texture has patches of grass in red (32 m wide) and blades in green (2 m). Vertices with
// an alpha of 0 are bare ground. In rain the ground shines in the distance.
#pragma queue 1000
VARYING vec4 tint;
VARYING vec3 position;

#ifdef VERTICES
void main()
{
    position = Transform(VertexMatrix(), vec4(vertexPosition, 1));
    gl_Position = toClip * vec4(position, 1);
    tint = vec4(mix(vec3(1), colour.rgb, vertexColour.a), 1) * vertexColour;
}
#else
void main()
{
    float blades = texture(picture, position.xz * 0.55).g, patches = texture(picture, position.xz * 0.031).r;
    vec3 seen = tint.rgb * (1.0 + tint.a * (blades - 0.5) * 0.62 + (patches - 0.5) * 0.3);
    seen *= grass * Lit(vec3(0, 1, 0), 1.0) * mix(buildings * buildings, 1.0, tint.a);
    vec3 ray = position - eye;
    float flatness = 1.0 + ray.y * inversesqrt(dot(ray, ray)); // 1 along the ground
    seen = mix(seen, haze, wetness * 0.24 * flatness * flatness * (0.6 + 0.8 * patches));
    pixel = vec4(Hazy(seen), 1);
}
#endif

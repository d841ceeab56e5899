// The sky, on a box that follows the camera. The red channel of the texture holds the clouds.
#pragma queue 2500
#pragma sides both
PASSED vec3 direction;

#ifdef VERTICES
void main()
{
    direction = vertexPlace;
    gl_Position = (toClip * vec4(eye + vertexPlace, 1)).xyww; // behind everything
}
#else
void main()
{
    vec3 to = normalize(direction);
    float height = max(to.y, 0.0);
    vec3 seen = mix(haze, zenith, 1.0 - exp2(-5.0 * height));
    float cloud = texture(picture, to.xz / (height + 0.12) * 0.11).r;
    vec3 white = mix(haze, vec3(1), 0.45) * (0.35 + 0.65 * buildings);
    seen = mix(seen, white, smoothstep(0.48, 0.80, cloud) * clouds * min(height * 6.0, 1.0));
    float nearSun = max(dot(to, toSun), 0.0);
    pixel = vec4(seen + sun * (nearSun * nearSun * nearSun * nearSun * 0.12) * (1.0 - lamps), 1);
}
#endif

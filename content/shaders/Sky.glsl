// The sky, on a box that follows the camera. The red channel of the texture holds the clouds.
#pragma queue 2500
#pragma sides both
VARYING vec3 direction;

#ifdef VERTICES
void main()
{
    direction = vertexPosition;
    gl_Position = (toClip * vec4(eye + vertexPosition, 1)).xyww; // at the greatest depth, behind everything
}
#else
void main()
{
    vec3 ray = normalize(direction);
    float height = max(ray.y, 0.0);
    vec3 skyColour = mix(haze, zenith, 1.0 - exp2(-5.0 * height));
    float density = texture(picture, ray.xz / (height + 0.12) * 0.11).r;
    vec3 cloudColour = mix(haze, vec3(1), 0.45) * (0.35 + 0.65 * buildings);
    skyColour = mix(skyColour, cloudColour, smoothstep(0.48, 0.80, density) * clouds * min(height * 6.0, 1.0));
    float nearSun = max(dot(ray, toSun), 0.0);
    pixel = vec4(skyColour + sun * (nearSun * nearSun * nearSun * nearSun * 0.12) * (1.0 - lamps), 1);
}
#endif

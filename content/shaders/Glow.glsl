// The glow around floodlights. Its texture coordinates run from -1 to 1.
#pragma queue 3100
#pragma blend add

void main()
{
    float near = max(1.0 - length(at), 0.0);
    pixel = vec4(vec3(0.85, 0.93, 1), near * near * near * 0.9 * lamps);
}

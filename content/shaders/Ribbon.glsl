// A ribbon of light with stripes and moving dashes. `pattern` holds the number of stripes side by side (x), the visible
// share of each dash (y) and how many dashes pass in a second (z). The scale of the texture is the number of dashes.
#pragma queue 3050
#pragma blend alpha
#pragma sides both

uniform vec4 pattern;

void main()
{
    float across = 2.0 * fract(at.y * pattern.x) - 1.0;
    float along = 2.0 * fract(at.x - seconds * pattern.z) - 1.0;
    float soft = 1.0 - across * across;
    float dash = pattern.y < 1.0 ? 1.0 - smoothstep(pattern.y - 0.35, pattern.y, abs(along)) : 1.0;
    pixel = vec4(tint.rgb, tint.a * soft * dash);
}

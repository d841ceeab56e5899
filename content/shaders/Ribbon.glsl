// A ribbon of light in stripes and dashes. The value `pattern` says how many stripes lie side by side, what part of each
// dash is there and how many pass in a second; the texture's scale says how many dashes there are.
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

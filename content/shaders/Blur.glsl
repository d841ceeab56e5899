// Blurs what lies behind a widget. The texture is a copy of the picture so far, with mipmaps.
#pragma queue 3000
#pragma blend alpha
#pragma sides both

uniform vec4 blur; // x: the radius, in pixels of the texture

void main()
{
    float level = max(log2(blur.x), 0.0);
    vec2 reach = blur.x / vec2(textureSize(picture, 0));
    vec3 sum = 2.0 * textureLod(picture, at, level).rgb;
    for (int i = 0; i < 8; ++i) {
        float angle = float(i) * 0.785398;
        sum += textureLod(picture, at + vec2(cos(angle), sin(angle)) * reach, level).rgb;
    }
    pixel = vec4(sum / 10.0, 1) * tint;
}

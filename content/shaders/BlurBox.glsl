// The mean of four places around each pixel.
#pragma depth off
#pragma sides both

uniform vec4 away; // how far they are
void main()
{
    vec2 other = vec2(away.x, -away.y);
    pixel = 0.25 * (texture(picture, at - away.xy) + texture(picture, at + away.xy) + texture(picture, at - other) +
                    texture(picture, at + other));
}

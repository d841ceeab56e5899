// A cheap blur: the average of four samples around each pixel.
#pragma depth off
#pragma sides both

uniform vec4 away; // distance of the samples
void main()
{
    vec2 other = vec2(away.x, -away.y);
    pixel = 0.25 * (texture(picture, at - away.xy) + texture(picture, at + away.xy) + texture(picture, at - other) +
                    texture(picture, at + other));
}

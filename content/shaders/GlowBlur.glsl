// Blurs a picture in one direction.
#pragma depth off
#pragma sides both

uniform vec4 reach; // distance to the next sample
void main()
{
    vec4 sum = 0.227 * texture(picture, at);
    sum += 0.316 * (texture(picture, at + reach.xy) + texture(picture, at - reach.xy));
    pixel = sum + 0.0705 * (texture(picture, at + 2.0 * reach.xy) + texture(picture, at - 2.0 * reach.xy));
}

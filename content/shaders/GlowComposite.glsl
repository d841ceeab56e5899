// Adds the light around what glows. The texture holds it blurred, the other one sharp.
#pragma blend add
#pragma depth off
#pragma sides both

uniform sampler2D prePass;
uniform vec4 intensity;
void main() { pixel = vec4(max(texture(picture, at).rgb - texture(prePass, at).rgb, 0.0) * intensity.x, 1); }

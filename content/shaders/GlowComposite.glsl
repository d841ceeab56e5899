// Adds the glow around objects: their blurred image (`picture`) without the sharp one (`prePass`).
#pragma blend add
#pragma depth off
#pragma sides both

uniform sampler2D prePass;
uniform vec4 intensity;
void main() { pixel = vec4(max(texture(picture, at).rgb - texture(prePass, at).rgb, 0.0) * intensity.x, 1); }

// Draws a glowing object in the plain colour of its glow.
uniform vec4 glow;
void main() { pixel = vec4(glow.rgb, 1); }

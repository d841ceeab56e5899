// What glows, in the colour in which it does.
uniform vec4 glow;
void main() { pixel = vec4(glow.rgb, 1); }

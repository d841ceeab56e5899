// Pictures and letters as they are, whatever the light.
#pragma queue 3000
#pragma blend alpha
#pragma sides both

uniform float mipBias;
void main() { pixel = texture(picture, at, mipBias) * tint; }

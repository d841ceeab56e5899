// Pictures and letters in their own colours, without lighting
#pragma queue 3000
#pragma blend alpha
#pragma sides both

uniform float mipBias;
void main() { pixel = texture(picture, at, mipBias) * tint; }

// The cords of a goal's net.
#pragma queue 2900
#pragma blend alpha
#pragma sides both

void main() { pixel = vec4(vec3(0.92) * min(Lit(vec3(0, 1, 0), 1.0), vec3(1)), texture(picture, at).a * 0.8); }

// The shadow of a body on the ground, at height 0. However many parts throw one, the ground darkens once.
#pragma queue 1200
#pragma blend alpha
#pragma depth off
#pragma overlap once

uniform vec4 turn; // quarters by which the light is turned: at night it comes from four sides

#ifdef CORNERS
void main()
{
    vec3 place = Put(PlaceOfCorner(), vec4(cornerPlace, 1)), from = toSun;
    for (float i = 0.0; i < turn.x; ++i)
        from.xz = vec2(-from.z, from.x);
    place -= from * (max(place.y, 0.0) / from.y);
    gl_Position = toPicture * vec4(place, 1);
}
#else
void main() { pixel = vec4(0, 0.02, 0.05, shadow * colour.a); }
#endif

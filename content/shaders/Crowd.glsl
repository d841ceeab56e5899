// Spectators: a card each, which turns to the camera about its own axis and bobs in its own time. The corners' normal
// holds how far the corner is to the right and up, and to which side of the pitch the stand lies, in quarters of a turn.
PASSED vec3 tint;
PASSED vec2 at;

#ifdef CORNERS
void main()
{
    float turn = cornerNormal.z * 1.5708;
    vec3 front = vec3(-sin(turn), 0.5, -cos(turn)) * 0.894, toEye = eye - cornerPlace;
    at = cornerTexture;
    tint = cornerColour.rgb * Lit(front, 1.0) * buildings;
    gl_Position = vec4(2);
    if (dot(front.xz, toEye.xz) < 0.0) return; // nobody sees a stand from behind
    vec2 right = normalize(vec2(-toEye.z, toEye.x));
    float wave = sin(seconds * (5.0 + 3.0 * cornerColour.a) + cornerColour.a * 40.0);
    float jump = cornerColour.a > 0.93 ? 0.3 * max(wave, 0.0) : 0.0;
    vec3 place = cornerPlace + vec3(right.x, 0, right.y) * cornerNormal.x;
    place.y += cornerNormal.y + 0.03 * wave + jump;
    gl_Position = toPicture * vec4(place, 1);
}
#else
void main() { pixel = CutPicture(at, tint); }
#endif

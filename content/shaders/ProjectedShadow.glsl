// The shadow of a body on any plane. It fades with the distance from the body. UpdateShadow sets the uniforms.
#pragma queue 1200
#pragma blend alpha
#pragma depth off
#pragma overlap once

uniform vec4 _WorldPos, _ShadowProjDir, _ShadowPlane, _ShadowFadeParams, _ShadowFalloff;
VARYING vec3 position;

#ifdef VERTICES
void main()
{
    position = Transform(VertexMatrix(), vec4(vertexPosition, 1));
    float height = max(dot(_ShadowPlane.xyz, position) - _ShadowPlane.w, 0.0);
    position -= _ShadowProjDir.xyz * (height / min(dot(_ShadowPlane.xyz, _ShadowProjDir.xyz), -0.05));
    gl_Position = toClip * vec4(position, 1);
}
#else
void main()
{
    float far = (distance(position, _WorldPos.xyz) - _ShadowFadeParams.x) / _ShadowFadeParams.y;
    pixel = vec4(0, 0, 0, colour.a * _ShadowFadeParams.z * pow(clamp(1.0 - far, 0.0, 1.0), _ShadowFalloff.x));
}
#endif

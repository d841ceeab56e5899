// Small round lights.
#pragma queue 3100
#pragma blend add
#pragma sides both

void main()
{
    float near = max(1.0 - length(at * 2.0 - 1.0), 0.0);
    pixel = vec4(tint.rgb, tint.a * near * (2.0 - near));
}

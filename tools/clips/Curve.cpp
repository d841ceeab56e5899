/*
 * Leads a smooth curve through keys. ValueAt finds the two keys around a frame, SlopeAt gives the
 * velocity at each, and Hermite joins them. Keys have to be sorted by frame, with no frame twice,
 * since slopes divide by the distance between them.
 */
#include "clips/Curve.h"

namespace drevan::clips {

namespace {

constexpr float kFadeIn = 14; // frames
constexpr float kFadeOut = 25;

/// Returns the slope at the second of three points. It is 0 at a turning point, so that the curve never swings beyond
/// its keys.
float Slope(float x0, float y0, float x1, float y1, float x2, float y2)
{
    const float before = (y1 - y0) / (x1 - x0);
    const float after = (y2 - y1) / (x2 - x1);
    // The harmonic mean stays near the flatter side: slopes 1 and 3 give 1.5, not 2. The test also
    // keeps the divisor from being 0.
    return before * after <= 0 ? 0 : 2 * before * after / (before + after);
}

Vec SlopeAt(std::span<const Key> keys, size_t i)
{
    if (i == 0 || i + 1 == keys.size()) return {};
    const auto slope = [&](float Vec::*axis) {
        return Slope(keys[i - 1].frame, keys[i - 1].value.*axis, keys[i].frame, keys[i].value.*axis, keys[i + 1].frame,
                     keys[i + 1].value.*axis);
    };
    return {slope(&Vec::x), slope(&Vec::y), slope(&Vec::z)};
}

} // namespace

Vec Hermite(Vec a, Vec leaving, Vec b, Vec arriving, float span, float t)
{
    const float t2 = t * t;
    const float t3 = t2 * t;
    // Velocities are per frame but t covers the whole span, hence the factor `span`.
    return a * (2 * t3 - 3 * t2 + 1) + leaving * (span * (t3 - 2 * t2 + t)) + b * (3 * t2 - 2 * t3) +
           arriving * (span * (t3 - t2));
}

Keyed ValueAt(std::span<const Key> keys, float frame, float clipEnd)
{
    if (keys.empty()) return {};
    const Key& first = keys.front();
    const Key& last = keys.back();
    if (frame < first.frame) return {first.value, Smooth(frame, std::max(0.0f, first.frame - kFadeIn), first.frame)};
    // With the last key at 40 and the clip's end at 50, the fade takes 10 frames instead of 25.
    if (frame > last.frame)
        return {last.value, 1 - Smooth(frame, last.frame, std::min(clipEnd, last.frame + kFadeOut))};
    if (keys.size() == 1) return {first.value, 1};
    size_t next = 1;
    while (keys[next].frame < frame)
        ++next;
    const Key& a = keys[next - 1];
    const Key& b = keys[next];
    const float span = b.frame - a.frame;
    return {Hermite(a.value, SlopeAt(keys, next - 1), b.value, SlopeAt(keys, next), span, (frame - a.frame) / span), 1};
}

} // namespace drevan::clips

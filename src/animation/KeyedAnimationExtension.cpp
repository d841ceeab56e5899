/*
 * Looks up, replaces and transforms positions keyed by frame, with binary searches that depend on
 * SetKey keeping the keys sorted.
 */
#include "animation/KeyedAnimationExtension.h"

#include <algorithm>

namespace drevan {

bool KeyedAnimationExtension::GetKeyAt(int i, IntVector3& position, int& frame) const
{
    // On failure, position and frame keep their old values.
    if (i < 0 || i >= KeyCount()) return false;
    position = keys[i].position;
    frame = keys[i].frame;
    return true;
}

bool KeyedAnimationExtension::TryGetPosition(int frame, IntVector3& position) const
{
    const auto key = std::ranges::lower_bound(keys, frame, {}, &Key::frame);
    if (key == keys.end() || key->frame != frame) return false;
    position = key->position;
    return true;
}

void KeyedAnimationExtension::SetKey(int frame, IntVector3 position)
{
    // Finds the first key at or after the frame. Inserting in front of it keeps the order: frame 5
    // goes between 3 and 8.
    const auto key = std::ranges::lower_bound(keys, frame, {}, &Key::frame);
    if (key != keys.end() && key->frame == frame)
        key->position = position;
    else
        keys.insert(key, {frame, position});
}

void KeyedAnimationExtension::Mirror()
{
    for (Key& key : keys)
        key.position.x = -key.position.x;
}

void KeyedAnimationExtension::RotateYaw(SFix angle)
{
    for (Key& key : keys)
        key.position.RotateXY(angle);
}

} // namespace drevan

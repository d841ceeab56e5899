#pragma once

namespace drevan {

/// The type of an animation clip. In clip files the types have the same names, except that `catchs` is "catch". A clip
/// without a known type is `empty`. Some entries, such as `specialVar1`, are really names of properties; no clip has
/// them as its type.
enum class AnimationTag {
    empty = 0,
    outgoingSpecialState = 1,
    incomingSpecialState = 2,
    specialVar1 = 3,
    specialVar2 = 4,
    type = 5,
    trap = 6,
    deflect = 7,
    interfere = 8,
    trip = 9,
    shortpass = 10,
    longpass = 11,
    shot = 12,
    sliding = 13,
    movement = 14,
    special = 15,
    ballcontrol = 16,
    highpass = 17,
    catchs = 18,
    outgoingRetainState = 19,
    incomingRetainState = 20,
    dash = 21,
    charge = 22,
    fakeshot = 23,
    size = 24,
};

} // namespace drevan

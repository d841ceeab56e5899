#pragma once

#include "clips/Skeleton.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

namespace drevan::clips {

/// How a person runs at one speed. The places of the swinging foot are in metres ahead of the root and above the
/// ground. All fields are floats, in the order of the columns in movements.txt.
struct GaitStyle {
    float speed = 0;
    float lean = 0;                    // of the body, forward
    float stride = 0;                  // how far the body travels over a standing foot
    float width = 0;                   // of a foot from the middle
    float heelBack = 0, heelUp = 0;    // the foot after it has left the ground
    float passAhead = 0, passUp = 0;   // when it passes the standing leg
    float reachAhead = 0, reachUp = 0; // before it comes down
    float armCarry = 0, armSwing = 0, elbow = 0;
    float twist = 0;  // of hips against chest
    float bounce = 0; // of the body between two steps
    float ground = 0; // metres that the body covers for each metre of the clip
};

/// What a key can set. Numbers are forward, outward and up in metres, or turns in degrees. "Outward" and "to the side"
/// are away from the middle for a limb and towards the playing side for the trunk.
enum class Part {
    Shift,   // of the root off the run: forward, to the side, up
    Hips,    // tipped forward, to the side, turned to the side
    Chest,   // the same, against the hips
    Head,    // the same, against the chest
    LeftArm, // raised forward, outward, bent
    RightArm,
    LeftHand, // its place seen from the root
    RightHand,
    LeftHold, // its place seen from the chest
    RightHold,
    LeftFoot, // the ankle's place seen from the root
    RightFoot,
    LeftToe, // pointed down, turned outward
    RightToe,
    Count
};

struct Key {
    float frame;
    Vec value;
    bool fromBall = false; // a place relative to the ball instead of the root
};

struct BallPlan {
    int frame = 0;
    float angle = 0;            // from straight ahead to the playing side
    std::optional<float> reach; // from the root; depends on the speed if not given
    float height = 0.16f;       // of its centre; on the ground if not given
    std::optional<Vec> fixed;   // forward, to the side and up from the clip's start, instead of all these
};

/// One clip as it is written in movements.txt.
struct ClipPlan {
    std::string name;
    std::string type = "movement";
    std::vector<std::pair<std::string, std::string>> properties;
    float fromSpeed = 0;
    float toSpeed = 0;
    float turn = 0;          // of the run, to the left
    float face = 0;          // of the body relative to the run at the start, to the left
    float faceEnd = 0;       // the same at the end
    int turnEnd = 0;         // the frame at which the turn is complete; 0 for the last one
    Side firstSwing = Right; // the foot that is in the air at the start
    Side playing = Right;    // the side of the body that plays the ball
    std::vector<int> steps;  // frames at which the body passes over the standing foot; the last ends the clip
    std::vector<std::pair<int, int>> lifted[2]; // frames in which the left or right foot is kept off the ground
    std::vector<std::pair<int, float>> paces;   // speeds to reach at certain frames
    std::optional<BallPlan> ball;
    std::vector<Key> keys[size_t(Part::Count)];

    int LastFrame() const { return steps.back(); }
};

/// The description of all movements.
struct Movements {
    std::vector<GaitStyle> gaits; // from the slowest to the fastest
    std::vector<ClipPlan> clips;

    /// Returns how people run at any speed.
    GaitStyle StyleAt(float speed) const;

    /// Reads movements.txt; its head explains the words. Logs each mistake, and returns nothing if there are any.
    static std::optional<Movements> Read(const std::string& text);
};

} // namespace drevan::clips

#pragma once

#include "animation/AnimationDatabase.h"
#include "data/PlayerAction.h"

#include <algorithm>
#include <vector>

namespace drevan {

/// Where a body wants to go with its next clip, relative to the body.
struct MoveTarget {
    /// The offset leads to the point that the body should face at the end.
    MoveTarget(IntVector3 direction, Gait gait, SFix speedNow, IntVector3 offset);

    IntVector3 direction;
    int64_t endAngle;       ///< of the direction, in 1/10000 rad
    IntVector3 endVelocity; ///< the harder the turn, the slower
    IntVector3 offset;
};

/// Returns the nearest of seven directions: straight ahead, and 45, 90 and 135 degrees to either side.
IntVector3 SnapToReferenceDirection(IntVector3 direction);
/// Returns the nearest of the angles at which clips end.
SFix SnapToNearestAngle(SFix angle);

/// Keys for sorting clips. The lowest key is the best.
namespace SelectionKeys {

/// Compares the directions in which the body moves and faces at the end.
int64_t EndDirection(const HumanoidAnimation& clip, const MoveTarget& target);
int64_t EndVelocity(const HumanoidAnimation& clip, const MoveTarget& target);
/// Compares where the body faces at the end with the point that it should face. Only whole radians count.
int64_t TargetAlignment(const HumanoidAnimation& clip, const MoveTarget& target);
int64_t Foot(const HumanoidAnimation& clip, FootSide side);
int64_t StartDirection(const HumanoidAnimation& clip, IntVector3 direction);
int64_t StartGait(const HumanoidAnimation& clip, Gait gait);
int64_t BumpDirection(const HumanoidAnimation& clip, IntVector3 direction);
/// Prefers the usual clips for an action.
inline int64_t BaseAnim(const HumanoidAnimation& clip) { return !clip.properties.baseAnim; }
/// Prefers clips that end with the ball in the hands.
inline int64_t RetainState(const HumanoidAnimation& clip) { return clip.properties.outgoingRetainState.empty(); }

} // namespace SelectionKeys

/// The clips among which a body chooses, the best first.
class ClipRanking {
public:
    explicit ClipRanking(const AnimationDatabase& database) : database(database) {}

    void Query(const AnimationQuery& query)
    {
        clips.clear();
        database.Query(clips, query);
    }
    void SetOnly(int32_t clip) { clips = {clip}; }

    bool IsEmpty() const { return clips.empty(); }
    const std::vector<int>& Clips() const { return clips; }
    const HumanoidAnimation& First() const { return database.GetAnimation(clips.front()); }

    /// Sorts by the key. Clips with equal keys keep their order, so earlier sorts break ties.
    template <class KeyOf>
    void StableSortByKey(KeyOf keyOf)
    {
        keyed.clear();
        for (const int clip : clips)
            keyed.push_back({keyOf(database.GetAnimation(clip)), static_cast<int32_t>(keyed.size()), clip});
        std::ranges::sort(keyed);
        std::ranges::transform(keyed, clips.begin(), &Keyed::clip);
    }
    void SwapFirstWith(size_t index) { std::swap(clips.front(), clips[index]); }

    /// Keeps the best clip, and of the others only those for which `fits` returns true.
    template <class Fits>
    void KeepLike(Fits fits)
    {
        clips.erase(std::remove_if(clips.begin() + 1, clips.end(),
                                   [&](int clip) { return !fits(database.GetAnimation(clip)); }),
                    clips.end());
    }
    /// Keeps the clips that end in the same sector of speeds and directions as the best one. If not strict, they may
    /// differ by the tolerance in angle and by `levelTolerance` steps in speed.
    void KeepBestDirectionAnims(const MoveTarget& target, PlayerAction action, SFix tolerance, bool strict,
                                int32_t levelTolerance);
    /// Keeps the clips that leave the body facing the same way as the best one; if not strict, within the tolerance.
    void KeepBestDirectionByAngle(const MoveTarget& target, PlayerAction action, SFix tolerance, bool strict);

private:
    struct Keyed {
        int64_t key;
        int32_t place;
        int clip;
        friend auto operator<=>(const Keyed&, const Keyed&) = default;
    };

    const AnimationDatabase& database;
    std::vector<int> clips;
    std::vector<Keyed> keyed;
};

} // namespace drevan

#pragma once

#include "animation/AnimationDatabase.h"
#include "data/PlayerAction.h"

#include <algorithm>
#include <vector>

namespace drevan {

/// Where a body wants to go with its next clip, as seen from the body.
struct MoveTarget {
    /// The offset leads to the point that it shall look at in the end.
    MoveTarget(IntVector3 direction, Gait gait, SFix speedNow, IntVector3 offset);

    IntVector3 direction;
    int64_t endAngle;       ///< of the direction
    IntVector3 endVelocity; ///< who has to turn hard looks for a slower end
    IntVector3 offset;
};

/// The nearest of the directions in which bodies are turned against their way; there is none backward.
IntVector3 SnapToReferenceDirection(IntVector3 direction);
/// The nearest of the angles at which clips end.
SFix SnapToNearestAngle(SFix angle);

/// By what clips are ordered. The lowest key is the best.
namespace SelectionKeys {

int64_t EndDirection(const HumanoidAnimation& clip, const MoveTarget& target);
int64_t EndVelocity(const HumanoidAnimation& clip, const MoveTarget& target);
int64_t TargetAlignment(const HumanoidAnimation& clip, const MoveTarget& target);
int64_t Foot(const HumanoidAnimation& clip, FootSide side);
int64_t StartDirection(const HumanoidAnimation& clip, IntVector3 direction);
int64_t StartGait(const HumanoidAnimation& clip, Gait gait);
int64_t BumpDirection(const HumanoidAnimation& clip, IntVector3 direction);
inline int64_t BaseAnim(const HumanoidAnimation& clip) { return !clip.properties.baseAnim; }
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

    /// Clips with the same key keep their order, so the order before decides among them.
    template <class KeyOf>
    void StableSortByKey(KeyOf keyOf)
    {
        keyed.clear();
        for (const int clip : clips)
            keyed.push_back({keyOf(database.GetAnimation(clip)), static_cast<int32_t>(keyed.size()), clip});
        std::ranges::sort(keyed);
        std::ranges::transform(keyed, clips.begin(), &Keyed::clip);
    }
    void SwapFirstWith(size_t place) { std::swap(clips.front(), clips[place]); }

    /// Keeps the best clip and those that fit to it.
    template <class Fits>
    void KeepLike(Fits fits)
    {
        clips.erase(std::remove_if(clips.begin() + 1, clips.end(),
                                   [&](int clip) { return !fits(database.GetAnimation(clip)); }),
                    clips.end());
    }
    /// Keeps the clips that end in the same class of speeds and directions as the best one. When not strict, they may
    /// be off by an angle and by a step in speed.
    void KeepBestDirectionAnims(const MoveTarget& target, PlayerAction action, SFix tolerance, bool strict,
                                int32_t levelTolerance);
    /// Keeps the clips after which a body is turned as after the best one; not strict, within the tolerance.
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

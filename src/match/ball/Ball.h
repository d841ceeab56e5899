#pragma once

#include "data/PlayerAction.h"
#include "match/Words.h"
#include "math/FixedList.h"
#include "math/IntQuaternion.h"
#include "math/IntVector3.h"
#include "math/Rollback.h"

#include <array>

namespace drevan {

class Match;
class MatchPlayer;
struct SkillActionRecord;

/// An ability's action that hits the next opponent who touches the ball.
struct QueuedBallSkill {
    PlayerIndex player = kNobody;
    int32_t skill = 0;
    int32_t event = 0, action = 0; ///< where the action stands in the ability
};

struct BallState {
    static constexpr int32_t kSteps = 300;
    static constexpr int32_t kWindows = 5; ///< 0.5, 1, 2, 3 and 4 s

    bool recomputeRequested = true;
    IntVector3 position, velocity;
    IntQuaternion spin, rotation; ///< the spin is the turn of one step
    IntVector3 endVelocity;       ///< at the last predicted step
    IntQuaternion endSpin;
    std::array<IntVector3, kSteps> predictedPositions = {}; ///< every 10 ms, from the start of this tick
    bool touchesNet = false;
    PlayerAction lastTouchAction = PlayerAction::None;

    FixedList<IntVector3, 401> pastPositions; ///< one a tick
    std::array<IntVector3, kWindows> averages = {}, sums = {};

    /// Where high balls will come down, with the time of each.
    struct Landing {
        IntVector3 position;
        uint64_t time = 0;
    };
    bool highFlight = false;
    FixedList<Landing, 8> groundPoints;
    bool hadLanding = false; ///< since the last touch

    // Who may touch it
    uint64_t CollisionNeg = 0; ///< until then it meets no body
    int16_t TouchLevel = 0;
    uint64_t TouchLevelEndtime = 0;
    PlayerIndex SetTouchLevelPlayer = kNobody;
    PlayerIndex ThroughKeepPlayer = kNobody;
    uint64_t ThroughKeepTime = 0;
    SFix ModelPower;
    int16_t ModelEffectType = 0;
    PlayerIndex ModelSourcePlayer = kNobody;
    uint64_t ModelPowerEndTime = 0;
    FixedList<QueuedBallSkill, 8> skills;

    bool isFK = false; ///< a free kick with a wall is being taken
};

/// The ball of a match. It knows where it will be for the next three seconds, and everybody else reads that.
class Ball : public Rollback<BallState> {
public:
    static constexpr int64_t kGroundHeight = 1599; ///< of its middle when it lies

    explicit Ball(Match& match) : match(match) {}

    /// One step of its flight, and the look ahead.
    void Process();

    // Where it is and will be
    IntVector3 PredictL(int32_t ms) const;
    IntVector3 CurrentPos() const { return PredictL(0); }
    IntVector3 GetMovementL() const { return state.velocity; }
    const std::array<IntVector3, BallState::kSteps>& Prediction() const { return state.predictedPositions; }
    /// Over the last 0.5, 1, 2, 3 or 4 s, whichever reaches so far back.
    IntVector3 GetAveragePosition(uint32_t ms) const;
    PlayerAction GetBallTouchType() const { return state.lastTouchAction; }
    bool BallTouchesNet() const { return state.touchesNet; }
    /// Where a high ball will come down next; null when none is on its way.
    const IntVector3* NextLanding() const
    {
        return state.groundPoints.empty() ? nullptr : &state.groundPoints.front().position;
    }
    bool HadLanding() const { return state.hadLanding; }

    // Whoever plays it sets the spin first, then touches.
    void Touch(IntVector3 velocity, PlayerAction action, MatchPlayer* player);
    /// Turns about the axes in rad/s, taken over by the weight.
    void SetRotation(SFix x, SFix y, SFix z, SFix weight);
    void SetPosition(IntVector3 position);
    void ResetSituation(IntVector3 groundPoint);

    // Touch rights
    /// Whether the player gets to the ball at all. What abilities have put on it acts, and is used up by the question.
    bool CanTouchBall(MatchPlayer& player, bool withModelPower);
    void SetBallTouchState(int16_t level, const MatchPlayer* player, int32_t ms);
    void SetSpecialTouchLevel(const MatchPlayer& player, int32_t ms);
    void SetCollisionNeg(uint64_t until) { state.CollisionNeg = until; }
    void AddModelPower(const MatchPlayer& player, SFix power, int16_t effectType, int32_t ms);
    void ResetModelPower();
    void TryResetModelPower(const MatchPlayer& player);
    void AddSkill(QueuedBallSkill skill) { state.skills.push_back(skill); }
    void ClearAddSkill() { state.skills.clear(); }
    void SetFreeKick(bool on) { state.isFK = on; }

private:
    Match& match;
};

} // namespace drevan

#pragma once

#include "data/PlayerAction.h"
#include "match/ball/BallFlight.h"
#include "match/Words.h"
#include "math/FixedList.h"
#include "math/Rollback.h"

#include <algorithm>
#include <array>

namespace drevan {

class Match;
class MatchPlayer;

/// An ability's action that hits the next opponent who touches the ball.
struct QueuedBallSkill {
    PlayerIndex player = kNobody;
    int32_t ability = 0;           ///< its number in the match
    int32_t event = 0, action = 0; ///< where the action stands in it
};

struct BallState {
    static constexpr int32_t kSteps = 300;
    static constexpr std::array<uint32_t, 5> kWindows = {50, 100, 200, 300, 400}; ///< ticks of the averages

    BallMotion now; ///< after the step of this tick
    IntQuaternion rotation = IntQuaternion::Identity;
    std::array<IntVector3, kSteps> predictedPositions = {}; ///< every 10 ms, from the start of this tick
    BallMotion end;                                         ///< at the last of them
    bool touchesNet = false;
    PlayerAction lastTouchAction = PlayerAction::None;

    std::array<IntVector3, kWindows.back()> pastPositions = {}; ///< a ring, by the count of ticks
    uint32_t pastCount = 0;
    std::array<IntVector3, kWindows.size()> pastSums = {};

    /// Where a high ball will come down.
    struct Landing {
        IntVector3 position;
        int32_t ms = 0; ///< from the start of this tick
    };
    FixedList<Landing, 4> landings;
    bool endsHigh = false;   ///< the last of the predicted positions belong to a high flight
    bool hadLanding = false; ///< since the last touch

    // Who may touch it
    uint64_t collisionNeg = 0;    ///< until then it meets no body
    uint64_t lastContactTime = 0; ///< when it bounced off one
    int16_t touchLevel = 0;
    uint64_t touchLevelEndtime = 0;
    PlayerIndex setTouchLevelPlayer = kNobody;
    PlayerIndex throughKeepPlayer = kNobody;
    uint64_t throughKeepTime = 0;
    SFix modelPower;
    int16_t modelEffectType = 0;
    PlayerIndex modelSourcePlayer = kNobody;
    uint64_t modelPowerEndTime = 0;
    FixedList<QueuedBallSkill, 8> skills;

    bool isFK = false; ///< a free kick is being taken
};

/// The ball of a match. It knows where it will be for the next three seconds, and everybody else reads that.
class Ball : public Rollback<BallState> {
public:
    explicit Ball(Match& match) : match(match) {}

    /// One step of its flight, and the look ahead.
    void Process();

    // Where it is and will be
    IntVector3 PredictL(int32_t ms) const
    {
        return state.predictedPositions[std::clamp(ms / BallFlight::kStepMs, 0, BallState::kSteps - 1)];
    }
    IntVector3 CurrentPos() const { return PredictL(0); }
    IntVector3 GetMovementL() const { return state.now.velocity; }
    const std::array<IntVector3, BallState::kSteps>& Prediction() const { return state.predictedPositions; }
    /// Over the last 0.5, 1, 2, 3 or 4 s, whichever reaches so far back.
    IntVector3 GetAveragePosition(uint32_t ms) const;
    PlayerAction GetBallTouchType() const { return state.lastTouchAction; }
    bool BallTouchesNet() const { return state.touchesNet; }
    /// Where a high ball will come down next; null when none is on its way.
    const IntVector3* NextLanding() const
    {
        return state.landings.empty() ? nullptr : &state.landings.front().position;
    }
    bool HadLanding() const { return state.hadLanding; }

    // Whoever plays it sets the spin first, then touches.
    void Touch(IntVector3 velocity, PlayerAction action, MatchPlayer* player);
    /// Turns about the axes in rad/s, taken over by the weight.
    void SetRotation(SFix x, SFix y, SFix z, SFix weight);
    /// A touch that keeps it there, without spin, as long as the match has a forced owner.
    void Hold(IntVector3 position, PlayerAction action, MatchPlayer& player);
    /// Puts it there to lie or to fall.
    void SetPosition(IntVector3 position);
    void ResetSituation(IntVector3 groundPoint);

    // Touch rights
    /// Whether the player gets to the ball at all. What abilities have put on it acts, and is used up by the question.
    bool CanTouchBall(MatchPlayer& player, bool withModelPower);
    void SetBallTouchState(int16_t level, const MatchPlayer* player, int32_t ms);
    void SetSpecialTouchLevel(const MatchPlayer& player, int32_t ms);
    uint64_t CollisionNeg() const { return state.collisionNeg; }
    void SetCollisionNeg(uint64_t until) { state.collisionNeg = until; }
    uint64_t LastContactTime() const { return state.lastContactTime; }
    void SetLastContactTime(uint64_t time) { state.lastContactTime = time; }
    void AddModelPower(const MatchPlayer& player, SFix power, int16_t effectType, int32_t ms);
    void ResetModelPower();
    void TryResetModelPower(const MatchPlayer& player);
    void AddSkill(QueuedBallSkill skill)
    {
        if (!state.skills.IsFull()) state.skills.push_back(skill);
    }
    void ClearAddSkill() { state.skills.clear(); }
    bool IsFreeKick() const { return state.isFK; }
    void SetFreeKick(bool on) { state.isFK = on; }

private:
    bool Fly(bool afresh);
    void LookAhead();
    void LookFurther();
    void NoteLanding(int32_t step);
    void NoticeShotOnGoal();
    void Remember(IntVector3 position);
    void ExpireTouchRights();
    void BeTouched(PlayerAction action, MatchPlayer* player);

    bool ResolveQueuedSkills(MatchPlayer& player);
    bool ResolveModelPower(MatchPlayer& player);

    Match& match;
};

} // namespace drevan

#pragma once

#include "data/PlayerAction.h"
#include "match/ball/BallFlight.h"
#include "match/MatchTypes.h"
#include "math/FixedList.h"
#include "math/Rollback.h"

#include <algorithm>
#include <array>

namespace drevan {

class Match;
class MatchPlayer;

/// An ability's action that takes effect on the next opponent who touches the ball.
struct QueuedBallSkill {
    PlayerIndex player = kNobody;
    int32_t ability = 0;           ///< its number in the MatchEventCenter
    int32_t event = 0, action = 0; ///< indices of the event in the ability, and of the action in the event
};

struct BallState {
    static constexpr int32_t kSteps = 300;
    static constexpr std::array<uint32_t, 5> kWindows = {50, 100, 200, 300, 400}; ///< for averages, in ticks

    BallMotion now; ///< after this tick
    IntQuaternion rotation = IntQuaternion::Identity;
    std::array<IntVector3, kSteps> predictedPositions = {}; ///< every 10 ms, from the start of this tick
    BallMotion end;                                         ///< at the last predicted position
    bool touchesNet = false;
    PlayerAction lastTouchAction = PlayerAction::None;

    std::array<IntVector3, kWindows.back()> pastPositions = {}; ///< a ring buffer
    uint32_t pastCount = 0;
    std::array<IntVector3, kWindows.size()> pastSums = {};

    /// Where a high ball will come down.
    struct Landing {
        IntVector3 position;
        int32_t ms = 0; ///< from the start of this tick
    };
    FixedList<Landing, 4> landings;
    bool endsHigh = false; ///< the prediction ends before a high ball has come down
    bool wasHigh = false;  ///< a landing has been predicted since the last touch

    // Touch rights, which abilities grant and take away
    uint64_t collisionNeg = 0;    ///< time until which the ball doesn't bounce off bodies
    uint64_t lastContactTime = 0; ///< time at which it last bounced off a body
    int16_t touchLevel = 0;       ///< the level that opponents need to touch the ball
    uint64_t touchLevelEndtime = 0;
    PlayerIndex setTouchLevelPlayer = kNobody;
    PlayerIndex throughKeepPlayer = kNobody; ///< player whose outfield opponents can't touch the ball for now
    uint64_t throughKeepTime = 0;            ///< when they can touch it again
    SFix modelPower;             ///< from a tactic routine; weakens the next outfield opponent who meets the ball
    int16_t modelEffectType = 0; ///< 2 if modelSourcePlayer then gets past further opponents, too
    PlayerIndex modelSourcePlayer = kNobody;
    uint64_t modelPowerEndTime = 0;
    FixedList<QueuedBallSkill, 8> skills;

    bool isFK = false; ///< from a free kick with a wall until the first touch that isn't a shot
};

/// The ball of a match. Predicts its own path for the next three seconds, which all other parts of the match rely on.
class Ball : public Rollback<BallState> {
public:
    explicit Ball(Match& match) : match(match) {}

    /// Moves the ball by one tick and updates the prediction.
    void Process();

    // Position and prediction
    IntVector3 PredictL(int32_t ms) const
    {
        return state.predictedPositions[std::clamp(ms / BallFlight::kStepMs, 0, BallState::kSteps - 1)];
    }
    IntVector3 CurrentPos() const { return PredictL(0); }
    IntVector3 GetMovementL() const { return state.now.velocity; }
    const std::array<IntVector3, BallState::kSteps>& Prediction() const { return state.predictedPositions; }
    /// Returns the average position over the given time, rounded up to 0.5, 1, 2, 3 or 4 s.
    IntVector3 GetAveragePosition(uint32_t ms) const;
    PlayerAction GetBallTouchType() const { return state.lastTouchAction; }
    bool BallTouchesNet() const { return state.touchesNet; }
    /// Returns where a high ball will come down next; null if no landing is predicted.
    const IntVector3* NextLanding() const
    {
        return state.landings.empty() ? nullptr : &state.landings.front().position;
    }
    bool WasHigh() const { return state.wasHigh; }

    // To kick the ball, call SetRotation first, then Touch.
    void Touch(IntVector3 velocity, PlayerAction action, MatchPlayer* player);
    /// Blends the spin towards the given one, which is in rad/s about each axis. A weight of 1 replaces it.
    void SetRotation(SFix x, SFix y, SFix z, SFix weight);
    /// Touches the ball and keeps it in this place, without spin. It stays there as long as the match has a forced
    /// owner.
    void Hold(IntVector3 position, PlayerAction action, MatchPlayer& player);
    /// Places the ball without any velocity. Above the ground, it will fall.
    void SetPosition(IntVector3 position);
    void ResetSituation(IntVector3 groundPoint);

    // Touch rights
    /// Returns false if an ability makes the ball go through the player. The call also applies the effects of abilities
    /// that are waiting on the ball, and uses them up.
    bool CanTouchBall(MatchPlayer& player, bool withModelPower);
    /// For this time, only players of at least this touch level can touch the ball. The team-mates of `player` and all
    /// goalkeepers count one level higher.
    void SetBallTouchState(int16_t level, const MatchPlayer* player, int32_t ms);
    /// Keeps the player's outfield opponents from touching the ball for this time.
    void SetSpecialTouchLevel(const MatchPlayer& player, int32_t ms);
    uint64_t CollisionNeg() const { return state.collisionNeg; }
    /// Keeps the ball from bouncing off bodies until this time.
    void SetCollisionNeg(uint64_t until) { state.collisionNeg = until; }
    uint64_t LastContactTime() const { return state.lastContactTime; }
    void SetLastContactTime(uint64_t time) { state.lastContactTime = time; }
    /// Gives the ball the power of the player's tactic routine for this time. BallState explains `modelPower` and its
    /// effect types.
    void AddModelPower(const MatchPlayer& player, SFix power, int16_t effectType, int32_t ms);
    void ResetModelPower();
    /// Removes the power if it comes from this player's routine.
    void TryResetModelPower(const MatchPlayer& player);
    void AddSkill(QueuedBallSkill skill)
    {
        if (!state.skills.IsFull()) state.skills.push_back(skill);
    }
    void ClearAddSkill() { state.skills.clear(); }
    bool IsFreeKick() const { return state.isFK; }
    void SetFreeKick(bool on) { state.isFK = on; }

private:
    bool Fly(bool needsNewPrediction);
    /// Predicts the whole path anew.
    void PredictPath();
    /// Moves the prediction on by one step, after a tick in which the ball has followed it.
    void ExtendPrediction();
    void RecordLanding(int32_t step);
    void DetectShotOnGoal();
    void RecordPosition(IntVector3 position);
    void ExpireTouchRights();
    void OnTouch(PlayerAction action, MatchPlayer* player);

    bool ResolveQueuedSkills(MatchPlayer& player);
    bool ResolveModelPower(MatchPlayer& player);

    Match& match;
};

} // namespace drevan

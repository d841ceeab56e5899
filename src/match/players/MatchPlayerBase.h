#pragma once

#include "data/PlayerData.h"
#include "match/ai/ControllerBase.h"
#include "match/bodies/SHumanoidBase.h"
#include "match/skills/SkillEventRecord.h"
#include "match/Words.h"
#include "math/Rollback.h"

namespace drevan {

class Match;

/// How much room a player has and how near his goal is, from 0 to 1; worked out ten times a second.
struct MatchPlayerRangeState {
    SFix PressureAhead, PressureHere; ///< 1 is free
    SFix GoalCloseness;
};

struct MatchPlayerTimedTarget {
    uint64_t time = 0;
    PlayerIndex player = kNobody;
};

struct PlayerState {
    bool IsActive = false; ///< on the pitch
    int32_t userSlot = -1; ///< of the user who steers him
    uint64_t UserPassLockUntil = 0;
    uint64_t LastTouchTime = 0, LastControlTime = 0;
    TouchIntent LastTouchIntent = TouchIntent::None;
    PlayerAction LastTouchAction = PlayerAction::None;
    FixedList<IntVector3, 64> Trail; ///< where he was, once a second; the newest last
    int32_t ReactionDelay = 0;       ///< ms for which he still sees the ball displaced
    IntVector3 BallPerceptionOffset;
    uint64_t CrossRunUntil = 0, HeaderRunUntil = 0, TargetRoleUntil = 0;
    IntVector3 TeamAiTarget;
    bool DecisionRequested = false;

    // Footballers only. Reach times are ms ahead.
    PlayerIndex MarkTargetIndex = kNobody;
    int32_t homeSlot = 0;      ///< of the formation; his number's, unless he has taken over the goal
    int32_t formationSlot = 0; ///< the one that he fills now
    MatchPlayerTimedTarget LastContest;
    bool HasBallInReach = false, IsFasterThanOpponents = false, HasSoleBallReach = false;
    int32_t PossessionTime = 0;
    uint64_t LastInReachTime = 0;
    uint32_t BallReachTime = 1000, BallAtReachTime = 1000, PreviousBallReachTime = 1000, ArrivalTime = 1000;
    int32_t ReachLock = 0;
    bool BallContactFlag = false;
    MatchPlayerRangeState RangeState;
    uint64_t SendOffTime = 0, InjuryLeaveTime = 0;
    bool IsDribbling = false;
    uint64_t LastShotTime = 0;
    int32_t PitchArea = 0;
    SFix ReceiveFactorBase = -1;
    bool HandContactAllowed = false, SpecialAnimFlag = false;
    bool IsPassTarget = false;
    SFix ContestBonus;

    // What abilities give him. Times of special moves are in playing time.
    int32_t EffectsTickCountdown = 3;
    SpecialMove specialMove = SpecialMove::None;
    uint64_t SpecialMoveUntil = 0;
    int32_t SpecialMoveValue = 0; ///< the charge that his kicks have, in ms of a held button
    uint64_t SpecialMoveValueUntil = 0;
    drevan::SpecialMoveAim SpecialMoveAim = drevan::SpecialMoveAim::None;
    int32_t SpecialMoveAimParam = 0;
    std::array<SFix, 7> SpecialKickStats = {};
    uint64_t SkillCooldownUntil = 0;
    int16_t TouchLevel = 0;
    uint64_t TouchLevelUntil = 0, PierceUntil = 0;
    SFix StaminaRecoveryAmount;
    uint64_t StaminaRecoveryTime = 0;
    SFix ModelPower;
    uint64_t ModelPowerUntil = 0;
    FixedList<SkillEventRecord, 8> SkillEventRecords;
};

/// A person on the pitch: somebody with a body and a mind.
class MatchPlayerBase : public Rollback<PlayerState> {
public:
    MatchPlayerBase(Match& match, PlayerIndex index, PlayerData& data);
    virtual ~MatchPlayerBase() = default;

    PlayerIndex GetPlayerIndex() const { return index; }
    PlayerData& GetPlayerData() const { return data; }
    Match& GetMatch() const { return match; }
    bool IsActive() const { return state.IsActive; }

    virtual SHumanoidBase& Body() = 0;
    virtual ControllerBase& Controller() = 0;
    const SHumanoidBase& Body() const { return const_cast<MatchPlayerBase*>(this)->Body(); }
    const ControllerBase& Controller() const { return const_cast<MatchPlayerBase*>(this)->Controller(); }

    virtual void Tick() = 0;
    virtual void ResetSituation(IntVector3 pointToFace);
    virtual void LeavePitch();
    void Think(ActionCandidateList& list);

    // The body
    IntVector3 Position() const { return Body().Position(); }
    IntVector3 Velocity() const { return Body().Velocity(); }
    IntVector3 FacingDirection() const { return Body().FacingDirection(); }
    IntVector3 SnappedMoveDirection() const { return Body().Motion().snappedDirection; }
    SFix SnappedMoveAngle() const { return Body().Motion().snappedRelativeAngle; }
    const AnimationPlan& CurrentPlan() const { return Body().CurrentPlan(); }
    PlayerAction CurrentAction() const { return Body().CurrentAction(); }
    Gait CurrentGait() const { return Body().Motion().gait; }
    SFix GaitSpeed() const;          ///< m/s, of the class
    int64_t GaitBucketSpeed() const; ///< 0.1 mm/s, of the class
    void PlaceAt(IntVector3 position, IntVector3 pointToFace) { Body().PlaceAt(position, pointToFace); }
    void Translate(IntVector3 offset) { Body().Translate(offset); }
    void RequestTrip(IntVector3 direction, int32_t level) { Body().RequestTrip(direction, level); }

    // Speed
    virtual SFix SpeedFactor() const;
    SFix TopSpeed() const;       ///< m/s
    int64_t TopSpeedInt() const; ///< 0.1 mm/s

    // Attributes and stamina
    /// As the simulation uses it. The offset is added to the stamina by which it weakens.
    virtual SFix GetStat(PlayerStat stat, SFix staminaOffset = 0, bool raw = false) const;
    SFix Stamina() const { return data.FatigueFactorInv; }
    SFix MaxStamina() const { return data.FatigueFactorInvMax; }
    SFix StaminaPercent() const { return Stamina() * 100; }
    /// Gives the change that was applied.
    SFix ChangeStamina(SFix delta);

    // Touches. Recency is 1 at the touch and 0 after the window.
    uint64_t LastTouchTime() const { return state.LastTouchTime; }
    uint64_t LastControlTime() const { return state.LastControlTime; }
    TouchIntent LastTouchIntent() const { return state.LastTouchIntent; }
    PlayerAction LastTouchAction() const { return state.LastTouchAction; }
    SFix TouchRecency(int32_t windowMs, bool useControlTime, uint64_t at = 0) const;
    int64_t TouchRecencyInt(int32_t windowMs, uint64_t at) const;

    // What others ask of him
    bool UserSlotControlled() const { return state.userSlot >= 0; }
    bool IsCrossRunning() const;
    uint64_t CrossRunUntil() const { return state.CrossRunUntil; }
    uint64_t HeaderRunUntil() const { return state.HeaderRunUntil; }
    uint64_t TargetRoleUntil() const { return state.TargetRoleUntil; }
    void SetCrossRunUntil(uint64_t time) { state.CrossRunUntil = time; }
    void SetHeaderRunUntil(uint64_t time) { state.HeaderRunUntil = time; }
    void SetTargetRoleUntil(uint64_t time) { state.TargetRoleUntil = time; }
    IntVector3 TeamAiTarget() const { return state.TeamAiTarget; }
    void SetTeamAiTarget(IntVector3 target) { state.TeamAiTarget = target; }
    int32_t ReactionDelay() const { return state.ReactionDelay; }
    IntVector3 BallPerceptionOffset() const { return state.BallPerceptionOffset; }
    bool DecisionRequested() const { return state.DecisionRequested; }
    void SetDecisionRequested(bool on) { state.DecisionRequested = on; }

protected:
    Match& match;
    const PlayerIndex index;
    PlayerData& data;
};

} // namespace drevan

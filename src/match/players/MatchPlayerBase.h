#pragma once

#include "data/PlayerData.h"
#include "match/ai/ControllerBase.h"
#include "match/bodies/SHumanoidBase.h"
#include "match/MatchTypes.h"
#include "match/skills/SkillEventRecord.h"
#include "math/Rollback.h"

namespace drevan {

class Match;

/// How much space a player has and how close he is to the opponents' goal, from 0 to 1. Updated ten times a second.
struct MatchPlayerRangeState {
    SFix spaceAhead, spaceHere; ///< 1 if nobody presses him
    SFix goalCloseness;
};

struct MatchPlayerTimedTarget {
    uint64_t time = 0;
    PlayerIndex player = kNobody;
};

struct PlayerState {
    bool isActive = false;          ///< on the pitch
    int32_t userSlot = -1;          ///< the control slot of the player's user; -1 if the computer plays him
    uint64_t userPassLockUntil = 0; ///< until then the user's button for through balls is ignored
    uint64_t lastTouchTime = 0;
    uint64_t lastControlTime = 0; ///< of the last touch that was meant to keep the ball
    TouchIntent lastTouchIntent = TouchIntent::None;
    PlayerAction lastTouchAction = PlayerAction::None;
    FixedList<IntVector3, 64> trail; ///< the player's position once a second, the newest last
    int32_t reactionDelay = 0;       ///< ms for which `ballPerceptionOffset` still misleads the player
    IntVector3 ballPerceptionOffset;
    uint64_t crossRunUntil = 0;     ///< end of a forward run
    uint64_t headerRunUntil = 0;    ///< end of a run to head a cross
    uint64_t targetRoleUntil = 0;   ///< end of the order to win the ball
    IntVector3 teamAiTarget;        ///< where the player should head a cross
    bool decisionRequested = false; ///< nothing reads it yet

    // Footballers only. Reach times are in ms from now.
    PlayerIndex markTargetIndex = kNobody;
    int32_t homeSlot = 0;               ///< place in the formation; only changes if a goalkeeper is sent off
    int32_t formationSlot = 0;          ///< the place that the player covers at the moment
    MatchPlayerTimedTarget lastContest; ///< the last opponent who could have injured him
    bool hasBallInReach = false, isFasterThanOpponents = false, hasSoleBallReach = false;
    int32_t possessionTime = 0;
    uint64_t lastInReachTime = 0;
    uint32_t ballReachTime = 1000;   ///< when the player can control the ball
    uint32_t ballAtReachTime = 1000; ///< when he can challenge for it
    uint32_t previousBallReachTime = 1000;
    uint32_t arrivalTime = 1000;  ///< when he gets to the place where he can control it
    int32_t reachLock = 0;        ///< when his present run meets the ball; 0 if it doesn't go there
    bool ballContactFlag = false; ///< he touches the ball in this tick without a clip for it
    MatchPlayerRangeState rangeState;
    uint64_t sendOffTime = 0, injuryLeaveTime = 0;
    bool isDribbling = false;
    uint64_t lastShotTime = 0;
    int32_t pitchArea = 0;
    SFix receiveFactorBase = -1;     ///< ReceiveFactor() of the current duel; -1 until it has been drawn
    bool handContactAllowed = false; ///< misleading: see HandContactAllowed()
    bool specialAnimFlag = false;    ///< he stumbles or falls
    bool isPassTarget = false;
    SFix contestBonus; ///< makes him fall more easily in the next collision, or less if it is negative

    // Effects of abilities. Special moves, the cooldown and the records are timed in playing time, the rest in SimTime.
    int32_t effectsTickCountdown = 3; ///< ticks until buffs and links are updated again
    SpecialMove specialMove = SpecialMove::None;
    uint64_t specialMoveUntil = 0;
    int32_t specialMoveValue = 0; ///< charge of the player's kicks, in ms of a held button
    uint64_t specialMoveValueUntil = 0;
    SpecialMoveAim specialMoveAim = SpecialMoveAim::None; ///< nothing reads the aim and its parameter yet
    int32_t specialMoveAimParam = 0;
    /// The attributes with the numbers 49 to 54, SpecialShotAngle to SpecialPassHeight, from index 1 on. Nothing reads
    /// them yet.
    std::array<SFix, 7> specialKickStats = {};
    uint64_t skillCooldownUntil = 0;
    int16_t touchLevel = 0; ///< he can't touch balls and opponents of a higher level
    uint64_t touchLevelUntil = 0;
    uint64_t pierceUntil = 0; ///< until then he gets past all outfield opponents
    SFix staminaRecoveryAmount;
    uint64_t staminaRecoveryTime = 0;
    SFix modelPower; ///< costs the next opponent who touches him or his ball stamina
    uint64_t modelPowerUntil = 0;
    FixedList<SkillEventRecord, 8> skillEventRecords; ///< no ability adds any yet
};

/// A person on the pitch, with a body that moves and a controller that decides.
class MatchPlayerBase : public Rollback<PlayerState> {
public:
    MatchPlayerBase(Match& match, PlayerIndex index, PlayerData& data);
    virtual ~MatchPlayerBase() = default;

    PlayerIndex GetPlayerIndex() const { return index; }
    PlayerData& GetPlayerData() const { return data; }
    Match& GetMatch() const { return match; }
    bool IsActive() const { return state.isActive; }

    virtual SHumanoidBase& Body() = 0;
    virtual ControllerBase& Controller() = 0;
    const SHumanoidBase& Body() const { return const_cast<MatchPlayerBase*>(this)->Body(); }
    const ControllerBase& Controller() const { return const_cast<MatchPlayerBase*>(this)->Controller(); }

    virtual void Tick() = 0;
    virtual void ResetSituation(IntVector3 pointToFace);
    virtual void LeavePitch() { state.isActive = false; }
    void Think(ActionCandidateList& list);

    // The body
    IntVector3 Position() const { return Body().Position(); }
    IntVector3 Velocity() const { return Body().Velocity(); }
    IntVector3 PositionIn(int32_t ms) const { return Body().PositionIn(ms); }
    IntVector3 FacingDirection() const { return Body().FacingDirection(); }
    // Where the body faces, and the angle from its direction of movement to there, both rounded (see MotionState)
    IntVector3 SnappedMoveDirection() const { return Body().Motion().snappedDirection; }
    SFix SnappedMoveAngle() const { return Body().Motion().snappedRelativeAngle; }
    const AnimationPlan& CurrentPlan() const { return Body().CurrentPlan(); }
    PlayerAction CurrentAction() const { return Body().CurrentAction(); }
    Gait CurrentGait() const { return Body().Motion().gait; }
    SFix GaitSpeed() const;          ///< m/s, the standard speed of the gait
    int64_t GaitBucketSpeed() const; ///< 0.1 mm/s, the standard speed of the gait
    void PlaceAt(IntVector3 position, IntVector3 pointToFace) { Body().PlaceAt(position, pointToFace); }
    void Translate(IntVector3 offset) { Body().Translate(offset); }
    void RequestTrip(IntVector3 direction, int32_t level) { Body().RequestTrip(direction, level); }

    // Speed
    virtual SFix SpeedFactor() const;
    SFix TopSpeed() const;       ///< m/s
    int64_t TopSpeedInt() const; ///< 0.1 mm/s

    // Attributes and stamina
    /// Returns an attribute as it applies in the match: adjusted for stamina and difficulty, unless `raw` is set.
    /// `staminaOffset` is added to the stamina first.
    virtual SFix GetStat(PlayerStat stat, SFix staminaOffset = 0, bool raw = false) const;
    SFix Stamina() const { return data.FatigueFactorInv; }
    SFix MaxStamina() const { return data.FatigueFactorInvMax; }
    SFix StaminaPercent() const { return Stamina() * 100; }
    /// Returns by how much the stamina has changed.
    SFix ChangeStamina(SFix delta);

    // Touches. Recency falls from 1 at the touch to 0 at the end of the window.
    uint64_t LastTouchTime() const { return state.lastTouchTime; }
    uint64_t LastControlTime() const { return state.lastControlTime; }
    TouchIntent LastTouchIntent() const { return state.lastTouchIntent; }
    PlayerAction LastTouchAction() const { return state.lastTouchAction; }
    SFix TouchRecency(int32_t windowMs, bool useControlTime, uint64_t at = 0) const;
    int64_t TouchRecencyInt(int32_t windowMs, uint64_t at) const;

    // Control by users and by the team
    bool UserSlotControlled() const { return state.userSlot >= 0; }
    /// Returns whether the player is on a forward run.
    bool IsCrossRunning() const;
    uint64_t CrossRunUntil() const { return state.crossRunUntil; }
    uint64_t HeaderRunUntil() const { return state.headerRunUntil; }
    uint64_t TargetRoleUntil() const { return state.targetRoleUntil; }
    void SetCrossRunUntil(uint64_t time) { state.crossRunUntil = time; }
    void SetHeaderRunUntil(uint64_t time) { state.headerRunUntil = time; }
    void SetTargetRoleUntil(uint64_t time) { state.targetRoleUntil = time; }
    IntVector3 TeamAiTarget() const { return state.teamAiTarget; }
    void SetTeamAiTarget(IntVector3 target) { state.teamAiTarget = target; }
    int32_t ReactionDelay() const { return state.reactionDelay; }
    IntVector3 BallPerceptionOffset() const { return state.ballPerceptionOffset; }
    bool DecisionRequested() const { return state.decisionRequested; }
    void SetDecisionRequested(bool on) { state.decisionRequested = on; }

protected:
    Match& match;
    const PlayerIndex index;
    PlayerData& data;
};

/// Returns the person's index, or kNobody for null.
inline PlayerIndex IndexOf(const MatchPlayerBase* person) { return person ? person->GetPlayerIndex() : kNobody; }

} // namespace drevan

#pragma once

#include "data/FormationEntry.h"
#include "match/ai/AiController.h"
#include "match/bodies/SHumanoid.h"
#include "match/players/MatchPlayerBase.h"
#include "match/players/PlayerEffects.h"
#include "match/skills/EventSkill.h"

#include <deque>

namespace drevan {

class MatchTeam;

/// A footballer.
class MatchPlayer : public MatchPlayerBase {
public:
    MatchPlayer(MatchTeam& team, PlayerIndex index, PlayerData& data);

    /// Visits every state of the player that a rollback restores. With several players, their matching states are
    /// visited together.
    template <class Visit, class... Players>
    static void ForEachState(Visit&& visit, Players&... players);

    /// Prepares the player for the first tick: his position, the bonuses of the formation, and his abilities.
    void Init();
    void Tick() override;
    void ResetSituation(IntVector3 pointToFace) override;
    /// Undoes what the match has done to the player so far, before a recorded scene begins.
    void ResetForRecording();
    void LeavePitch() override;

    using MatchPlayerBase::Body, MatchPlayerBase::Controller;
    SHumanoid& Body() override { return body; }
    ControllerBase& Controller() override;
    const SHumanoid& Humanoid() const { return body; }
    AiController& GetAiController() { return ai; }
    /// Gives the user in that slot control of the player; -1 returns the player to the computer.
    void SetUserController(int32_t slot);

    // Team and formation. GetFormationEntry() returns the entry of the home slot, OwnFormationEntry() that of the
    // slot that the player covers now.
    MatchTeam& GetTeam() const { return team; }
    int32_t TeamIndex() const;
    const FormationEntry& GetFormationEntry() const;
    const FormationEntry& OwnFormationEntry() const;
    int32_t HomeSlotNumber() const { return state.homeSlot; }
    int32_t FormationSlotNumber() const { return state.formationSlot; }
    void SetFormationSlot(int32_t slot) { state.formationSlot = slot; }
    bool IsGoalkeeper() const { return GetFormationEntry().role == PlayerRole::GK; }
    PlayerIndex MarkTargetIndex() const { return state.markTargetIndex; }
    void SetMarkTargetIndex(PlayerIndex player) { state.markTargetIndex = player; }
    bool IsInOwnPenaltyArea() const;
    int32_t PitchArea() const { return state.pitchArea; }
    /// Returns the player's average speed over the last seconds, in 0.1 mm/s.
    int64_t RecentAverageSpeed(int32_t seconds) const;
    /// Returns whether a red card or a bad injury makes the player leave the pitch now. Such ticks are never predicted.
    bool IsDueToLeave() const { return IsSentOff() || MustBeReplaced(); }

    // Reach
    void UpdateBallReach();
    bool HasBallInReach() const { return state.hasBallInReach; }
    bool HasSoleBallReach() const { return state.hasSoleBallReach; }
    bool IsFasterThanOpponents() const { return state.isFasterThanOpponents; }
    // Times in ms from now; PlayerState explains how they differ.
    uint32_t BallReachTime() const { return state.ballReachTime; }
    uint32_t BallAtReachTime() const { return state.ballAtReachTime; }
    uint32_t PreviousBallReachTime() const { return state.previousBallReachTime; }
    uint32_t ArrivalTime() const { return state.arrivalTime; }
    /// Returns when the player will control the ball: not before the time at which his present run meets it.
    int64_t EffectiveBallReachTime() const;
    /// Stores when the player's present run meets the ball, in ms from now; 0 if it doesn't go there.
    void SetReachLock(int32_t ms) { state.reachLock = ms; }
    bool IsHighBallAtReach() const;
    int32_t PossessionTime() const { return state.possessionTime; }
    /// Returns whether the player can challenge for the ball long before he can control it. With `useTeamRatio`, also
    /// true if the opponents get to the ball first.
    bool IsLateForBall(bool useTeamRatio) const;
    /// Updates how much space the player has.
    void UpdateRangeState();
    const MatchPlayerRangeState& RangeState() const { return state.rangeState; }

    // Touches
    void RegisterTouch(const AnimationPlan* plan, TouchIntent intent);
    bool BallContactFlag() const { return state.ballContactFlag; }
    void SetBallContactFlag(bool on) { state.ballContactFlag = on; }
    /// In spite of its name, true while the ball passes through the player's arms, because he has to miss it.
    bool HandContactAllowed() const { return state.handContactAllowed; }
    void SetHandContactAllowed(bool on) { state.handContactAllowed = on; }
    bool SpecialAnimFlag() const { return state.specialAnimFlag; }
    void SetSpecialAnimFlag(bool on) { state.specialAnimFlag = on; }
    bool IsAnimTouchPending() const { return body.IsBeforeBallContact(); }
    bool IsHeaderAnim() const;
    bool IsPassTarget() const { return state.isPassTarget; }
    void SetPassTarget(bool on) { state.isPassTarget = on; }
    /// Makes the player hold the ball for a throw-in.
    void StartIdleAnim() { body.StartBallHoldIdle(); }
    /// Makes the player misjudge the ball's position by the offset until he has had time to react.
    void StartBallPerceptionOffset(IntVector3 offset);

    // Attributes and stamina
    SFix SpeedFactor() const override;
    SFix GetStat(PlayerStat stat, SFix staminaOffset = 0, bool raw = false) const override;
    /// Returns the attribute with that ID in the tables of attributes.
    SFix GetPropertyValue(int32_t property, bool raw) const;
    /// Returns how much an opponent hampers the player's header, from 0 to 1; -1 if nobody contests it. The first call
    /// draws the result for both of them.
    SFix ReceiveFactor();
    /// Sets the result of ReceiveFactor(); -1 makes its next call draw a new one.
    void SetReceiveFactorBase(SFix factor) { state.receiveFactorBase = factor; }
    /// Returns the player's advantage over the nearest opponent in the air; 1 if nobody contests the ball. With
    /// `needHeader`, the opponent also has to be heading it.
    SFix StrengthDuelFactor(bool needHeader);
    /// Returns how fast the player's body plays its clips: 1 if he is agile or the goalkeeper, otherwise less.
    SFix AgilityFactor() const;
    SFix InverseAgilityFactor() const { return 1 / AgilityFactor(); }
    /// Returns how alert the player is while the computer plays him: less if he is tired or the difficulty is low.
    SFix StaminaFactor() const;
    /// Returns the factor on the stamina that running and playing the ball cost the player.
    SFix StaminaDrainFactor() const;
    /// Returns the change of stamina for a tick of open play in which the player covers that distance.
    SFix StaminaChange(int64_t distance) const;
    int64_t NearestOpponentDistance() const;

    // Contests
    /// Makes the player fall after a clash. Returns 0 if he couldn't get injured, 2 for a bad injury, otherwise 1.
    int32_t ResolveContest(IntVector3 direction, int32_t level, MatchPlayer& opponent);
    /// Lets abilities react to a collision with an opponent.
    void OnBodyCollision(MatchPlayer& other);
    /// How much more easily the player falls in the next collision; negative if he falls less easily.
    SFix ContestBonus() const { return state.contestBonus; }
    void SetContestBonus(SFix bonus) { state.contestBonus = bonus; }
    void GiveYellowCard(uint64_t sendOffTime);
    void GiveRedCard(uint64_t leaveTime);

    // Statistics of the player and his team
    void RecordPass();
    void RecordPassSuccess();
    void RecordSteal();
    void RecordShot();
    void RecordAssist();
    // Further statistics of the player
    void RecordSave();
    void RecordShotOnGoal();
    void RecordGoal();
    void SetDribbling(bool on);
    void DribbleSucceeded();
    /// Counts the last shot as one on goal, for the team as well, if it is less than 2 s old.
    void ConfirmShotOnGoal();

    // Abilities
    std::deque<PlayerSkill>& Skills() { return skills; }
    std::deque<PlayerTechnique>& Techniques() { return techniques; }
    const std::deque<PlayerSkill>& Skills() const { return skills; }
    const std::deque<PlayerTechnique>& Techniques() const { return techniques; }
    PlayerEffects& Effects() { return effects; }
    const PlayerEffects& Effects() const { return effects; }
    bool IsSkillAvailable(SkillInputKind input) const;
    ButtonFunction ActiveSkillButton() const;
    /// Allows the player the special move that an ability's action names, for `ms`; null takes it away.
    void SetSpecialMove(const SkillActionRecord* action, uint64_t ms);
    SpecialMove ActiveSpecialMove() const;
    /// Returns the charge that an ability gives to the player's kicks, in ms of a held button; 0 if there is none.
    int32_t SpecialMoveValue() const;
    void SetSpecialMoveValue(int32_t value, uint64_t ms);
    SpecialMoveAim GetSpecialMoveAim() const { return state.specialMoveAim; }
    int32_t SpecialMoveAimParam() const { return state.specialMoveAimParam; }
    // PlayerState explains the slots.
    void SetSpecialKickStat(int32_t slot, SFix value) { state.specialKickStats[slot] = value; }
    SFix SpecialKickStat(int32_t slot) const { return state.specialKickStats[slot]; }
    uint64_t SkillCooldownUntil() const { return state.skillCooldownUntil; }
    /// Keeps the user from starting the player's abilities for that time. Has no effect while an earlier call does so.
    void ExtendSkillCooldown(uint64_t ms);
    /// Activates the technique with this ID if the player has it and its cooldown is over.
    void TriggerTechnique(int32_t id);
    // These let abilities react to a special move, and to an opponent who is caught by a link.
    void OnAnimStart(SpecialMove move);
    void OnAnimEnd(SpecialMove move);
    void OnAnimTouch(SpecialMove move);
    void OnLineCollision(MatchPlayer& other);
    /// Returns the touch level with which the player meets a ball or an opponent of the given level. If his own level
    /// is lower, he can't touch them; -1 means that an ability pierces him.
    int16_t ResolveTouchLevel(int16_t incoming, MatchPlayer* giver);
    int16_t TouchLevel() const { return state.touchLevel; }
    void SetTouchLevel(int16_t level, int32_t ms);
    /// Lets the player get past outfield opponents for that time.
    void SetPierceUntil(int32_t ms);
    /// Gives the player the power of a tactic routine for that time (see PlayerState::modelPower).
    void SetModelPower(SFix power, uint64_t ms);
    void ClearModelPower();
    /// Restores stamina 30 ms later, together with any other amounts that come until then. In percentage points.
    void QueueStaminaRecovery(SFix amount);
    FixedList<SkillEventRecord, 8>& SkillEventRecords() { return state.skillEventRecords; }
    /// Returns the active record with the lowest priority number, for one action or for any; null if there is none.
    const SkillEventRecord* ActiveSkillEventRecord(PlayerAction action = PlayerAction::None) const;
    std::vector<int32_t> TechniqueIds() const;

private:
    // The steps of a tick
    void RecoverQueuedStamina();
    void CountDownReactions();
    int32_t DeviceForAi() const;
    void ExtendTrail();
    void UpdatePossessionTime();
    void TickAbilities();
    void EndSpecialRoles();
    void ExpireRights();

    // Leaving the pitch
    bool IsSentOff() const;
    bool MustBeReplaced() const;
    void SendOff();
    void HandOverGoal();

    // Reach
    void SetReachTimes(uint32_t ms);
    uint32_t RoughReachTime() const;
    uint32_t ReactionToBall() const;
    void ScanBallReach();
    bool IsCaughtOut() const;
    void UpdateReachFlags();

    // Contests
    int32_t TryInjure(MatchPlayer& opponent);
    MatchPlayer* NearestOpponent() const;
    MatchPlayer* DuelOpponent(bool needHeader) const;
    SFix BoxHandicap() const;

    void BuildAbilities();
    void Raise(SkillTrigger trigger);

    MatchTeam& team;
    SHumanoid body;
    AiController ai;
    PlayerEffects effects;
    std::deque<PlayerSkill> skills;
    std::deque<PlayerTechnique> techniques;
};

template <class Visit, class... Players>
void MatchPlayer::ForEachState(Visit&& visit, Players&... players)
{
    visit("player", players...);
    visit("data", players.GetPlayerData()...);
    visit("body", players.body...);
    visit("AI", players.ai...);
    visit("effects", players.effects...);
    for (size_t i = 0; i < std::min({players.skills.size()...}); ++i)
        visit("skill", players.skills[i]...);
    for (size_t i = 0; i < std::min({players.techniques.size()...}); ++i)
        visit("technique", players.techniques[i]...);
}

} // namespace drevan

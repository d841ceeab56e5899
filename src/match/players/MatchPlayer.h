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

    /// Hands over this player's part of what a rollback brings back, of one match or of several side by side.
    template <class Visit, class... Players>
    static void ForEachState(Visit&& visit, Players&... players);

    /// Makes him ready for the first tick: his place, his formation's gifts, his abilities.
    void Init();
    void Tick() override;
    void ResetSituation(IntVector3 pointToFace) override;
    void ResetForRecording();
    void LeavePitch() override;

    using MatchPlayerBase::Body, MatchPlayerBase::Controller;
    SHumanoid& Body() override { return body; }
    ControllerBase& Controller() override;
    const SHumanoid& Humanoid() const { return body; }
    AiController& GetAiController() { return ai; }
    /// Lets the user of that slot steer him; -1 gives him back to the computer.
    void SetUserController(int32_t slot);

    // His side. The formation entry is that of his number, the own one that of the slot which he fills now.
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
    /// 0.1 mm/s over the last seconds.
    int64_t RecentAverageSpeed(int32_t seconds) const;
    /// The time has come for a man with a red card or a bad injury to go. No tick in which that is so is predicted.
    bool IsDueToLeave() const { return IsSentOff() || MustBeReplaced(); }

    // Reach
    void UpdateBallReach();
    bool HasBallInReach() const { return state.hasBallInReach; }
    bool HasSoleBallReach() const { return state.hasSoleBallReach; }
    bool IsFasterThanOpponents() const { return state.isFasterThanOpponents; }
    uint32_t BallReachTime() const { return state.ballReachTime; }
    uint32_t BallAtReachTime() const { return state.ballAtReachTime; }
    uint32_t PreviousBallReachTime() const { return state.previousBallReachTime; }
    uint32_t ArrivalTime() const { return state.arrivalTime; }
    int64_t EffectiveBallReachTime() const;
    void SetReachLock(int32_t ms) { state.reachLock = ms; }
    bool IsHighBallAtReach() const;
    int32_t PossessionTime() const { return state.possessionTime; }
    bool IsLateForBall(bool useTeamRatio) const;
    /// Finds out how much room he has.
    void UpdateRangeState();
    const MatchPlayerRangeState& RangeState() const { return state.rangeState; }

    // Touches
    void RegisterTouch(const AnimationPlan* plan, TouchIntent intent);
    bool BallContactFlag() const { return state.ballContactFlag; }
    void SetBallContactFlag(bool on) { state.ballContactFlag = on; }
    bool HandContactAllowed() const { return state.handContactAllowed; }
    void SetHandContactAllowed(bool on) { state.handContactAllowed = on; }
    bool SpecialAnimFlag() const { return state.specialAnimFlag; }
    void SetSpecialAnimFlag(bool on) { state.specialAnimFlag = on; }
    bool IsAnimTouchPending() const { return body.IsBeforeBallContact(); }
    bool IsHeaderAnim() const;
    bool IsPassTarget() const { return state.isPassTarget; }
    void SetPassTarget(bool on) { state.isPassTarget = on; }
    /// Holds the ball for a throw-in.
    void StartIdleAnim() { body.StartBallHoldIdle(); }
    void StartBallPerceptionOffset(IntVector3 offset);

    // How well he does what
    SFix SpeedFactor() const override;
    SFix GetStat(PlayerStat stat, SFix staminaOffset = 0, bool raw = false) const override;
    SFix GetPropertyValue(int32_t property, bool raw) const;
    SFix ReceiveFactor();
    void SetReceiveFactorBase(SFix factor) { state.receiveFactorBase = factor; }
    SFix StrengthDuelFactor(bool needHeader);
    SFix AgilityFactor() const;
    SFix InverseAgilityFactor() const { return 1 / AgilityFactor(); }
    SFix StaminaFactor() const;
    SFix StaminaDrainFactor() const;
    /// What a tick of open play in which he covers that way does to his stamina.
    SFix StaminaChange(int64_t distance) const;
    int64_t NearestOpponentDistance() const;

    // Contests
    /// Brings him down. 0 without an injury roll, 2 when he is badly hurt.
    int32_t ResolveContest(IntVector3 direction, int32_t level, MatchPlayer& opponent);
    void OnBodyCollision(MatchPlayer& other);
    SFix ContestBonus() const { return state.contestBonus; }
    void SetContestBonus(SFix bonus) { state.contestBonus = bonus; }
    void GiveYellowCard(uint64_t sendOffTime);
    void GiveRedCard(uint64_t leaveTime);

    // Statistics, also those of his side
    void RecordPass();
    void RecordPassSuccess();
    void RecordSteal();
    void RecordShot();
    void RecordAssist();
    // Only his own
    void RecordSave();
    void RecordShotOnGoal();
    void RecordGoal();
    void SetDribbling(bool on);
    void DribbleSucceeded();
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
    void SetSpecialMove(const SkillActionRecord* action, uint64_t ms);
    SpecialMove ActiveSpecialMove() const;
    /// The charge that an ability gives his kicks, in ms of a held button; 0 for none.
    int32_t SpecialMoveValue() const;
    void SetSpecialMoveValue(int32_t value, uint64_t ms);
    SpecialMoveAim GetSpecialMoveAim() const { return state.specialMoveAim; }
    int32_t SpecialMoveAimParam() const { return state.specialMoveAimParam; }
    void SetSpecialKickStat(int32_t slot, SFix value) { state.specialKickStats[slot] = value; }
    SFix SpecialKickStat(int32_t slot) const { return state.specialKickStats[slot]; }
    uint64_t SkillCooldownUntil() const { return state.skillCooldownUntil; }
    void ExtendSkillCooldown(uint64_t ms);
    void TriggerTechnique(int32_t id);
    void OnAnimStart(SpecialMove move);
    void OnAnimEnd(SpecialMove move);
    void OnAnimTouch(SpecialMove move);
    void OnLineCollision(MatchPlayer& other);
    /// The touch level with which he meets a ball that the giver has given one; -1 when it goes through him.
    int16_t ResolveTouchLevel(int16_t incoming, MatchPlayer* giver);
    int16_t TouchLevel() const { return state.touchLevel; }
    void SetTouchLevel(int16_t level, int32_t ms);
    void SetPierceUntil(int32_t ms);
    void SetModelPower(SFix power, uint64_t ms);
    void ClearModelPower();
    void QueueStaminaRecovery(SFix amount);
    FixedList<SkillEventRecord, 8>& SkillEventRecords() { return state.skillEventRecords; }
    /// The record with the lowest priority that is active, for one action or for any; null for none.
    const SkillEventRecord* ActiveSkillEventRecord(PlayerAction action = PlayerAction::None) const;
    std::vector<int32_t> TechniqueIds() const;

private:
    // The steps of a tick
    void RecoverQueuedStamina();
    void CountDownReactions();
    int32_t DeviceForAi() const;
    void LeaveTrail();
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
    SFix BoxBonus() const;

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
    visit("mind", players.ai...);
    visit("effects", players.effects...);
    for (size_t i = 0; i < std::min({players.skills.size()...}); ++i)
        visit("skill", players.skills[i]...);
    for (size_t i = 0; i < std::min({players.techniques.size()...}); ++i)
        visit("technique", players.techniques[i]...);
}

} // namespace drevan

#pragma once

#include "data/PlayerAction.h"
#include "match/MatchTypes.h"
#include "match/skills/SkillEvent.h"
#include "math/Rollback.h"
#include "math/SFix.h"

#include <array>
#include <string>

namespace drevan {

class Match;
class MatchPlayer;
class MatchTeam;
struct InputState;
struct MatchEvent;
struct SkillContext;

/// An ability's values from the configuration. Times are in ms.
struct AbilityProfile {
    int32_t id = 0;
    SkillKind kind = SkillKind::None;
    std::string displayName{}; ///< a text key; for a strategy, the name itself
    std::string icon{}, color{};
    int32_t triggerType = 0; ///< 1 for a press of its button, 2 for a press with a swipe, 0 for neither
    int32_t buttonType = 0;
    BehaviorKind behaviorKind = BehaviorKind::None;
    PlayerAction actionKind = PlayerAction::None;
    /// The stamina that the ability needs: the least in percent, then the least and the most as percentages of the
    /// player's maximum.
    std::array<int32_t, 3> rageRequire = {};
    std::vector<int32_t> tacticEnergyFactor{};
    uint64_t initCooldown = 0;
    int32_t cooldown = 0, activeTime = 0;
    int32_t restrainId = 0; ///< identifies the skill for abilities that counter it
    int32_t skillType = 0;  ///< 1 for attackers, 2 for defenders
};

/// Times are in ms of playing time, or 0 if there is none.
struct AbilityState {
    PlayerIndex owner = kNobody;
    uint64_t activationTime = 0, activeUntil = 0, cooldownEnd = 0;
    bool areTemporaryEventsOn = false; ///< from an activation until its end
    /// Until when the button and the tip are offered; not read yet.
    uint64_t buttonWindowEnd = 0, useTipsWindowEnd = 0;
    std::array<uint64_t, kSkillInputKinds> inputLocks = {}; ///< until when each input is locked
    PlayerIndex foundTeammate = kNobody;
    int32_t eventFrameCount = 0;          ///< a number that the ability's actions set and its conditions check
    SFix routinePower;                    ///< power of the tactic routine that has started a strategy
    std::vector<SkillEventRun> eventRuns; ///< by event
};

/// An ability. It consists of events with conditions and actions, which are defined in a file.
class EventSkill : public Rollback<AbilityState> {
public:
    virtual ~EventSkill() = default;

    const AbilityProfile& Profile() const { return profile; }
    int32_t Id() const { return profile.id; }
    int32_t Number() const { return number; } ///< among the abilities of the match
    const std::string& DisplayName() const { return profile.displayName; }
    const std::vector<SkillEvent>& Events() const { return events; }
    /// Returns the ability's player; null if he has left the pitch, or if a strategy was never activated.
    MatchPlayer* Owner() const;
    MatchTeam& Team() const { return team; }

    // Events
    /// Returns whether temporary events react to the trigger now.
    bool AreTemporaryEventsOn(SkillTrigger trigger) const;
    void HandleEvent(const MatchEvent& event);

    // Activation and cooldown
    virtual void Tick();
    virtual void OnActive();
    /// Returns whether the cooldown is over, without changing anything. The match itself has to call BecomeReady().
    bool IsReady() const { return Now() >= state.cooldownEnd; }
    /// Returns whether the cooldown is over. If it is, also ends what is left of the last activation.
    bool BecomeReady();
    /// Returns the share of the cooldown that is left, from 0 to 1.
    float CooldownRemainingRatio() const;
    bool IsActiveTimeRunning() const { return state.activeUntil != 0 && state.activeUntil >= Now(); }
    bool IsInputLocked(SkillInputKind input) const;
    void ResetSituation();
    void ResetForRecording();

    /// Returns the player for conditions that ask whether a user or the computer controls him.
    virtual MatchPlayer* ConditionPlayer() const { return Owner(); }

protected:
    EventSkill(MatchTeam& team, PlayerIndex owner, AbilityProfile profile);

    void LoadEvents();
    void SetEvents(std::vector<SkillEvent> newEvents);
    uint64_t Now() const;
    /// Returns whether the user is pressing the buttons that trigger the ability.
    virtual bool IsButtonTriggered() const { return false; }
    const InputState* UserInput() const;

    MatchTeam& team;
    Match& match;
    AbilityProfile profile;

private:
    const SkillEvent* FindEvent(SkillTrigger trigger) const;
    SkillContext ContextOf(const SkillEvent& event, const MatchEvent& cause);
    /// Fires the ability's events for a trigger. If it comes from outside, only events that react to such triggers now
    /// are fired.
    void DoEvent(const MatchEvent& cause, bool isFromOutside);
    void FireOutEvent(const SkillEvent& event, PlayerIndex player, SpecialMove move);
    void RunConstantEvents();
    bool ReactsTo(const SkillEvent& event) const;
    bool IsPressedByUser() const;
    void HandleCollision(const MatchEvent& event);

    void StartCooldownAndActiveTime();
    void EndActivation();
    void ResetRuns();

    int32_t number = -1;
    std::vector<SkillEvent> events;
    bool hasConstantEvents = false;
};

/// An ability that belongs to a player, and usually to one of his user's buttons.
class PlayerAbility : public EventSkill {
public:
    /// Returns e_ButtonFunction_Size if the ability has no button, or only the skill button.
    ButtonFunction GetButtonFunction() const { return buttonFunction; }
    ControlButton GetControlButton() const { return controlButton; }
    /// Returns whether the ability has a button while the team attacks or, if `isAttack` is false, while it defends.
    bool HasButton(bool isAttack) const;

protected:
    PlayerAbility(MatchPlayer& player, AbilityProfile profile);
    bool IsButtonPressed(const InputState& input, SwipeDirection swipe) const;

private:
    ButtonFunction buttonFunction = e_ButtonFunction_Size;
    ControlButton controlButton = ControlButton::Sprint_Offense;
};

class PlayerSkill : public PlayerAbility {
public:
    PlayerSkill(MatchPlayer& player, int32_t id);
    void OnActive() override;

private:
    bool IsButtonTriggered() const override;
};

class PlayerTechnique : public PlayerAbility {
public:
    PlayerTechnique(MatchPlayer& player, int32_t id);
    void Activate() { OnActive(); }

private:
    bool IsButtonTriggered() const override;
};

/// The effect of a completed tactic routine.
class TeamStrategySkill : public EventSkill {
public:
    TeamStrategySkill(MatchTeam& team, int32_t id);
    void ActivateWith(MatchPlayer& finisher, SFix power);
    MatchPlayer* ConditionPlayer() const override;
};

} // namespace drevan
